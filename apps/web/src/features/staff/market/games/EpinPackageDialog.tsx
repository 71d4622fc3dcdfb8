/*
 * Edits one pack in a dialog, or makes a new one when no item is given. The form starts from the
 * item or from the defaults for a new pack, the fields write back through change, and price, cost
 * and margin are worked out again from the form at each render. Confirming builds the body from
 * formOver with the newest item that saveItem passes in, then refreshes the items and the games. A
 * pack saved here has the source "manual" and no provider SKU.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import { ReasonConfirmDialog, StaffNumberField, useStaffI18n, useStaffWrite } from '../../kit'
import { BilingualField } from '../../storefront/BilingualField'
import { useEditorForm } from '../../storefront/useEditorForm'
import { useUploads } from '../../storefront/useUploads'
import { formatTry } from '../../storefront/values'
import { saveItem, staffMarketKeys } from '../api'
import { BelowCostNote, EpinShowcaseFields, LiraField, ZelPriceField } from '../EpinFields'
import { epinBody, epinStart, isEpinComplete, pricesOf } from '../epinForm'
import { IconField, SkuField } from '../ItemFields'
import '../../kit/staffGrids.css'

const THRESHOLD_MAX = 10_000
/**
 * Goes to epinStart next to the item, as the start of a pack that does not exist yet.
 */
const NEW_PACKAGE = { enabled: true, position: 100 }

interface EpinPackageDialogProps {
  item: StaffMarketItem | null
  /** The game of a new pack. */
  gameId: Snowflake | null
  onClose: () => void
}

/** A pack of a game that is sold from the platform's own codes. */
export function EpinPackageDialog({ item, gameId, onClose }: EpinPackageDialogProps) {
  const { t, lang } = useStaffI18n()
  const write = useStaffWrite()
  const { isUploading, onBusy } = useUploads()
  // The item's own game wins over the gameId prop, so the prop counts just when there is no item
  // or the item has no game.
  const { form, change, formOver } = useEditorForm(item, (one: StaffMarketItem | null) => ({
    ...epinStart(one, NEW_PACKAGE),
    gameId: one?.gameId ?? gameId,
  }))

  const { price, cost } = pricesOf(form)
  // Tells a blank cost from a text that gives no amount. The blank one may be saved, the other one
  // blocks the save.
  const hasNoCost = form.cost.trim() === ''
  // A cost may equal the price but not pass it: with a price of 5000 kurus, a cost of 5000 can be
  // saved and 5001 cannot.
  const isCostFit = hasNoCost || (cost !== null && price !== null && cost <= price)
  // In kurus, and null until both amounts are known. A price of 5000 and a cost of 6000 give
  // -1000, which shows the below-cost note.
  const margin = price !== null && cost !== null ? price - cost : null
  return (
    <ReasonConfirmDialog
      title={item ? t('market.editTitle', { name: item.name.tr }) : t('market.games.newPackage')}
      description={t('market.games.packageLead')}
      confirmLabel={t('actions.save')}
      canConfirm={isEpinComplete(form) && isCostFit && !isUploading}
      onConfirm={(reason) => {
        const bodyOf = (newest: StaffMarketItem | null) => {
          const saved = formOver(newest)
          const costTryKurus = pricesOf(saved).cost ?? 0
          // These fields come after the spread so that they replace what epinBody may have set. A
          // missing cost is sent as 0, not as null.
          return { ...epinBody(saved), source: 'manual', providerSku: null, costTryKurus, reason }
        }
        return write(() => saveItem(item, bodyOf), {
          done: null,
          refresh: [staffMarketKeys.items, staffMarketKeys.games],
        })
      }}
      onClose={onClose}
    >
      <BilingualField
        label={t('market.fields.name')}
        value={form.name}
        max={40}
        onChange={(name) => change({ name })}
      />
      <div className="staff-pair">
        <SkuField value={form.sku} onChange={(sku) => change({ sku })} />
        <IconField value={form.icon} onChange={(icon) => change({ icon })} />
        <LiraField label={t('market.epin.price')} value={form.price} onChange={(text) => change({ price: text })} />
        <LiraField
          label={t('market.games.cost')}
          help={
            margin === null ? t('market.games.costHelp') : t('market.games.margin', { margin: formatTry(margin, lang) })
          }
          value={form.cost}
          onChange={(text) => change({ cost: text })}
        />
        <ZelPriceField form={form} change={change} />
        <StaffNumberField
          label={t('market.games.threshold')}
          help={t('market.games.thresholdHelp')}
          value={form.lowStockThreshold}
          min={0}
          max={THRESHOLD_MAX}
          onValueChange={(lowStockThreshold) => change({ lowStockThreshold })}
        />
      </div>
      <BelowCostNote show={margin !== null && margin < 0} />
      <EpinShowcaseFields form={form} change={change} currentImage={item?.image?.url} onBusy={onBusy} />
    </ReasonConfirmDialog>
  )
}
