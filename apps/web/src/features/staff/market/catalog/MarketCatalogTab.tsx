/*
 * Lists the market's items in one table and opens the right editor for each. The rows come from
 * useStaffMarketItems through StaffData, and market.manage decides whether the buttons, the edit
 * column and the row handlers exist. A click stores an Editing value, whose kind picks one of
 * three dialogs and whose item fills it; closing sets the state back to null. ItemRow shows an
 * item's price, sales and state, with SaleBadge and PausedBadge for the last. SaleBadge is
 * exported because the page of a game uses it too.
 */
import type { PauseReason, StaffMarketItem } from '@kelva/contract/staff/market'
import { Badge, Button, EmptyState, Icon } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import {
  formatStaffNumber,
  MISSING,
  StaffBlock,
  StaffData,
  StaffTable,
  useStaffI18n,
  useStaffPermission,
} from '../../kit'
import { formatTry } from '../../storefront/values'
import { useStaffMarketItems } from '../api'
import { EpinPackageDialog } from '../games/EpinPackageDialog'
import { ProviderEpinDialog } from '../providers/ProviderEpinDialog'
import { Thing } from '../Thing'
import { useNameIn } from '../useNameIn'
import { CosmeticItemDialog } from './CosmeticItemDialog'

/** Null for a new one. */
type Editing = { kind: 'cosmetic' | 'provider' | 'package'; item: StaffMarketItem | null }

/**
 * The editor follows from two fields. Anything that is not EPIN goes to the cosmetic editor. An
 * EPIN item with available null has no count of codes here and goes to the provider editor, while
 * a number, even 0, means a pack with its own codes. The test must therefore stay a comparison
 * with null: a falsy check would send a sold-out pack to the wrong dialog.
 */
const editorOf = ({ kind, available }: StaffMarketItem): Editing['kind'] => {
  if (kind !== 'EPIN') return 'cosmetic'
  return available === null ? 'provider' : 'package'
}

/** Everything that the market sells. */
export function MarketCatalogTab() {
  const { t } = useStaffI18n()
  const canEdit = useStaffPermission('market.manage')
  const query = useStaffMarketItems()
  // One value for all three dialogs, so at most one is open at a time. A null here means closed,
  // while a null item inside it means that a new item is being made.
  const [editing, setEditing] = useState<Editing | null>(null)
  const close = () => setEditing(null)
  return (
    <StaffData query={query} rows={4}>
      {({ items }) => (
        <StaffBlock
          title={t('market.catalog')}
          titleId="staff-market-catalog"
          lead={t('market.catalogLead')}
          actions={
            canEdit && (
              <>
                <Button
                  size="sm"
                  variant="secondary"
                  icon="plus"
                  onClick={() => setEditing({ kind: 'provider', item: null })}
                >
                  {t('market.epin.new')}
                </Button>
                <Button size="sm" icon="plus" onClick={() => setEditing({ kind: 'cosmetic', item: null })}>
                  {t('market.newBadge')}
                </Button>
              </>
            )
          }
        >
          {items.length === 0 ? (
            <EmptyState kind="no-messages" size={90} headingLevel={3} title={t('market.empty')} description={null} />
          ) : (
            <StaffTable
              labelledBy="staff-market-catalog"
              columns={[
                { label: t('market.item') },
                { label: t('market.price') },
                { label: t('market.sold') },
                { label: t('market.state') },
                ...(canEdit ? [{ label: t('actions.edit'), hidden: true }] : []),
              ]}
            >
              {items.map((item) => (
                <ItemRow
                  key={item.id}
                  item={item}
                  onEdit={canEdit ? () => setEditing({ kind: editorOf(item), item }) : undefined}
                />
              ))}
            </StaffTable>
          )}
          {editing?.kind === 'cosmetic' && <CosmeticItemDialog item={editing.item} onClose={close} />}
          {editing?.kind === 'provider' && <ProviderEpinDialog item={editing.item} onClose={close} />}
          {editing?.kind === 'package' && (
            <EpinPackageDialog item={editing.item} gameId={editing.item?.gameId ?? null} onClose={close} />
          )}
        </StaffBlock>
      )}
    </StaffData>
  )
}

/**
 * Without onEdit the last cell is left out altogether. The table leaves out its last column under
 * the same permission, so both must change together or the cells no longer match the headings.
 */
const ItemRow = recordRow(function ItemRow({ item, onEdit }: { item: StaffMarketItem; onEdit?: () => void }) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  const number = (value: number | null) => formatStaffNumber(value, lang)
  const { kind, asset, sku, priceZel, priceTryKurus, costTryKurus, sold, stock, available } = item
  // An EPIN item is priced in kuruş and any other item in Zel. An EPIN item may have a Zel price
  // as well, but this table does not show it. A price of 0 is still formatted; just null gives
  // MISSING.
  const price = () => {
    if (kind === 'EPIN') return priceTryKurus === null ? MISSING : formatTry(priceTryKurus, lang)
    return priceZel === null ? MISSING : t('market.zel', { value: number(priceZel) })
  }
  return (
    <tr>
      <td>
        <Thing
          mark={
            <span className="staff-thing-icon">
              <Icon name={asset.icon ?? 'gift'} size={18} />
            </span>
          }
          name={nameIn(item.name)}
          sub={sku}
        />
      </td>
      <td>
        {price()}
        {kind === 'EPIN' && costTryKurus !== null && (
          <span className="qv-t-caption qv-c-3">
            {` · ${t('market.epin.cost', { value: formatTry(costTryKurus, lang) })}`}
          </span>
        )}
      </td>
      <td>
        {stock === null ? number(sold) : t('market.soldOf', { sold: number(sold), stock: number(stock) })}
        {available !== null && ` · ${t('market.games.codesLeft', { value: number(available) })}`}
      </td>
      <td>
        <span className="staff-cell">
          <SaleBadge enabled={item.enabled} />
          {item.featured && <Badge tone="accent">{t('market.featured')}</Badge>}
          {item.autoDisabledAt && <PausedBadge reason={item.disabledReason} />}
        </span>
      </td>
      {onEdit && (
        <td>
          <span className="staff-cell">
            <Button size="sm" variant="ghost" onClick={onEdit}>
              {t('actions.edit')}
            </Button>
          </span>
        </td>
      )}
    </tr>
  )
}, 'tr')

export function SaleBadge({ enabled }: { enabled: boolean }) {
  const { t } = useStaffI18n()
  return <Badge tone={enabled ? 'success' : 'outline'}>{t(enabled ? 'market.onSale' : 'market.hidden')}</Badge>
}

/**
 * The element type is widened to string or null so that `has` accepts whatever reason an item
 * carries. A null or unlisted reason gets the text of 'cost-above-price' instead of a translation
 * key that is put together from an unknown value. The compiler does not report a PauseReason that
 * is absent from this list, so a new one has to be added by hand.
 */
const PAUSE_REASONS: ReadonlySet<string | null> = new Set<PauseReason>([
  'cost-above-price',
  'product-gone',
  'out-of-stock',
])

/** Shown when the server has stopped the sale by itself. */
function PausedBadge({ reason }: { reason: string | null }) {
  const { t } = useStaffI18n()
  return (
    <Badge tone="warning">{t(`market.epin.paused.${PAUSE_REASONS.has(reason) ? reason : 'cost-above-price'}`)}</Badge>
  )
}
