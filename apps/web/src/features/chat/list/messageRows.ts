/** The order of a window's messages in the list: groups, days, and the beginning of the unread ones. */

import type { MessageRecord, Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'

/** Messages of one author closer than this share one name. */
const GROUP_MS = 420_000

export interface MessageRowModel {
  msg: MessageRecord
  /** Continues the group of the message before it: no picture, no name, no time. */
  cont: boolean
  /** Set on the first message of a day. */
  day: Date | null
  /** The first unread message. */
  unread: boolean
}

export const isSystemMessage = (message: Pick<MessageRecord, 'type'>) => message.type.startsWith('SYSTEM_')

function isSameDay(a: Date, b: Date): boolean {
  return a.getDate() === b.getDate() && a.getMonth() === b.getMonth() && a.getFullYear() === b.getFullYear()
}

export function continuesPrevious(previous: MessageRecord, message: MessageRecord): boolean {
  if (isSystemMessage(previous) || isSystemMessage(message)) return false
  if (message.reference || previous.deleted || message.deleted) return false
  if (!previous.author || previous.author.id !== message.author?.id) return false
  // One webhook writes under many names.
  if ((previous.webhookId ?? null) !== (message.webhookId ?? null)) return false
  if ((previous.authorName ?? null) !== (message.authorName ?? null)) return false
  const before = new Date(previous.createdAt)
  const now = new Date(message.createdAt)
  return now.getTime() - before.getTime() < GROUP_MS && isSameDay(before, now)
}

const builtRows = new WeakMap<MessageRecord, { previous: MessageRecord | undefined; row: MessageRowModel }>()

/** A message whose row would look the same keeps its row object, so that only changed rows are rendered again. */
export function buildMessageRows(messages: readonly MessageRecord[], firstUnread: Snowflake | null): MessageRowModel[] {
  return messages.map((msg, index) => {
    const previous = messages[index - 1]
    const unread = msg.id === firstUnread
    const built = builtRows.get(msg)
    if (built && built.previous === previous && built.row.unread === unread) return built.row

    const date = new Date(msg.createdAt)
    const day = previous && isSameDay(new Date(previous.createdAt), date) ? null : date
    const cont = !!previous && !day && !unread && continuesPrevious(previous, msg)
    const looksSame =
      built && built.row.cont === cont && built.row.unread === unread && (built.row.day === null) === (day === null)
    const row = looksSame ? built.row : { msg, cont, day, unread }
    builtRows.set(msg, { previous, row })
    return row
  })
}

/** The first message of somebody else after the marker; `marker` is null when everything was read. */
export function firstUnreadId(
  messages: readonly MessageRecord[],
  marker: Snowflake | null,
  meId: Snowflake | null,
): Snowflake | null {
  if (marker === null) return null
  const first = messages.find(
    (message) => !message.local && compareIdStrings(message.id, marker) > 0 && message.author?.id !== meId,
  )
  return first?.id ?? null
}

/** Whether a window begins after the marker, so that there may be unread messages before it. */
export function beginsUnread(messages: readonly MessageRecord[], marker: Snowflake | null): boolean {
  const first = messages[0]
  return marker !== null && !!first && !first.local && compareIdStrings(first.id, marker) > 0
}

/** The message before the unread ones; the first one where all are unread. */
export function lastReadId(messages: readonly MessageRecord[], marker: Snowflake | null): Snowflake | null {
  if (marker === null) return null
  const last = messages.findLast((message) => !message.local && compareIdStrings(message.id, marker) <= 0)
  return (last ?? messages[0])?.id ?? null
}

/** How many messages of others there are from the first unread one on. */
export function countUnread(
  messages: readonly MessageRecord[],
  firstUnread: Snowflake | null,
  meId: Snowflake | null,
): number {
  if (firstUnread === null) return 0
  let count = 0
  for (let index = messages.length - 1; index >= 0; index--) {
    const message = messages[index]!
    if (!message.local && message.author?.id !== meId) count += 1
    if (message.id === firstUnread) break
  }
  return count
}

/** Messages of others that arrived after the given one. Pages of history do not count. */
export function countArrivals(
  messages: readonly MessageRecord[],
  afterId: Snowflake | null,
  meId: Snowflake | null,
): number {
  let count = 0
  for (let index = messages.length - 1; index >= 0; index--) {
    const message = messages[index]!
    if (message.local) continue
    if (compareIdStrings(message.id, afterId ?? '0') <= 0) break
    if (message.live && message.author?.id !== meId) count += 1
  }
  return count
}

/** Consecutive messages of blocked people, which the list folds into one line. */
export interface BlockedRun {
  firstKey: string
  length: number
}

/**
 * The closed runs by the keys of their rows. A day or the unread marker begins a new run. A run that holds a key of
 * `shown` is open, also after older messages have joined it.
 */
export function blockedRuns(
  rows: readonly MessageRowModel[],
  isBlocked: (authorId: Snowflake) => boolean,
  shown: ReadonlySet<string>,
): ReadonlyMap<string, BlockedRun> {
  const runs = new Map<string, BlockedRun>()
  let keys: string[] = []
  const close = () => {
    if (keys.length > 0 && !keys.some((key) => shown.has(key))) {
      const run = { firstKey: keys[0]!, length: keys.length }
      for (const key of keys) runs.set(key, run)
    }
    keys = []
  }
  for (const { msg, day, unread } of rows) {
    const folds = !!msg.author && !isSystemMessage(msg) && isBlocked(msg.author.id)
    if (!folds || day || unread) close()
    if (folds) keys.push(msg.key)
  }
  close()
  return runs
}
