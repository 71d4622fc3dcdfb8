import { COSMETIC_VARIANTS, hasCosmeticVariants, isCosmeticVariant } from '@kelva/contract/cosmetics'
import type { CosmeticType } from '@kelva/contract/market'
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import { SelectField } from '@kelva/ui'
import { SwitchRow } from '../../../../shell/settingsKit'
import { OptionalNumberField, ReasonConfirmDialog, StaffNumberField, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { DateTimeField } from '../../storefront/DateTimeField'
import { StorefrontExtrasFields, ZEL_PRICE_MAX } from '../../storefront/StorefrontExtrasFields'
import { useEditorForm } from '../../storefront/useEditorForm'
import { isWritten, NO_TEXT, storefrontDefaults } from '../../storefront/values'
import { saveItem, staffMarketKeys } from '../api'
import { IconField, isSku, PositionField, SkuField } from '../ItemFields'
import '../../kit/staffGrids.css'

const COSMETIC_TYPES: readonly CosmeticType[] = ['BADGE', 'NAME_COLOR', 'FRAME', 'PROFILE_EFFECT']
const STOCK_MAX = 10_000_000
const MIN_AGE_MAX = 18

/** The values of an item, or those of a new one. */
const startOf = (item: StaffMarketItem | null) => ({
  cosmeticType: item?.cosmeticType ?? ('BADGE' as CosmeticType),
  variant: item?.asset.variant ?? null,
  sku: item?.sku ?? '',
  name: item?.name ?? NO_TEXT,
  description: item?.description ?? NO_TEXT,
  icon: item?.asset.icon ?? 'gift',
  priceZel: item?.priceZel ?? 100,
  stock: item?.stock ?? null,
  availableFrom: item?.availableFrom ?? null,
  availableUntil: item?.availableUntil ?? null,
  minAge: item?.minAge ?? 0,
  enabled: item?.enabled ?? false,
  featured: item?.featured ?? false,
  position: item?.position ?? 100,
  ...storefrontDefaults(item),
})
type CosmeticForm = ReturnType<typeof startOf>

const firstVariant = (type: CosmeticType) => (hasCosmeticVariants(type) ? COSMETIC_VARIANTS[type][0] : null)

function isComplete({ sku, name, cosmeticType, variant, oldPriceZel, priceZel }: CosmeticForm): boolean {
  const hasLook = !hasCosmeticVariants(cosmeticType) || isCosmeticVariant(cosmeticType, variant)
  return isSku(sku) && isWritten(name) && hasLook && (oldPriceZel === null || oldPriceZel > priceZel)
}

interface CosmeticItemDialogProps {
  item: StaffMarketItem | null
  onClose: () => void
}

/** An item to wear: its look, its price and its time on sale. */
export function CosmeticItemDialog({ item, onClose }: CosmeticItemDialogProps) {
  const { t } = useStaffI18n()
  const write = useStaffWrite()
  const { form, change, formOver } = useEditorForm(item, startOf)
  const { cosmeticType, variant } = form
  return (
    <ReasonConfirmDialog
      title={item ? t('market.editTitle', { name: item.name.tr }) : t('market.newBadge')}
      description={t('market.dialogLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isComplete(form)}
      onConfirm={(reason) =>
        write(() => saveItem(item, (newest) => ({ ...formOver(newest), amountLabel: null, reason })), {
          done: null,
          refresh: [staffMarketKeys.items],
        })
      }
      onClose={onClose}
    >
      <div className="staff-pair">
        <SelectField
          label={t('market.fields.type')}
          help={item ? t('market.help.typeFixed') : undefined}
          disabled={item !== null}
          value={cosmeticType}
          onChange={({ currentTarget }) => {
            const type = currentTarget.value as CosmeticType
            change({ cosmeticType: type, variant: firstVariant(type) })
          }}
        >
          {COSMETIC_TYPES.map((type) => (
            <option key={type} value={type}>
              {t(`market.cosmeticTypes.${type}`)}
            </option>
          ))}
        </SelectField>
        {hasCosmeticVariants(cosmeticType) ? (
          <SelectField
            label={t('market.fields.variant')}
            value={variant ?? ''}
            onChange={({ currentTarget }) => change({ variant: currentTarget.value })}
          >
            {COSMETIC_VARIANTS[cosmeticType].map((look) => (
              <option key={look} value={look}>
                {t(`market.variants.${look}`)}
              </option>
            ))}
          </SelectField>
        ) : (
          <span />
        )}
        <SkuField value={form.sku} onChange={(sku) => change({ sku })} />
        <IconField value={form.icon} onChange={(icon) => change({ icon })} />
      </div>
      <BilingualField
        label={t('market.fields.name')}
        value={form.name}
        max={40}
        onChange={(name) => change({ name })}
      />
      <BilingualField
        label={t('market.fields.description')}
        value={form.description}
        max={140}
        rows={2}
        counter
        onChange={(description) => change({ description })}
      />
      <div className="staff-pair">
        <StaffNumberField
          label={t('market.fields.priceZel')}
          value={form.priceZel}
          min={1}
          max={ZEL_PRICE_MAX}
          onValueChange={(priceZel) => change({ priceZel })}
        />
        <OptionalNumberField
          label={t('market.fields.stock')}
          help={t('market.help.stock')}
          value={form.stock}
          min={1}
          max={STOCK_MAX}
          onValueChange={(stock) => change({ stock })}
        />
        <DateTimeField
          label={t('market.fields.availableFrom')}
          value={form.availableFrom}
          onValueChange={(availableFrom) => change({ availableFrom })}
        />
        <DateTimeField
          label={t('market.fields.availableUntil')}
          value={form.availableUntil}
          onValueChange={(availableUntil) => change({ availableUntil })}
        />
        <StaffNumberField
          label={t('market.fields.minAge')}
          help={t('market.help.minAge')}
          value={form.minAge}
          min={0}
          max={MIN_AGE_MAX}
          onValueChange={(minAge) => change({ minAge })}
        />
        <PositionField value={form.position} onChange={(position) => change({ position })} />
      </div>
      <StorefrontExtrasFields value={form} onChange={({ badges, oldPriceZel }) => change({ badges, oldPriceZel })} />
      <div>
        <SwitchRow
          label={t('market.fields.enabled')}
          checked={form.enabled}
          onChange={(enabled) => change({ enabled })}
        />
        <SwitchRow
          label={t('market.fields.featured')}
          checked={form.featured}
          onChange={(featured) => change({ featured })}
        />
      </div>
    </ReasonConfirmDialog>
  )
}
