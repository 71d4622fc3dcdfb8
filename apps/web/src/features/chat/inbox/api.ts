/** The data of the inbox and of the saved messages. */

import type { CommunitySummary } from '@kelva/contract/communities'
import type { ChannelType, IsoTime, ServerMessage, Snowflake, User } from '@kelva/contract/records'
import type { InboxTab } from '@kelva/contract/tables'
import { useInfiniteQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'

const PAGE_SIZE = 25

export interface InboxChannel {
  id: Snowflake
  type: ChannelType
  name?: string | null
  /** The channel that a thread hangs under. */
  parentId?: Snowflake | null
  parentName?: string | null
  /** The others of a direct or group conversation. */
  recipients?: User[]
}

interface InPlace {
  channel: InboxChannel
  /** Null for conversations between people. */
  community: CommunitySummary | null
}

export interface InboxMention extends InPlace {
  message: ServerMessage
  reason: 'user' | 'role' | 'everyone' | 'reply'
}

/** A conversation or thread with something new in it. */
export interface InboxChannelItem extends InPlace {
  /** The unread ones, newest first. */
  messages: ServerMessage[]
  mentionCount: number
  unreadCount: number
  lastMessageId: Snowflake
}

/** A message that the user keeps to come back to. */
export interface SavedItem extends InPlace {
  messageId: Snowflake
  message: ServerMessage
  note: string | null
  savedAt: IsoTime
}

export interface InboxItems {
  mentions: InboxMention
  unread: InboxChannelItem
  threads: InboxChannelItem
  saved: SavedItem
}

export interface InboxPageOf<Item> {
  items: Item[]
  nextCursor?: string | null
}

export const inboxKeys = {
  tabs: ['inbox'] as const,
  tab: (tab: InboxTab) => ['inbox', tab] as const,
  /** The list of the saved page. */
  saved: ['saved'] as const,
}

const firstPage = undefined as string | undefined
const nextCursor = (page: InboxPageOf<unknown>) => page.nextCursor || undefined

export const useInboxTab = (tab: InboxTab) =>
  useInfiniteQuery({
    queryKey: inboxKeys.tab(tab),
    queryFn: ({ pageParam: cursor, signal }) =>
      api.get<InboxPageOf<InboxItems[InboxTab]>>('/users/@me/inbox', {
        query: { tab, cursor, limit: PAGE_SIZE },
        signal,
      }),
    initialPageParam: firstPage,
    getNextPageParam: nextCursor,
  })

export const useSavedItems = () =>
  useInfiniteQuery({
    queryKey: inboxKeys.saved,
    queryFn: ({ pageParam: cursor, signal }) =>
      api.get<InboxPageOf<SavedItem>>('/users/@me/saved', { query: { cursor, limit: PAGE_SIZE }, signal }),
    initialPageParam: firstPage,
    getNextPageParam: nextCursor,
  })

export const markChannelRead = (channelId: Snowflake, lastMessageId: Snowflake) =>
  api.post(path`/channels/${channelId}/messages/${lastMessageId}/ack`)
