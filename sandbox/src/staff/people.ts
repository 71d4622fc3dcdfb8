/** Accounts as the staff see them, and whom of the team they may act on. */

import { isOpenReport } from '@kelva/contract/moderation'
import type { StaffUserDetail, StaffUserRow } from '@kelva/contract/staff/accounts'
import { isMinor } from '../ages'
import type { Platform } from '../platform'
import { conflict, forbidden, Refusal } from '../refusals'
import type { Account } from '../state'
import { userView } from '../views'
import { communityBriefOf, everyCommunity } from './communities'
import { activeHoldOf } from './erasure'
import { suspensionOf } from './suspensions'
import { userStateOf } from './userState'

const masked = (email: string) => email.replace(/^(.).*(@.*)$/, '$1•••$2')

/**
 * An erased account has null in place of a masked address, and a missing role becomes null. The
 * state is worked out for the present moment, so the same account can give another row later.
 */
export function userRow({ world, now }: Platform, account: Account): StaffUserRow {
  const { id, createdAt, staffRole } = account.user
  return {
    user: userView(world, id),
    emailMasked: account.erasedAt ? null : masked(account.email),
    staffRole: staffRole ?? null,
    state: userStateOf(account, now()),
    createdAt: createdAt!,
  }
}

/**
 * The viewer affects two parts of the result: the reports about the account and the pending
 * approval.
 */
export function userDetail(platform: Platform, account: Account, viewer: Account): StaffUserDetail {
  const { world, staff } = platform
  const { id } = account.user
  const now = platform.now()
  const suspension = suspensionOf(account, now)
  const hold = activeHoldOf(world, id)
  const signIns = [...platform.signIns.values()].filter(({ userId }) => userId === id)
  const communities = everyCommunity(world)
  // Serves the counts of reports about and by the account. The viewer is compared with the account
  // as an object, so callers must pass the stored accounts and not copies.
  const reports = [...world.reports.values()]
  // Nobody learns of reports about themselves, whatever else they may see.
  const about = reports.filter(({ targetUserId }) => targetUserId === id && viewer !== account)
  // Several flags follow from whether a field is filled, such as a phone number or backup codes.
  // Two web sign-ins count as two active sessions but list web once.
  return {
    ...userRow(platform, account),
    locale: account.user.locale ?? 'tr',
    emailVerified: account.emailVerified,
    phoneVerified: account.phone !== null,
    twoFactorEnabled: account.backupCodes !== null,
    minor: isMinor(account, now),
    ageVerifiedAt: account.ageCheck?.verifiedAt ?? null,
    birthDateCorrectedAt: account.birthDateCorrectedAt,
    premiumTier: null,
    sessions: {
      active: signIns.length,
      lastActiveAt: staff.lastActiveAt(id),
      platforms: [...new Set(signIns.map((signIn) => signIn.platform))],
    },
    reportsAbout: { total: about.length, open: about.filter(isOpenReport).length },
    reportsFiled: reports.filter(({ reporterId }) => reporterId === id).length,
    moderationCases: [...world.cases.values()].filter(({ targetUserId }) => targetUserId === id).length,
    memberships: communities.filter(({ members }) => members.has(id)).length,
    ownedCommunities: communities
      .filter(({ ownerId }) => ownerId === id)
      .map((community) => ({
        ...communityBriefOf(platform, community),
        suspended: world.staff.suspendedCommunities.has(community.id),
      })),
    suspendedUntil: suspension?.until ?? null,
    suspensionReason: suspension?.reason ?? null,
    deactivatedAt: account.erasedAt ? null : account.deactivatedAt,
    deletionScheduledAt: account.deletionScheduledAt,
    legalHold: hold ? { reference: hold.reference } : null,
    ageBlock: account.ageBlock,
    pendingApproval: staff.pendingFor('USER', id, viewer),
  }
}

/** Refuses actions on oneself, on colleagues (except by owners), and on accounts that are no longer in use. */
export function requireReachable(platform: Platform, actor: Account, account: Account) {
  // Comes before the check of roles, so owners are refused on their own account too.
  if (account === actor) throw forbidden('Bunu kendi hesabına uygulayamazsın.')
  // Rank among the other roles plays no part: a target with any role is open to owners alone, and
  // one owner may act on another.
  if (account.user.staffRole && actor.user.staffRole !== 'OWNER') {
    throw new Refusal(403, 'HIERARCHY', 'Ekip üyelerine bu işlemi yalnızca bir kurucu uygulayabilir.')
  }
  // A suspended account passes, so it can still be acted on; any other state but active is a
  // conflict.
  const state = userStateOf(account, platform.now())
  if (state !== 'active' && state !== 'suspended') throw conflict('Bu hesap şu an kullanılmıyor.')
}
