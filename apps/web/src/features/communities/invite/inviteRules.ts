/** Which channel and which link an invitation uses. */

import type { Invite } from '@kelva/contract/communities'
import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { defaultInviteChannel } from '../../../core/communities/communityChannels'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'

export type InviteSettings = Pick<Invite, 'maxAgeSec' | 'maxUses' | 'temporary'>

export const DEFAULT_INVITE_SETTINGS: InviteSettings = { maxAgeSec: 604_800, maxUses: 0, temporary: false }

/** The requested channel, if the user may invite to it, else the one that suits the community best. */
export function inviteChannelFor(
  state: GatewayState,
  communityId: Snowflake,
  wishedId: Snowflake | null,
): Snowflake | null {
  const wished = wishedId ? state.channels[wishedId] : undefined
  if (wished && wished.type !== 'CATEGORY' && selectHasChannelPermission(state, wished.id, 'CREATE_INVITE')) {
    return wished.id
  }
  return defaultInviteChannel(state, communityId)
}

/** An invite of the user's own with the same settings that is valid for more than a day. */
export function reusableInvite(
  invites: readonly Invite[],
  ownId: Snowflake | undefined,
  channelId: Snowflake,
  settings: InviteSettings,
  now: number,
): Invite | undefined {
  return invites.find(
    (invite) =>
      invite.inviter?.id === ownId &&
      invite.channelId === channelId &&
      invite.maxAgeSec === settings.maxAgeSec &&
      invite.maxUses === settings.maxUses &&
      invite.temporary === settings.temporary &&
      (!invite.expiresAt || Date.parse(invite.expiresAt) - now > DAY_MS),
  )
}

/** Whole days until an invite expires, or null for one that does not. */
export const daysLeft = ({ expiresAt }: Invite, now: number): number | null =>
  expiresAt ? Math.round((Date.parse(expiresAt) - now) / DAY_MS) : null
