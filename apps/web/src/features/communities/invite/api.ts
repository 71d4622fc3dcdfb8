import type { Invite } from '@kelva/contract/communities'
import type { Community, Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../../core/account/session'
import { communityKeys } from '../../../core/communities/communities'
import { api, path } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import type { InviteSettings } from './inviteRules'

/** Without settings the invite lasts a week, for any number of people. */
export const createInvite = (channelId: Snowflake, settings: Partial<InviteSettings> = {}): Promise<Invite> =>
  api.post<Invite>(path`/channels/${channelId}/invites`, settings)

/** The invites that the user may see: everybody's, or only their own. */
export const fetchInvites = (communityId: Snowflake): Promise<Invite[]> =>
  api.get<Invite[]>(path`/communities/${communityId}/invites`)

export async function acceptInvite(code: string): Promise<Community> {
  const community = await api.post<Community>(path`/invites/${code}/accept`)
  // The cached previews still say that the user is no member. Visible ones are not read again: the page will change.
  void queryClient.invalidateQueries({ queryKey: communityKeys.invite(code), refetchType: 'none' })
  return community
}

// An invite looks different to a visitor and to a member, and people may sign in on its page.
useSessionStore.subscribe(({ me }, before) => {
  if (me?.id !== before.me?.id) queryClient.removeQueries({ queryKey: ['invite'] })
})
