/**
 * One person's ZEL. What is there lies in lots, each with its own end; every change of them stands in the ledger, so that
 * the sum of its entries is always the balance.
 */
import type { EarnRuleCode, LedgerEntry } from '../../../apps/web/src/core/domain/market'
import type { Snowflake } from '../../../apps/web/src/core/records'

/** Some ZEL and when it expires. */
export interface Parcel {
  amount: number
  expiresAt: number
}

interface Lot extends Parcel {
  /** Null for what can be spent. */
  heldUntil: number | null
}

type EntryType = LedgerEntry['type']

const sum = (lots: readonly Parcel[]) => lots.reduce((total, { amount }) => total + amount, 0)

export class Wallet {
  /** Oldest first. */
  readonly entries: LedgerEntry[] = []
  private lots: Lot[] = []

  constructor(private readonly newId: (at: number) => Snowflake) {}

  get balance(): number {
    return sum(this.lots.filter(({ heldUntil }) => heldUntil === null))
  }

  get pending(): number {
    return sum(this.lots.filter(({ heldUntil }) => heldUntil !== null))
  }

  /** What expires next of that which can be spent. */
  get expiring(): Parcel | null {
    const free = this.lots.filter(({ heldUntil }) => heldUntil === null)
    if (!free.length) return null
    const expiresAt = Math.min(...free.map((lot) => lot.expiresAt))
    return { amount: sum(free.filter((lot) => lot.expiresAt === expiresAt)), expiresAt }
  }

  add(
    type: Extract<EntryType, 'EARN' | 'ADMIN_ADJUST'>,
    parcel: Parcel,
    at: number,
    { ruleCode = null, heldUntil = null }: { ruleCode?: EarnRuleCode | null; heldUntil?: number | null } = {},
  ) {
    this.lots.push({ ...parcel, heldUntil })
    const { amount } = parcel
    this.record(type, heldUntil === null ? { amount } : { pendingAmount: amount }, at, ruleCode)
  }

  /** Takes what expires soonest, all of it or nothing; what was taken can be given back as it was. */
  take(type: Extract<EntryType, 'SPEND' | 'ADMIN_ADJUST' | 'CLAWBACK'>, amount: number, at: number): Parcel[] | null {
    if (amount > this.balance) return null
    const taken: Parcel[] = []
    let missing = amount
    for (const lot of this.lots.toSorted((a, b) => a.expiresAt - b.expiresAt)) {
      const part = lot.heldUntil === null ? Math.min(lot.amount, missing) : 0
      if (!part) continue
      taken.push({ amount: part, expiresAt: lot.expiresAt })
      lot.amount -= part
      missing -= part
    }
    this.lots = this.lots.filter((lot) => lot.amount)
    this.record(type, { amount: -amount }, at)
    return taken
  }

  giveBack(parcels: readonly Parcel[], at: number) {
    this.lots.push(...parcels.map((parcel) => ({ ...parcel, heldUntil: null })))
    this.record('REFUND', { amount: sum(parcels) }, at)
  }

  /** Releases what was held long enough and drops what has expired; tells whether anything changed. */
  settle(now: number): boolean {
    const known = this.entries.length
    for (const lot of this.lots) {
      if (lot.heldUntil === null || lot.heldUntil > now) continue
      this.record('RELEASE_HOLD', { amount: lot.amount, pendingAmount: -lot.amount }, now)
      lot.heldUntil = null
    }
    for (const { amount, expiresAt, heldUntil } of this.lots) {
      if (expiresAt <= now)
        this.record('EXPIRE', heldUntil === null ? { amount: -amount } : { pendingAmount: -amount }, now)
    }
    this.lots = this.lots.filter(({ expiresAt }) => expiresAt > now)
    return this.entries.length > known
  }

  private record(
    type: EntryType,
    { amount = 0, pendingAmount = 0 }: Partial<Pick<LedgerEntry, 'amount' | 'pendingAmount'>>,
    at: number,
    ruleCode: EarnRuleCode | null = null,
  ) {
    const createdAt = new Date(at).toISOString()
    this.entries.push({ id: this.newId(at), type, ruleCode, amount, pendingAmount, createdAt })
  }
}
