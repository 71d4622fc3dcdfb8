import type { Snowflake } from '@kelva/contract/records'
import type { StaffLedgerEntry } from '@kelva/contract/staff/economy'

/** The amount of an earning, also while it is held. */
export const earnedBy = ({ amount, pendingAmount }: StaffLedgerEntry) => amount + pendingAmount

/** Earnings that have not been taken back yet. */
export function earningsToTakeBack(entries: readonly StaffLedgerEntry[]): Set<Snowflake> {
  const taken = new Set(
    entries.flatMap(({ type, metadata }) =>
      type === 'CLAWBACK' && metadata?.entryId ? [String(metadata.entryId)] : [],
    ),
  )
  const left = entries.filter((entry) => entry.type === 'EARN' && earnedBy(entry) > 0 && !taken.has(String(entry.id)))
  return new Set(left.map(({ id }) => id))
}

/** The staff's adjustments of a wallet that are newer than the `seen` entries. */
export function adjustmentsSince(seen: readonly StaffLedgerEntry[], entries: readonly StaffLedgerEntry[]) {
  const known = new Set(seen.map(({ id }) => id))
  return entries.filter(({ id, type }) => type === 'ADMIN_ADJUST' && !known.has(id))
}
