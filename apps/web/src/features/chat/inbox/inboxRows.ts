/** The cached lists of the inbox as rows, and what leaves them at once. */

import type { Snowflake } from '@kelva/contract/records'
import type { InboxTab } from '@kelva/contract/tables'
import type { InfiniteData, Query, QueryClient, QueryKey } from '@tanstack/react-query'
import { updateCachedData } from '../../../core/server/cachedData'
import { isClosedPlace, withoutContent } from '../closedChannels'
import { type InboxChannelItem, type InboxItems, type InboxPageOf, inboxKeys, type SavedItem } from './api'

/** An entry of the list with the tab that says what it is. */
export type InboxRow = { [Tab in InboxTab]: { tab: Tab; key: Snowflake; item: InboxItems[Tab] } }[InboxTab]

type Pages<Item> = InfiniteData<InboxPageOf<Item>, string | undefined>

function keyOf(item: InboxItems[InboxTab]): Snowflake {
  if ('messageId' in item) return item.messageId
  return 'message' in item ? item.message.id : item.channel.id
}

const messagesOf = (item: InboxItems[InboxTab]) => ('message' in item ? [item.message] : item.messages)

/** Reads the lists again that show one of these messages or authors, so that nobody goes on reading what is old. */
export function refreshListsWith(queryClient: QueryClient, ids: readonly Snowflake[]): void {
  const showsOne = ({ state }: Query) =>
    (state.data as Pages<InboxItems[InboxTab]> | undefined)?.pages.some((page) =>
      page.items.some((item) =>
        messagesOf(item).some(({ id, author }) => ids.includes(id) || ids.includes(author?.id ?? '')),
      ),
    ) ?? false
  for (const queryKey of [inboxKeys.saved, inboxKeys.tabs]) {
    void queryClient.invalidateQueries({ queryKey, predicate: showsOne })
  }
}

function asShown<Item extends InboxItems[InboxTab]>(item: Item): Item {
  if (!isClosedPlace(item.channel)) return item
  if ('messages' in item) return { ...item, messages: item.messages.map(withoutContent) }
  return { ...item, message: withoutContent(item.message) }
}

/** The loaded pages as one list. An entry that moved to another page between two requests is listed once. */
export function inboxRows(tab: InboxTab, data: Pages<InboxItems[InboxTab]> | undefined): InboxRow[] {
  const items = (data?.pages ?? []).flatMap((page) => page.items).map(asShown)
  const rows = new Map(items.map((item) => [keyOf(item), { tab, key: keyOf(item), item } as InboxRow]))
  return [...rows.values()]
}

async function removeItems<Item>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  isGone: (item: Item) => boolean,
): Promise<void> {
  const filters = { queryKey, exact: true }
  // A running request still returns the item, so it is cancelled; but not a first load, which the list needs.
  await queryClient.cancelQueries({ ...filters, predicate: ({ state }) => state.data !== undefined })
  updateCachedData<Pages<Item>>(queryClient, filters, (data) =>
    data.pages.some((page) => page.items.some(isGone))
      ? { ...data, pages: data.pages.map((page) => ({ ...page, items: page.items.filter((item) => !isGone(item)) })) }
      : data,
  )
}

export const removeInboxChannel = (queryClient: QueryClient, tab: 'unread' | 'threads', channelId: Snowflake) =>
  removeItems<InboxChannelItem>(queryClient, inboxKeys.tab(tab), ({ channel }) => channel.id === channelId)

/** Removes a message from both lists of saved messages. */
export async function removeSavedItem(queryClient: QueryClient, messageId: Snowflake): Promise<void> {
  const isGone = (item: SavedItem) => item.messageId === messageId
  await Promise.all([
    removeItems(queryClient, inboxKeys.tab('saved'), isGone),
    removeItems(queryClient, inboxKeys.saved, isGone),
  ])
}

/** Reads both lists of saved messages again. */
export async function refreshSavedLists(queryClient: QueryClient): Promise<void> {
  await Promise.all([
    queryClient.invalidateQueries({ queryKey: inboxKeys.saved }),
    queryClient.invalidateQueries({ queryKey: inboxKeys.tab('saved') }),
  ])
}
