/*
 * Reads and changes the emojis, webhooks, invites, bans, members and ownership of a community on
 * the server. Changes to listed data follow one path: the request comes first, then the cached
 * list is adjusted, and then the query is invalidated so that the server has the last word. The
 * refetch is not awaited, so callers go on as soon as the change itself is done. Requests that
 * fail throw before the cache is touched.
 */
import type { CommunityBan, Invite } from '@kelva/contract/communities'
import type { CommunityEmoji, CommunityEmojis, Webhook } from '@kelva/contract/integrations'
import type { Snowflake } from '@kelva/contract/records'
import { type InfiniteData, type QueryClient, useQuery } from '@tanstack/react-query'
import { communityKeys } from '../../core/communities/communities'
import { api, path } from '../../core/server/api'
import { attemptsAt, madeSince } from '../../core/server/attempts'
import { updateCachedData } from '../../core/server/cachedData'
import { unlessGone } from '../../core/server/unlessGone'

/** Query keys. All begin with the community's own, and invalidating its webhooks reaches those of single channels. */
export const settingsKeys = {
  emojis: (communityId: Snowflake) => [...communityKeys.community(communityId), 'emojis'] as const,
  webhooks: (communityId: Snowflake) => [...communityKeys.community(communityId), 'webhooks'] as const,
  channelWebhooks: (communityId: Snowflake, channelId: Snowflake) =>
    [...settingsKeys.webhooks(communityId), 'channel', channelId] as const,
}

/** Events are not followed while the list is hidden, so it is read at each opening. */
const ASKED_AT_EACH_OPENING = { refetchOnMount: 'always' } as const

/**
 * With enabled false nothing is requested, not even at mounting, so a caller can hold the query
 * back until it is needed.
 */
export function useCommunityEmojis(communityId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.emojis(communityId),
    // The signal lets the query library abort a request whose result is no longer wanted.
    queryFn: ({ signal }) => api.get<CommunityEmojis>(path`/communities/${communityId}/emojis`, { signal }),
    enabled,
    ...ASKED_AT_EACH_OPENING,
  })
}

export function useCommunityWebhooks(communityId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.webhooks(communityId),
    queryFn: ({ signal }) => api.get<Webhook[]>(path`/communities/${communityId}/webhooks`, { signal }),
    enabled,
    ...ASKED_AT_EACH_OPENING,
  })
}

/**
 * The address names the channel alone; the community's id serves just for the key. It must be the
 * community of this channel, or invalidating that community's webhooks would miss this list.
 */
export function useChannelWebhooks(communityId: Snowflake, channelId: Snowflake, enabled = true) {
  return useQuery({
    queryKey: settingsKeys.channelWebhooks(communityId, channelId),
    queryFn: ({ signal }) => api.get<Webhook[]>(path`/channels/${channelId}/webhooks`, { signal }),
    enabled,
    ...ASKED_AT_EACH_OPENING,
  })
}

export async function revokeInvite(queryClient: QueryClient, communityId: Snowflake, code: string): Promise<void> {
  await unlessGone(api.delete(path`/invites/${code}`), 'UNKNOWN_INVITE')
  const queryKey = communityKeys.invites(communityId)
  // Removing the invite here makes it vanish at once, without waiting for the refetch below.
  updateCachedData<Invite[]>(queryClient, { queryKey }, (invites) => invites.filter((invite) => invite.code !== code))
  void queryClient.invalidateQueries({ queryKey })
}

export async function liftBan(queryClient: QueryClient, communityId: Snowflake, userId: Snowflake): Promise<void> {
  await unlessGone(api.delete(path`/communities/${communityId}/bans/${userId}`), 'UNKNOWN_USER')
  const queryKey = communityKeys.bans(communityId)
  // The ban may be on any loaded page, so each is filtered. The pages are not filled up again: two
  // pages of 50 become 49 and 50 until the refetch. The rest of the infinite data, such as the
  // page parameters, is kept.
  updateCachedData<InfiniteData<{ bans: CommunityBan[] }>>(queryClient, { queryKey }, ({ pages, ...list }) => ({
    ...list,
    pages: pages.map((page) => ({ ...page, bans: page.bans.filter(({ user }) => user.id !== userId) })),
  }))
  void queryClient.invalidateQueries({ queryKey })
}

