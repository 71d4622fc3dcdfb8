/** The places of messages, as texts and as addresses. */

import type { Snowflake } from '@kelva/contract/records'
import { joinFacts } from '@kelva/shared/writingDirection'
import type { TFunction } from 'i18next'
import { threadPath } from '../../../core/communities/threadPath'
import { isThread } from '../../../core/realtime/permissions'
import type { InboxChannel, InboxChannelItem } from './api'
import type { InboxRow } from './inboxRows'

interface Destination {
  path: string
  /** The message to show, where the address names only its conversation; see `useHandedMessage`. */
  state?: { jumpTo: Snowflake }
}

type Place = Pick<InboxChannelItem, 'channel' | 'community'>

const pathOfThread = (communityId: Snowflake, { id, parentId, type }: InboxChannel): string | null =>
  isThread({ type }) && parentId ? threadPath(communityId, parentId, id) : null

/** The address of a message. */
export function messagePath(
  message: { id: Snowflake; channelId: Snowflake; communityId: Snowflake | null },
  channel: InboxChannel,
): Destination {
  const state = { jumpTo: message.id }
  const { communityId, channelId } = message
  if (!communityId) return { path: `/messages/${channelId}`, state }
  const thread = pathOfThread(communityId, channel)
  return thread ? { path: thread, state } : { path: `/c/${communityId}/${channelId}/${message.id}` }
}

/** The address of a conversation. */
function channelPath({ channel, community }: Place): string {
  if (!community) return `/messages/${channel.id}`
  return pathOfThread(community.id, channel) ?? `/c/${community.id}/${channel.id}`
}

/** The address of an entry of the inbox. */
export function rowDestination(row: InboxRow): Destination {
  if (row.tab === 'unread' || row.tab === 'threads') return { path: channelPath(row.item) }
  return messagePath(row.item.message, row.item.channel)
}

/** The name of a conversation. */
export function inboxChannelTitle({ type, name, recipients }: InboxChannel, t: TFunction): string {
  if (recipients?.length) return name || recipients.map((user) => user.displayName).join(', ')
  if (!name) return t('inbox.dm')
  return isThread({ type }) ? name : `#${name}`
}

/** The text for the place of a conversation. */
export function inboxPlaceText({ channel, community }: Place, t: TFunction): string {
  if (!community) return t('inbox.dm')
  const parent = isThread(channel) && channel.parentName ? `#${channel.parentName}` : null
  return joinFacts(inboxChannelTitle(channel, t), parent, community.name)
}
