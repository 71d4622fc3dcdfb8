/** Fields that the editors of all items share. */

import { MARKET_ITEM_ICONS, type MarketItemIcon } from '@kelva/contract/staff/choices'
import { SelectField } from '@kelva/ui'
import { StaffCodeField, StaffNumberField, useStaffI18n } from '../kit'

const SKU = /^[a-z0-9_]{3,48}$/
const SKU_MAX = 48
const POSITION_MAX = 10_000

export const isSku = (sku: string): boolean => SKU.test(sku)

interface FieldProps<Value> {
  value: Value
  onChange: (value: Value) => void
}

export function SkuField({ value, onChange }: FieldProps<string>) {
  const { t } = useStaffI18n()
  return (
    <StaffCodeField
      label={t('market.fields.sku')}
      help={t('market.help.sku')}
      value={value}
      maxLength={SKU_MAX}
      onValueChange={onChange}
    />
  )
}

export function IconField({ value, onChange }: FieldProps<MarketItemIcon>) {
  const { t } = useStaffI18n()
  return (
    <SelectField
      label={t('market.fields.icon')}
      value={value}
      onChange={({ currentTarget }) => onChange(currentTarget.value as MarketItemIcon)}
    >
      {MARKET_ITEM_ICONS.map((icon) => (
        <option key={icon} value={icon}>
          {t(`market.icons.${icon}`)}
        </option>
      ))}
    </SelectField>
  )
}

export function PositionField({ value, onChange }: FieldProps<number>) {
  const { t } = useStaffI18n()
  return (
    <StaffNumberField
      label={t('market.fields.position')}
      value={value}
      min={0}
      max={POSITION_MAX}
      onValueChange={onChange}
    />
  )
}
