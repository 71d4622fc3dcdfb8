/*
 * Turns a row of any inbox tab into the texts and views that are drawn for it. The tab picks the
 * branch: mentions and saved messages are told from their one message and its author, the other
 * tabs from the conversation and its newest message. Place names and authors come from the same
 * helpers in both branches, and the caller hands in the time, the language and the translation.
 */
import type { LocaleCode, ServerMessage } from '@kelva/contract/records'
import type { CommunityView, PersonView } from '@kelva/ui/views'
import type { TFunction } from 'i18next'
import { summaryToCommunityView } from '../../../core/communities/communities'
import { knownPlainText } from '../../../core/markup/knownText'
import { toBasicPersonView } from '../../../core/realtime/views'
import { formatShortAgo } from '../../../core/texts/format'
import type { InboxMention } from './api'
import { authorView } from './authorView'
import type { InboxRow } from './inboxRows'
import { inboxChannelTitle, inboxPlaceText } from './places'

/** The texts of a row in the inbox. */
export interface RowContent {
  person?: PersonView
  community?: CommunityView
  name: string
  place: string
  text: string
  age: string
  reason?: InboxMention['reason']
  mentionCount?: number
  unreadCount?: number
}

interface Words {
  t: TFunction
  now: number
  locale: LocaleCode
}

export function rowContent(row: InboxRow, { t, now, locale }: Words): RowContent {
  const ago = (time: string) => formatShortAgo(time, now, locale)
  // Written content wins over the question of a poll. With neither the text is empty, and only
  // conversation rows put `inbox.attachment` in its place.
  const textOf = ({ content, poll }: ServerMessage) => (content ? knownPlainText(content) : (poll?.question ?? ''))

  if (row.tab === 'mentions' || row.tab === 'saved') {
    const { message } = row.item
    const person = authorView(message)
    const said = { person, name: person.name, place: inboxPlaceText(row.item, t), text: textOf(message) }
    if (row.tab === 'mentions') return { ...said, age: ago(message.createdAt), reason: row.item.reason }
    const { note, savedAt } = row.item
    // A missing note leaves no dash behind: 'later' and 'hi' give 'later — hi', null and 'hi' give
    // 'hi'. The age counts from the saving.
    return { ...said, text: [note, said.text].filter(Boolean).join(' — '), age: ago(savedAt) }
  }

  const { channel, community, messages, mentionCount, unreadCount } = row.item
  const [newest] = messages
  const recipient = channel.recipients?.[0]
  return {
    person: recipient && toBasicPersonView(recipient),
    community: community ? summaryToCommunityView(community) : undefined,
    name: inboxChannelTitle(channel, t),
    place: community?.name ?? t('inbox.dm'),
    text: newest ? `${authorView(newest).name}: ${textOf(newest) || t('inbox.attachment')}` : '',
    age: newest ? ago(newest.createdAt) : '',
    mentionCount,
    unreadCount,
  }
}
