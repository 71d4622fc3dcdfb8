/*
 * Gives the items of the home feed an icon and an address to open. The item's kind picks the rule,
 * and what the item carries (channel, community, event, actor) fills in the path. Where a part is
 * missing, the result falls back to a more general page or to null.
 */
import type { HomeFeedItem } from '@kelva/contract/home'
import type { IconName } from '@kelva/ui'
import { threadPath } from '../../core/communities/threadPath'
import { eventPath } from '../../core/events/eventLook'

export const FEED_ICONS: Partial<Record<string, IconName>> = {
  voice_join: 'voice-channel',
  stream_start: 'stream',
  mention: 'mention',
  reply: 'reply',
  invite: 'invite',
  event_starting: 'calendar',
  event_live: 'stage',
  community_join: 'communities',
  friend_accepted: 'friends',
}

const profilePath = ({ actor }: HomeFeedItem) => (actor ? `/u/${actor.username}` : null)

function placePath(item: HomeFeedItem): string | null {
  // A channel without a community is a private conversation. Without a channel the actor's profile
  // has to do: `stream_start` by `ada` alone gives `/u/ada`.
  const { community, channel } = item
  if (!channel) return profilePath(item)
  if (!community) return `/messages/${channel.id}`
  const isThread = channel.type === 'THREAD_PUBLIC' || channel.type === 'THREAD_PRIVATE'
  // The path of a thread needs its parent, so a thread without one is addressed like a plain
  // channel.
  return isThread && channel.parentId
    ? threadPath(community.id, channel.parentId, channel.id)
    : `/c/${community.id}/${channel.id}`
}

/** The address that an item of the feed opens, or null when there is none. */
export function feedItemRoute(item: HomeFeedItem): string | null {
  const { kind, community, event } = item
  switch (kind) {
    case 'voice_join':
    case 'stream_start':
    case 'mention':
    case 'reply':
      return placePath(item)
    case 'invite':
      return community ? `/discover/c/${encodeURIComponent(community.slug)}` : null
    case 'event_starting':
    case 'event_live':
      return community && event ? eventPath({ communityId: community.id, id: event.id }) : '/events'
    case 'community_join':
      return community ? `/c/${community.id}` : null
    case 'friend_accepted':
      return profilePath(item) ?? '/friends'
    default:
      return null
  }
}
