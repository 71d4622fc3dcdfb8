/** The staff find people, and act on their accounts with a reason that is kept. */

import { UserFlags } from '@kelva/contract/permissions'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { StaffUserRow } from '@kelva/contract/staff/accounts'
import { GRANTABLE_BADGES } from '@kelva/contract/staff/choices'
import type { StaffPage } from '@kelva/contract/staff/governance'
import {
  BadgesRequest,
  BirthDateRequest,
  ReasonRequest,
  SuspendUserRequest,
  UsersQuery,
} from '@kelva/contract/staff/requests'
import type { StaffPermission } from '@kelva/contract/staff/roles'
import { foldForSearch, toCode } from '@kelva/shared/folding'
import type { Context } from 'hono'
import { body, type Env, type Family, param, query } from '../http'
import { conflict, unknown } from '../refusals'
import { requireReachable, userDetail, userRow } from '../staff/people'
import { accountTarget, liftAccountSuspension, suspendAccount } from '../staff/suspensions'
import { userStateOf } from '../staff/userState'
import type { Account } from '../state'
import { writeBirthDate } from './credentials'

/**
 * Lets staff search accounts, open one, and act on it: reveal the email, end sessions, suspend,
 * correct a birth date or set badges. Every action passes through the local enter, which settles
 * who acts and whether they may reach that account before the body is read. Changes are made on
 * the stored account, and the old state is captured before it is overwritten so that the log can
 * show both.
 */
const GRANTABLE = GRANTABLE_BADGES.reduce((mask, badge) => mask | UserFlags[badge], 0)

/** Names may be known in part; an address or an identifier only as a whole. */
function isFoundBy({ user, email }: Account, text: string): boolean {
  // A leading @ is dropped for names only. The id and the email are compared with the text as it
  // was typed, and both must match in full.
  const folded = foldForSearch(text.replace(/^@/, ''))
  const names = [user.username, user.displayName].map(foldForSearch)
  return user.id === text || email === toCode(text) || names.some((name) => name.includes(folded))
}

