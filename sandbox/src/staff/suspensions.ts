/** Accounts and communities that the staff close, and open again. What takes a second person waits for one. */
import { DAY_MS } from '@kelva/contract/durations'
import type { SuspendDuration } from '@kelva/contract/staff/choices'
import type { MaybeHeld } from '@kelva/contract/staff/governance'
import { watchBoardRights } from '../boards/boards'
import type { Platform } from '../platform'
import { conflict, Refusal } from '../refusals'
import type { Account, CommunityState, Suspension } from '../state'
import { communityBrief, communityView } from '../views'
import type { Target } from './state'

const DAYS: Record<SuspendDuration, number> = { '1d': 1, '7d': 7, '30d': 30, permanent: Number.POSITIVE_INFINITY }

/** The suspension that is in force now. */
export const suspensionOf = ({ suspension }: Account, now: number): Suspension | null =>
  suspension && endOf(suspension) > now ? suspension : null

const endOf = ({ until }: Suspension) => (until ? Date.parse(until) : Number.POSITIVE_INFINITY)

export const accountTarget = ({ user }: Account): Target => ({ type: 'USER', id: user.id, label: `@${user.username}` })
export const communityTarget = ({ id, name }: CommunityState): Target => ({ type: 'COMMUNITY', id, label: name })

interface AccountSuspension {
  duration: SuspendDuration
  reason: string
  /** Runs once the person is out, which for a lasting suspension is after a second person has agreed. */
  whenDone?: () => void
}

/** Signs somebody out everywhere and suspends them. Staff members have to leave the team first. */
export function suspendAccount(
  platform: Platform,
  actor: Account,
  account: Account,
  { duration, reason, whenDone }: AccountSuspension,
): MaybeHeld {
  const refuseColleagues = () => {
    if (account.user.staffRole) throw new Refusal(403, 'HIERARCHY', 'Askıya almak için önce ekip rolünü kaldır.')
  }
  refuseColleagues()
  const target = accountTarget(account)
  const carryOut = () => {
    // The second person may agree days later, so this is checked again.
    refuseColleagues()
    const now = platform.now()
    const until = duration === 'permanent' ? null : platform.world.iso(now + DAYS[duration] * DAY_MS)
    const wanted: Suspension = { since: platform.world.iso(), until, reason }
    const current = suspensionOf(account, now)
    // A later decision never shortens the suspension that a colleague has set.
    if (!current || endOf(wanted) >= endOf(current)) account.suspension = wanted
    platform.expire(account.user.id, true)
    platform.sendMail(account, 'account-suspended', '/login', '')
    platform.staff.log(actor, 'USER_SUSPEND', target, { reason, duration, until })
    whenDone?.()
  }
  if (duration === 'permanent')
    return platform.staff.hold(actor, { action: 'USER_SUSPEND_PERMANENT', target, reason, carryOut })
  carryOut()
  return {}
}

export function liftAccountSuspension(platform: Platform, actor: Account, account: Account, reason: string) {
  account.suspension = null
  platform.sendMail(account, 'account-reinstated', '/login', '')
  platform.staff.log(actor, 'USER_UNSUSPEND', accountTarget(account), { reason })
}

/** Asks a second person to hide a community from everybody. */
export function suspendCommunity(
  platform: Platform,
  actor: Account,
  community: CommunityState,
  { reason, whenDone }: Pick<AccountSuspension, 'reason' | 'whenDone'>,
): MaybeHeld {
  if (platform.world.staff.suspendedCommunities.has(community.id)) throw conflict('Bu topluluk zaten askıda.')
  return platform.staff.hold(actor, {
    action: 'COMMUNITY_SUSPEND',
    target: communityTarget(community),
    reason,
    carryOut: () => {
      closeCommunity(platform, actor, community, reason)
      whenDone?.()
    },
  })
}

function closeCommunity(platform: Platform, actor: Account, community: CommunityState, reason: string) {
  const { world, voice } = platform
  // The community was deleted meanwhile, or closed by another request.
  if (world.communities.get(community.id) !== community) return
  for (const userId of community.members.keys()) {
    if (voice.stateOf(userId)?.communityId === community.id) voice.end(userId, 'removed')
  }
  const tellBoards = watchBoardRights(platform, community)
  world.communities.delete(community.id)
  world.staff.suspendedCommunities.set(community.id, { community, reason, since: world.iso() })
  tellBoards()
  platform.toCommunity(community, 'COMMUNITY_DELETE', { id: community.id, reason: 'suspended' })
  platform.notify(community.ownerId, {
    type: 'SYSTEM',
    tab: 'system',
    community: communityBrief(community),
    extra: { title: `${community.name} askıya alındı`, body: reason },
  })
  platform.sendMail(platform.account(community.ownerId), 'community-suspended', '/home', '')
  platform.staff.log(actor, 'COMMUNITY_SUSPEND', communityTarget(community), { reason })
}

/** Opens a community for its members again, as it was. */
export function liftCommunitySuspension(platform: Platform, actor: Account, community: CommunityState, reason: string) {
  const { world, isOnline } = platform
  if (!world.staff.suspendedCommunities.delete(community.id)) return
  world.communities.set(community.id, community)
  platform.toCommunity(community, 'COMMUNITY_CREATE', (userId: string) =>
    communityView(world, community, userId, isOnline),
  )
  platform.sendMail(platform.account(community.ownerId), 'community-reinstated', '/communities', '')
  platform.staff.log(actor, 'COMMUNITY_UNSUSPEND', communityTarget(community), { reason })
}
