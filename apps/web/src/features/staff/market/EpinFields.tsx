/** Fields that the editors of codes share. */
import { Banner, Input } from '@kelva/ui'
import { SwitchRow } from '../../../shell/settingsKit'
import { OptionalNumberField, useStaffI18n } from '../kit'
import { StorefrontExtrasFields, ZEL_PRICE_MAX } from '../storefront/StorefrontExtrasFields'
import { StorefrontImageField } from '../storefront/StorefrontImageField'
import { typedPrice } from '../storefront/values'
import { type EpinForm, isOldPriceFit } from './epinForm'

interface LiraFieldProps {
  label: string
  help?: string
  error?: string
  value: string
  onChange: (text: string) => void
}

/** A price in lira, with a comma or a point before the kuruş. */
export function LiraField({ onChange, error, ...field }: LiraFieldProps) {
  const { t } = useStaffI18n()
  const isPrice = field.value.trim() === '' || typedPrice(field.value) !== null
  return (
    <Input
      {...field}
      error={isPrice ? error : t('market.epin.priceWrong')}
      inputMode="decimal"
      autoComplete="off"
      onChange={({ target }) => onChange(target.value)}
    />
  )
}

interface EpinFieldsProps {
  form: EpinForm
  change: (edits: Partial<EpinForm>) => void
}

export function ZelPriceField({ form, change }: EpinFieldsProps) {
  const { t } = useStaffI18n()
  return (
    <OptionalNumberField
      label={t('market.epin.priceZel')}
      help={t('market.epin.priceZelHelp')}
      value={form.priceZel}
      min={1}
      max={ZEL_PRICE_MAX}
      onValueChange={(priceZel) => change({ priceZel })}
    />
  )
}

export function BelowCostNote({ show }: { show: boolean }) {
  const { t } = useStaffI18n()
  return (
    show && (
      <Banner tone="warning" icon="warning">
        {t('market.epin.belowCost')}
      </Banner>
    )
  )
}

interface EpinShowcaseFieldsProps extends EpinFieldsProps {
  currentImage: string | undefined
  onBusy: (isBusy: boolean) => void
}

/** The appearance of a pack in the market, and whether it is offered. */
export function EpinShowcaseFields({ form, change, currentImage, onBusy }: EpinShowcaseFieldsProps) {
  const { t } = useStaffI18n()
  return (
    <>
      <LiraField
        label={t('market.storefront.oldPrice')}
        help={t('market.storefront.oldPriceHelp')}
        error={isOldPriceFit(form) ? undefined : t('market.storefront.oldPriceLow')}
        value={form.oldPrice}
        onChange={(oldPrice) => change({ oldPrice })}
      />
      <StorefrontExtrasFields
        amount
        value={form}
        onChange={({ badges, oldPriceZel, amountLabel }) => change({ badges, oldPriceZel, amountLabel })}
      />
      <StorefrontImageField
        label={t('market.storefront.packageImage')}
        help={t('market.storefront.packageImageHelp')}
        purpose="icon"
        current={currentImage}
        value={form.image}
        onChange={(image) => change({ image })}
        onBusy={onBusy}
      />
      <div>
        <SwitchRow
          label={t('market.fields.featured')}
          checked={form.featured}
          onChange={(featured) => change({ featured })}
        />
        <SwitchRow
          label={t('market.fields.enabled')}
          checked={form.enabled}
          onChange={(enabled) => change({ enabled })}
        />
      </div>
    </>
  )
}
