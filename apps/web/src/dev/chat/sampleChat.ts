import { MINUTE_MS } from '@kelva/contract/durations'
import type { PersonView } from '@kelva/ui/views'
import { LIST_INDEX_BASE } from '../../core/messages/window'
import { SAMPLE_CHAT_LINES } from '../sample/messages'
import { SAMPLE_CHAT_AUTHORS, SAMPLE_ME } from '../sample/people'
import { type SampleReaction, sampleReaction } from '../sample/reactions'

const FIRST_PAGE = 60
const OLDER_PAGE = 50
const MAX_PAGES = 5
const FIRST_NUMBER = 10_000

/** The average time of a message: any five in a row take fifteen minutes. */
const PACE_MS = 3 * MINUTE_MS
/** Messages of one person within this time share one name. */
const CONTINUES_MS = 7 * MINUTE_MS

export interface SampleDay {
  kind: 'day'
  id: string
  date: Date
}

export interface SampleMessage {
  kind: 'msg'
  id: string
  author: PersonView
  at: Date
  text: string
  /** Continues the message before it. */
  cont: boolean
  reactions: readonly SampleReaction[]
  isNew?: boolean
  reply?: { author: PersonView; text: string; targetId: string }
}

export type SampleChatItem = SampleDay | SampleMessage

/** Invented messages, the last of them at `end`. Numbers that follow each other continue one talk over several pages. */
export function sampleChatPage(count: number, end: Date, firstNumber: number): SampleChatItem[] {
  const items: SampleChatItem[] = []
  let time = end.getTime() - count * PACE_MS
  let previous: SampleMessage | undefined
  for (let number = firstNumber; number < firstNumber + count; number++) {
    time += (1 + ((7 * number) % 5)) * MINUTE_MS
    const at = new Date(time)
    if (previous?.at.toDateString() !== at.toDateString()) {
      items.push({ kind: 'day', id: `d${at.toDateString()}${number}`, date: at })
      previous = undefined
    }
    const author = SAMPLE_CHAT_AUTHORS[(5 * number + Math.floor(number / 3)) % SAMPLE_CHAT_AUTHORS.length]!
    previous = {
      kind: 'msg',
      id: `m${number}`,
      author,
      at,
      text: SAMPLE_CHAT_LINES[number % SAMPLE_CHAT_LINES.length]!,
      cont: continues(previous, author, time),
      reactions: number % 6 === 0 ? [sampleReaction('🔥', 1 + (number % 4), number % 12 === 0)] : [],
    }
    items.push(previous)
  }
  return items
}

const continues = (previous: SampleChatItem | undefined, author: PersonView, time: number): boolean =>
  previous?.kind === 'msg' && previous.author === author && time - previous.at.getTime() < CONTINUES_MS

/** The list after the signed-in person has written something. */
export function withSent(
  items: readonly SampleChatItem[],
  text: string,
  answered: SampleMessage | null,
  now: Date,
): SampleChatItem[] {
  const sent: SampleMessage = {
    kind: 'msg',
    id: `n${now.getTime()}`,
    author: SAMPLE_ME,
    at: now,
    text,
    cont: !answered && continues(items.at(-1), SAMPLE_ME, now.getTime()),
    reactions: [],
    isNew: true,
    reply: answered ? { author: answered.author, text: answered.text, targetId: answered.id } : undefined,
  }
  return [...items, sent]
}

/** A channel's messages as far as they have been read back. */
export interface SampleFeed {
  pages: number
  hasOlder: boolean
  /** Where the list begins; older pages lower it, so that the view keeps its place. */
  firstIndex: number
  items: readonly SampleChatItem[]
}

export const firstFeed = (now: Date): SampleFeed => ({
  pages: 1,
  hasOlder: true,
  firstIndex: LIST_INDEX_BASE,
  items: sampleChatPage(FIRST_PAGE, now, FIRST_NUMBER),
})

export function withOlderPage({ pages, firstIndex, items }: SampleFeed): SampleFeed {
  const oldest = items.find((item) => item.kind === 'msg')!
  const older = sampleChatPage(OLDER_PAGE, oldest.at, FIRST_NUMBER - OLDER_PAGE * pages)
  return {
    pages: pages + 1,
    hasOlder: pages + 1 < MAX_PAGES,
    firstIndex: firstIndex - older.length,
    items: [...older, ...items],
  }
}
