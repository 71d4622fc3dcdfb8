/*
 * Shows how many codes of one pack are available, delivered and voided, and the imports they came
 * from. The counts are read by the item's id, and StaffData passes them to the render function
 * that draws the tiles, the banners and the table. The available count is compared with the
 * threshold once, and the result sets both the tile's tone and the low-stock banner. Two states
 * open the dialogs: a flag for adding codes, and the id of the import to be voided. Without
 * canEdit neither can be set, since their buttons are not drawn.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffMarketItem, StockImport } from '@kelva/contract/staff/market'
import { Badge, Banner, Button } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../../shell/parts/dates'
import { recordRow } from '../../../../shell/parts/recordRow'
import {
  formatStaffNumber,
  MISSING,
  StaffBlock,
  StaffData,
  StaffPersonChip,
  StaffTable,
  StaffTile,
  useStaffI18n,
} from '../../kit'
import { useCodeStock } from '../api'
import { CodeImportDialog } from './CodeImportDialog'
import { VoidImportDialog } from './VoidImportDialog'

/**
 * The item supplies the id for the query and is handed on to both dialogs. The counts and the
 * threshold shown here come from the stock query and not from the item.
 */
interface CodeStockPanelProps {
  item: StaffMarketItem
  canEdit: boolean
}

/** The number of a pack's codes, and their origin. The codes themselves are never shown. */
export function CodeStockPanel({ item, canEdit }: CodeStockPanelProps) {
  const { t, lang } = useStaffI18n()
  const query = useCodeStock(item.id)
  const [isAdding, setIsAdding] = useState(false)
  // The id of the import being voided also serves as the open flag of its dialog; null means
  // closed.
  const [voidingId, setVoidingId] = useState<Snowflake | null>(null)
  return (
    <StaffData query={query} rows={3}>
      {({ available, delivered, voided, lowStockThreshold, imports }) => {
        // The threshold itself counts as low: with a threshold of 5, 5 codes give the warning and
        // 6 do not. At 0 codes the banner turns from warning to danger and has another text. A
        // threshold of 0 thus still reports an empty pack.
        const isLow = available <= lowStockThreshold
        return (
          <>
            <div className="staff-tiles">
              <StaffTile
                label={t('market.games.stock.available')}
                value={formatStaffNumber(available, lang)}
                tone={isLow ? 'warning' : undefined}
              />
              <StaffTile label={t('market.games.stock.delivered')} value={formatStaffNumber(delivered, lang)} />
              <StaffTile label={t('market.games.stock.voided')} value={formatStaffNumber(voided, lang)} />
            </div>
            {isLow && (
              <Banner tone={available > 0 ? 'warning' : 'danger'} icon="warning">
                {available > 0
                  ? t('market.games.lowBanner', { value: available, threshold: lowStockThreshold })
                  : t('market.games.outBanner')}
              </Banner>
            )}
            <Banner icon="lock">{t('market.games.secret')}</Banner>
            <StaffBlock
              title={t('market.games.imports')}
              titleId="staff-market-imports"
              actions={
                canEdit && (
                  <Button size="sm" icon="plus" onClick={() => setIsAdding(true)}>
                    {t('market.games.addCodes')}
                  </Button>
                )
              }
            >
              {imports.length === 0 ? (
                <p className="qv-t-sm qv-c-3">{t('market.games.noImports')}</p>
              ) : (
                <StaffTable
                  labelledBy="staff-market-imports"
                  columns={[
                    { label: t('market.games.importWhen') },
                    { label: t('market.games.importBy') },
                    { label: t('market.games.importCounts') },
                    { label: t('market.games.importLeft') },
                    ...(canEdit ? [{ label: t('market.games.void'), hidden: true }] : []),
                  ]}
                >
                  {imports.map((one) => (
                    <ImportRow key={one.id} batch={one} onVoid={canEdit ? () => setVoidingId(one.id) : undefined} />
                  ))}
                </StaffTable>
              )}
            </StaffBlock>
            {isAdding && <CodeImportDialog item={item} onClose={() => setIsAdding(false)} />}
            {voidingId && <VoidImportDialog item={item} importId={voidingId} onClose={() => setVoidingId(null)} />}
          </>
        )
      }}
    </StaffData>
  )
}

/**
 * The row has two separate conditions for voiding. Without onVoid the whole cell is absent, as is
 * the column's heading. With onVoid but no available codes the cell stays and just the button
 * goes, so that the row keeps its five cells. An import with 3 codes available has the button; one
 * whose codes are all delivered or voided does not.
 */
const ImportRow = recordRow(function ImportRow({ batch, onVoid }: { batch: StockImport; onVoid?: () => void }) {
  const { t, lang } = useStaffI18n()
  // These counts belong to this one import, so available is not the pack's total that the tiles
  // show.
  const { createdAt, actor, added, duplicates, invalid, available, voided } = batch
  return (
    <tr>
      <td>
        <RelativeTime date={createdAt} />
      </td>
      <td>{actor ? <StaffPersonChip user={actor} /> : MISSING}</td>
      <td>{t('market.games.importLine', { added, duplicates, invalid })}</td>
      <td>
        <span className="staff-cell">
          {formatStaffNumber(available, lang)}
          {voided > 0 && <Badge tone="outline">{t('market.games.voided', { value: voided })}</Badge>}
        </span>
      </td>
      {onVoid && (
        <td>
          {available > 0 && (
            <span className="staff-cell">
              <Button size="sm" variant="ghost" onClick={onVoid}>
                {t('market.games.void')}
              </Button>
            </span>
          )}
        </td>
      )}
    </tr>
  )
}, 'tr')
