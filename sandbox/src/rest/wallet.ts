/** What somebody has in ZEL, and how it came and went. */

import type { LedgerEntry } from '@kelva/contract/market'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { z } from 'zod'
import { capsOf } from '../economy/earningRules'
import type { WalletEntry } from '../economy/wallet'
import { type Family, id, me, pageLimit, query } from '../http'

const HISTORY_PAGE = 50
const HISTORY_PAGE_MAX = 100

export const wallet: Family = (app, platform) => {
  app.get('/users/@me/wallet', (c) => {
    // The purse is looked up by the signed-in account's own id, so no request can name another
    // person's wallet.
    const own = platform.world.economy.purseOf(me(c).user.id).wallet
    const { balance, pending, expiring } = own
    return c.json({
      balance,
      pending,
      expiring: expiring && { amount: expiring.amount, at: platform.world.iso(expiring.expiresAt) },
      caps: capsOf(platform.world, own),
    })
  })

  app.get('/users/@me/wallet/history', (c) => {
    const { entries } = platform.world.economy.purseOf(me(c).user.id).wallet
    const { before, limit } = query(
      c,
      z.object({ before: id.optional(), limit: pageLimit(HISTORY_PAGE, HISTORY_PAGE_MAX) }),
    )
    // Strictly older than `before`, so the entry that ended the last page is not repeated.
    // Reversing a filtered copy leaves the wallet's own list in its order.
    const older = entries.filter((entry) => !before || compareIdStrings(entry.id, before) < 0).toReversed()
    const page = older.slice(0, limit).map(ledgerView)
    // `next` is the last id shown, to be sent back as `before`. With 120 entries and a limit of 50
    // the pages hold 50, 50 and 20, and the third gives null; exactly 50 remaining entries also
    // give null.
    return c.json({ entries: page, next: older.length > limit ? page.at(-1)?.id : null })
  })
}

/** Why the staff changed something is not shown to the person. */
const ledgerView = ({ id, type, ruleCode, amount, pendingAmount, createdAt }: WalletEntry): LedgerEntry => ({
  id,
  type,
  ruleCode,
  amount,
  pendingAmount,
  createdAt,
})
