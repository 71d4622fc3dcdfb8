/** Accounts whose owners wanted them gone, once the time to think better of it is over. */
import type { Snowflake } from '@kelva/contract/records'
import { removeMember } from '../membership'
import { hashPassword, newSecret } from '../passwords'
import type { Platform } from '../platform'
import type { Account, World } from '../state'
import type { HoldState } from './privacy'

/**
 * Thirty days, counted from `deletionScheduledAt`: an account scheduled on 1 March is due from the
 * same time on 31 March.
 */
const RESTORE_MS = 30 * 24 * 3_600_000

/** An authority wants the account's data kept. */
export const activeHoldOf = (world: World, userId: Snowflake): HoldState | undefined =>
  [...world.staff.holds.values()].find((hold) => hold.userId === userId && !hold.releasedAt)

export function eraseAccounts(platform: Platform) {
  const { world } = platform
  for (const account of world.accounts.values()) {
    const { deletionScheduledAt, user } = account
    // The comparison is strict, so an account is due at the very millisecond the time runs out.
    if (!deletionScheduledAt || Date.parse(deletionScheduledAt) + RESTORE_MS > platform.now()) continue
    // A held account keeps its schedule, so the first run after the release erases it.
    if (!activeHoldOf(world, user.id)) erase(platform, account)
  }
}

/** Keeps the person's messages, but without their name. */
function erase(platform: Platform, account: Account) {
  const { world } = platform
  const { id } = account.user
  platform.expire(id, true)
  for (const community of world.communitiesOf(id)) removeMember(platform, community, id, 'left')
  // Relations are stored on both sides; the account's own map is replaced further down.
  for (const other of world.accounts.values()) other.relations.delete(id)
  // Changes the user in place and keeps the id, whose last eight characters make the new username.
  Object.assign(account.user, {
    username: `silinmis_${id.slice(-8)}`,
    displayName: 'Silinmiş kullanıcı',
    avatarUrl: null,
    avatarArt: null,
    bannerUrl: null,
    bannerArt: null,
    bio: '',
    pronouns: '',
    tags: [],
    flags: 0,
  })
  // The whole id keeps the addresses distinct, the password comes from a fresh secret, and
  // clearing `deletionScheduledAt` makes later runs skip the account.
  Object.assign(account, {
    deactivatedAt: world.iso(),
    email: `${id}@silindi.invalid`,
    passwordHash: hashPassword(newSecret()),
    backupCodes: null,
    authenticatorKey: null,
    birthDate: null,
    phone: null,
    ageCheck: null,
    connections: new Map(),
    customStatus: null,
    activities: [],
    relations: new Map(),
    notifications: [],
    saved: new Map(),
    notes: new Map(),
    gallery: [],
    deletionScheduledAt: null,
    erasedAt: world.iso(),
  } satisfies Partial<Account>)
  platform.userChanged(account)
}
