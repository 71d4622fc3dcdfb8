/**
 * One person's ZEL. The balance is made of lots that each expire at their own time. The ledger records every change, so
 * the sum of its entries is always the balance.
 */
import type { EarnRuleCode, LedgerEntry } from '@kelva/contract/market'
import type { Snowflake } from '@kelva/contract/records'

/** Some ZEL and when it expires. */
export interface Parcel {
  amount: number
  expiresAt: number
}

interface Lot extends Parcel {
  /** The earning that brought it. */
  entryId: Snowflake | null
  /** Null for what can be spent. */
  heldUntil: number | null
}

type EntryType = LedgerEntry['type']

/** What only the staff see of an entry. */
export interface WalletEntry extends LedgerEntry {
  reason: string | null
  balanceAfter: number
  /** For a `CLAWBACK`, the earning that it took back. */
  takenBack: Snowflake | null
}

interface Details {
  ruleCode?: EarnRuleCode | null
  reason?: string | null
  takenBack?: Snowflake | null
}

const sum = (lots: readonly Parcel[]) => lots.reduce((total, { amount }) => total + amount, 0)

export class Wallet {
  /** Oldest first. */
  readonly entries: WalletEntry[] = []
  private lots: Lot[] = []
  /** Debt from deductions that were larger than the balance. Whatever comes in pays it off first. */
  private owed = 0

  constructor(private readonly newId: (at: number) => Snowflake) {}

  get balance(): number {
    return sum(this.lots.filter(({ heldUntil }) => heldUntil === null)) - this.owed
  }

  get pending(): number {
    return sum(this.lots.filter(({ heldUntil }) => heldUntil !== null))
  }

  /** When each lot expires, soonest first. */
  get ends(): number[] {
    return this.lots.map(({ expiresAt }) => expiresAt).sort((a, b) => a - b)
  }

  /** The lot that expires next among those that can be spent. */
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
    { heldUntil = null, ...details }: Details & { heldUntil?: number | null } = {},
  ) {
    const entryId = this.newId(at)
    this.put({ ...parcel, entryId, heldUntil })
    const { amount } = parcel
    this.record(type, heldUntil === null ? { amount } : { pendingAmount: amount }, at, details, entryId)
  }

  private put(lot: Lot) {
    const paid = lot.heldUntil === null ? Math.min(this.owed, lot.amount) : 0
    this.owed -= paid
    if (lot.amount > paid) this.lots.push({ ...lot, amount: lot.amount - paid })
  }

  /** Takes the ZEL that expires soonest: the whole amount or nothing. The returned lots can be given back. */
  take(type: Extract<EntryType, 'SPEND' | 'ADMIN_ADJUST'>, amount: number, at: number): Parcel[] | null {
    if (amount > this.balance) return null
    const taken = this.draw(amount)
    this.record(type, { amount: -amount }, at)
    return taken
  }

  /** Takes the amount even if the balance is smaller. */
  deduct(amount: number, at: number, reason: string) {
    this.owed += amount - sum(this.draw(amount))
    this.record('ADMIN_ADJUST', { amount: -amount }, at, { reason })
  }

  /** Takes back what one earning brought: from its own lot first, then from the others, then from what is yet to come. */
  takeBack({ id, amount, pendingAmount }: WalletEntry, at: number, reason: string | null = null) {
    const own = this.lots.find(({ entryId }) => entryId === id)
    const held = own?.heldUntil ? own.amount : 0
    const free = amount + pendingAmount - held
    this.lots = this.lots.filter((lot) => lot !== own)
    const missing = free - (own && !held ? own.amount : 0)
    this.owed += missing - sum(this.draw(missing))
    this.record('CLAWBACK', { amount: -free, pendingAmount: -held }, at, { reason, takenBack: id })
  }

  private draw(amount: number): Parcel[] {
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
    return taken
  }

  giveBack(parcels: readonly Parcel[], at: number) {
    for (const parcel of parcels) this.put({ ...parcel, entryId: null, heldUntil: null })
    this.record('REFUND', { amount: sum(parcels) }, at)
  }

  /** Releases what was held long enough and drops what has expired; tells whether anything changed. */
  settle(now: number, mayRelease = true): boolean {
    const known = this.entries.length
    const due = this.lots.filter(({ heldUntil }) => mayRelease && heldUntil !== null && heldUntil <= now)
    this.lots = this.lots.filter((lot) => !due.includes(lot))
    for (const lot of due) {
      this.put({ ...lot, heldUntil: null })
      this.record('RELEASE_HOLD', { amount: lot.amount, pendingAmount: -lot.amount }, now)
    }
    const gone = this.lots.filter(({ expiresAt }) => expiresAt <= now)
    this.lots = this.lots.filter(({ expiresAt }) => expiresAt > now)
    for (const { amount, heldUntil } of gone) {
      this.record('EXPIRE', heldUntil === null ? { amount: -amount } : { pendingAmount: -amount }, now)
    }
    return this.entries.length > known
  }

  private record(
    type: EntryType,
    { amount = 0, pendingAmount = 0 }: Partial<Pick<LedgerEntry, 'amount' | 'pendingAmount'>>,
    at: number,
    { ruleCode = null, reason = null, takenBack = null }: Details = {},
    id = this.newId(at),
  ) {
    const createdAt = new Date(at).toISOString()
    const change = { id, type, ruleCode, amount, pendingAmount, createdAt }
    this.entries.push({ ...change, reason, takenBack, balanceAfter: this.balance })
  }
}