/**
 * The last step of creating, renaming and deleting an emoji, called once the server has answered.
 * The change sees the array of emojis alone; the other fields of the cached record are carried
 * over.
 */
function changeEmojis(
  queryClient: QueryClient,
  communityId: Snowflake,
  change: (emojis: CommunityEmoji[]) => CommunityEmoji[],
): void {
  const queryKey = settingsKeys.emojis(communityId)
  updateCachedData<CommunityEmojis>(queryClient, { queryKey }, (list) => ({ ...list, emojis: change(list.emojis) }))
  // A late answer may be older than the list: somebody else may have changed it since.
  void queryClient.invalidateQueries({ queryKey })
}

export async function createEmoji(
  queryClient: QueryClient,
  communityId: Snowflake,
  emoji: { name: string; attachmentId: Snowflake },
): Promise<void> {
  const address = path`/communities/${communityId}/emojis`
  // The arguments are evaluated before the post is sent, so madeSince gets the emojis cached up to
  // then, or undefined if none were loaded. The fresh list is read only if its function is called.
  const created = await attemptsAt(address)(
    emoji,
    () => api.post<CommunityEmoji>(address, emoji),
    madeSince(
      queryClient.getQueryData<CommunityEmojis>(settingsKeys.emojis(communityId))?.emojis,
      async () => (await api.get<CommunityEmojis>(address)).emojis,
      emoji,
    ),
  )
  // The gateway's event may have arrived first.
  changeEmojis(queryClient, communityId, (emojis) =>
    emojis.some(({ id }) => id === created.id)
      ? emojis.map((one) => (one.id === created.id ? created : one))
      : [...emojis, created],
  )
}

export async function renameEmoji(
  queryClient: QueryClient,
  communityId: Snowflake,
  emojiId: Snowflake,
  name: string,
): Promise<void> {
  // The answer is laid over the cached emoji, so fields that it lacks survive. An emoji that is no
  // longer in the list is not added again.
  const renamed = await api.patch<CommunityEmoji>(path`/communities/${communityId}/emojis/${emojiId}`, { name })
  changeEmojis(queryClient, communityId, (emojis) =>
    emojis.map((one) => (one.id === emojiId ? { ...one, ...renamed } : one)),
  )
}

export async function deleteEmoji(queryClient: QueryClient, communityId: Snowflake, emojiId: Snowflake): Promise<void> {
  await unlessGone(api.delete(path`/communities/${communityId}/emojis/${emojiId}`), 'UNKNOWN_EMOJI')
  // If an event has already removed the emoji, the filter finds nothing and the list stays as it
  // is.
  changeEmojis(queryClient, communityId, (emojis) => emojis.filter(({ id }) => id !== emojiId))
}

/** The reason is recorded in the audit log. */
export async function kickMember(communityId: Snowflake, userId: Snowflake, reason: string): Promise<void> {
  // A blank reason is passed as undefined, so it is not sent as a text without content.
  const request = api.delete(path`/communities/${communityId}/members/${userId}`, { reason: reason || undefined })
  await unlessGone(request, 'UNKNOWN_USER')
}

export interface OwnershipTransfer {
  userId: Snowflake
  password: string
  /** For an account with two-step verification. */
  code?: string
}

export async function transferOwnership(
  queryClient: QueryClient,
  communityId: Snowflake,
  transfer: OwnershipTransfer,
): Promise<void> {
  await api.post(path`/communities/${communityId}/transfer`, transfer)
  // Just the detail is read again. The ownerId in the gateway store is not written here, so
  // whoever needs the new owner from there has to wait for the store to change.
  void queryClient.invalidateQueries({ queryKey: communityKeys.detail(communityId) })
}

export async function deleteCommunity(communityId: Snowflake, proof: { name: string; code?: string }): Promise<void> {
  // The name and the code travel with the request as proof. Unlike the changes above, this one
  // takes no query client and leaves cached data alone.
  await api.delete(path`/communities/${communityId}`, proof)
}