export const staffUsers: Family = (app, platform) => {
  const { staff } = platform
  const requireAccount = (id: string) => {
    const account = platform.world.accounts.get(id)
    if (!account) throw unknown('USER')
    return account
  }

  app.get('/staff/users', (c) => {
    staff.enter(c, 'users.view')
    const { q, filter, before, limit } = query(c, UsersQuery)
    // 'all' and 'staff' are special: staff is recognised by a role on the user. Any other filter
    // is compared with the state worked out for the present moment.
    const fits = (account: Account) => {
      if (filter === 'all') return true
      return filter === 'staff' ? Boolean(account.user.staffRole) : userStateOf(account, platform.now()) === filter
    }
    // Newest accounts come first, and before excludes its own id. With ids 9, 7 and 5 and a limit
    // of 2, the first page is 9 and 7 with next 7; asking with before 7 then gives 5 and next
    // null.
    const found = [...platform.world.accounts.values()]
      .filter((account) => (!q || isFoundBy(account, q)) && fits(account))
      .filter(({ user }) => !before || compareIdStrings(user.id, before) < 0)
      .sort((a, b) => compareIdStrings(b.user.id, a.user.id))
    const items = found.slice(0, limit).map((account) => userRow(platform, account))
    // Set only when something is left over, so a last page that is exactly full does not lead to
    // an empty one. The id is that of the last item sent, because before is exclusive.
    const next = found.length > limit ? items.at(-1)!.user.id : null
    return c.json({ items, next } satisfies StaffPage<StaffUserRow>)
  })

  app.get('/staff/users/:id', (c) => {
    const viewer = staff.enter(c, 'users.view')
    return c.json(userDetail(platform, requireAccount(param(c, 'id')), viewer))
  })

  /** Who acts, and on whom. */
  const enter = (c: Context<Env>, permission: StaffPermission) => {
    // The order matters: without the permission nobody learns whether an id exists, and
    // requireReachable needs the account that was found.
    const actor = staff.change(c, permission)
    const account = requireAccount(param(c, 'id'))
    requireReachable(platform, actor, account)
    return { actor, account, target: accountTarget(account) }
  }

  app.post('/staff/users/:id/email', async (c) => {
    const { actor, account, target } = enter(c, 'users.email')
    const { reason } = await body(c, ReasonRequest)
    // Logged before the answer is built, so the address is not given out if writing the entry
    // throws.
    staff.log(actor, 'USER_EMAIL_VIEW', target, { reason })
    return c.json({ email: account.email })
  })

  app.post('/staff/users/:id/sessions/revoke', async (c) => {
    const { actor, account, target } = enter(c, 'users.sessions')
    const { reason } = await body(c, ReasonRequest)
    // Counted before the next line ends the sessions, because afterwards the number might no
    // longer be there to read.
    const revoked = [...platform.signIns.values()].filter(({ userId }) => userId === account.user.id).length
    platform.expire(account.user.id, true)
    staff.log(actor, 'USER_SESSIONS_REVOKE', target, { reason, revoked })
    return c.json({ revoked })
  })

  app.post('/staff/users/:id/suspend', async (c) => {
    const { actor, account } = enter(c, 'users.suspend')
    return c.json(suspendAccount(platform, actor, account, await body(c, SuspendUserRequest)))
  })

  app.post('/staff/users/:id/unsuspend', async (c) => {
    const { actor, account } = enter(c, 'users.suspend')
    const { reason } = await body(c, ReasonRequest)
    // Lifting applies to an account that is suspended at this moment. A repeated request is a
    // conflict and writes no second entry.
    if (userStateOf(account, platform.now()) !== 'suspended') throw conflict('Bu hesap askıda değil.')
    liftAccountSuspension(platform, actor, account, reason)
    return c.body(null, 204)
  })

  app.post('/staff/users/:id/birth-date', async (c) => {
    const { actor, account, target } = enter(c, 'users.birthdate')
    const { dateOfBirth, reason } = await body(c, BirthDateRequest)
    // A birth date can be corrected once through this route. The mark tested here is set below,
    // after writeBirthDate has succeeded, so a failed attempt does not use up the correction.
    if (account.birthDateCorrectedAt) throw conflict('Bu hesabın doğum tarihi daha önce düzeltilmiş.')
    // A function and not a value, because it is read twice: before the new date is written and
    // again for the log. The two results show what the correction changed for the account without
    // naming a date.
    const rules = () => ({ blocked: account.ageBlock !== null, minor: account.settings.privacy.minor ?? false })
    const old = rules()
    writeBirthDate(platform, account, dateOfBirth)
    account.birthDateCorrectedAt = platform.world.iso()
    // The log does not show the dates themselves.
    staff.log(actor, 'USER_BIRTH_DATE_CORRECT', target, { reason, old, new: rules() })
    return c.body(null, 204)
  })

  app.put('/staff/users/:id/badges', async (c) => {
    const { actor, account, target } = enter(c, 'users.badges')
    const { badges, reason } = await body(c, BadgesRequest)
    const { user } = account
    const flags = user.flags ?? 0
    // Read before the flags are replaced, and limited to the grantable badges so that it can be
    // compared with the list given.
    const old = GRANTABLE_BADGES.filter((badge) => flags & UserFlags[badge])
    // The list replaces all grantable badges, and every other flag is kept. If the grantable bits
    // were 0011 and the flags 1101, clearing leaves 1100, and granting the badge with bit 0010
    // gives 1110. An empty list removes every grantable badge.
    user.flags = badges.reduce((mask, badge) => mask | UserFlags[badge], flags & ~GRANTABLE)
    platform.userChanged(account)
    staff.log(actor, 'USER_BADGES_UPDATE', target, { reason, old, new: badges })
    return c.body(null, 204)
  })
}
