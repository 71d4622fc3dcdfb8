/*
 * Asks for a reason and then voids one import of an item, identified by the item's id together
 * with the import's id.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffMarketItem } from '@kelva/contract/staff/market'
import { ReasonConfirmDialog, useStaffI18n } from '../../kit'
import { voidImport } from '../api'
import { useStockWrite } from './useStockWrite'

interface VoidImportDialogProps {
  item: StaffMarketItem
  importId: Snowflake
  onClose: () => void
}

/** Stops the sale of a batch's remaining codes for good. */
export function VoidImportDialog({ item, importId, onClose }: VoidImportDialogProps) {
  const { t } = useStaffI18n()
  // Bound to this item's id, so a void also refreshes the item's stock, besides the item and game
  // lists.
  const write = useStockWrite(item.id)
  return (
    <ReasonConfirmDialog
      title={t('market.games.voidTitle')}
      description={t('market.games.voidLead')}
      confirmLabel={t('market.games.void')}
      destructive
      onConfirm={(reason) => write(() => voidImport(item.id, importId, reason))}
      onClose={onClose}
    />
  )
}
