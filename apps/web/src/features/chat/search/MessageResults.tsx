/*
 * Draws search hits of two kinds, messages and files. Messages are grouped by channel under a
 * heading that names the place, while files form one flat list with the place beside each. Both
 * take their channel names from the record that came with the hits and turn a click into a path
 * for onOpen. Hits in closed places are treated differently: a message stays without its content,
 * a file is left out.
 */
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import { Avatar, Button, FileAttachment, Highlight, Icon } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import type { TFunction } from 'i18next'
import { type ReactNode, useId } from 'react'
import { knownPlainText } from '../../../core/markup/knownText'
import { isThread } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { toBasicPersonView } from '../../../core/realtime/views'
import { formatCalendarDateTime } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { findTermRanges } from '../../../core/texts/text'
import { recordRow } from '../../../shell/parts/recordRow'
import { isClosedPlace, withoutContent } from '../closedChannels'
import {
  cappedTotal,
  clipSnippet,
  type FileHits,
  groupHitsByChannel,
  type HitChannels,
  type MessageHits,
  searchHitPath,
} from './searchHits'

interface ResultsProps<Hits> {
  hits: Hits
  onOpen: (path: string) => void
  /**
   * Drawn after the hits; the caller decides what it holds.
   */
  pager: ReactNode
}

/**
 * Expects each group to hold at least one message, as the first gives the section its key and its
 * heading. The path is built from the untouched message even when the row is shown without
 * content.
 */
export function MessageResults({ hits, onOpen, pager }: ResultsProps<MessageHits>) {
  const { t } = useI18nNamespace('search')
  const { messages, total, channels, tokens } = hits
  return (
    <>
      <p className="search-count" aria-hidden="true">
        {t('results.count', { count: total, total: cappedTotal(total) })}
      </p>
      {groupHitsByChannel(messages).map((group) => (
        <section key={group[0]!.id} className="search-group">
          <GroupHead hit={group[0]!} channels={channels} />
          {group.map((message) => (
            <MessageHit
              key={message.id}
              message={isClosedHit(message, channels) ? withoutContent(message) : message}
              tokens={tokens}
              onOpen={() => onOpen(searchHitPath({ ...message, messageId: message.id }, channels))}
            />
          ))}
        </section>
      ))}
      {pager}
    </>
  )
}

/**
 * The parent is passed along so that a thread can be judged by the channel it belongs to. It is
 * undefined when the channel did not come with the hits.
 */
const isClosedHit = ({ channelId: id }: { channelId: Snowflake }, channels: HitChannels) =>
  isClosedPlace({ id, parentId: channels[id]?.parentId })

interface HitPlaceProps {
  hit: { channelId: Snowflake; communityId: Snowflake | null }
  channels: HitChannels
}

function GroupHead({ hit, channels }: HitPlaceProps) {
  const { t } = useI18nNamespace('search')
  const channel = channels[hit.channelId]
  // The hit's own community comes first, then that of its channel. If neither has one, the heading
  // shows a direct conversation.
  const communityId = hit.communityId ?? channel?.communityId ?? null
  // Takes the name from the live store, as the hits bring only ids. A community missing there
  // leaves the place blank.
  const community = useGatewayStore((state) => communityId && state.communities[communityId]?.name)
  const icon = !communityId ? 'messages' : channel && isThread(channel) ? 'thread' : 'text-channel'
  return (
    <h3 className="search-group-head">
      <Icon name={icon} size={16} />
      <b className="qv-truncate">{channelLabel(t, hit.channelId, channels)}</b>
      <span className="qv-truncate">{communityId ? community : t('results.dmShort')}</span>
    </h3>
  )
}

/**
 * Gives a channel "#genel" and a thread "#genel › plan". If the thread's parent is missing from
 * the record, the label reads "#… › plan", so the thread can still be recognised.
 */
function channelLabel(t: TFunction, channelId: Snowflake, channels: HitChannels): string {
  const channel = channels[channelId]
  if (!channel) return t('results.unknownChannel')
  // Must come before the last line, which would put a # before a conversation's name.
  // Conversations without a name get a general label.
  if (channel.type === 'DM' || channel.type === 'GROUP_DM') return channel.name || t('results.dm')
  if (isThread(channel) && channel.parentId) return `#${channels[channel.parentId]?.name || '…'} › ${channel.name}`
  return `#${channel.name}`
}

interface MessageHitProps {
  message: ServerMessage
  tokens: readonly string[]
  onOpen: () => void
}

/**
 * The whole row is one button. Its label gives only the author and time, and the snippet is
 * attached as a description, so a screen reader can tell the rows apart before reading the text.
 */
const MessageHit = recordRow(function MessageHit({ message, tokens, onOpen }: MessageHitProps) {
  const { t } = useI18nNamespace('search')
  const language = useLanguage()
  const { communityId, reference, attachments, poll, pinned, createdAt } = message
  const person = useHitAuthor(message)
  // Markup is resolved before the terms are looked up, because the ranges count positions in the
  // plain text.
  const content = knownPlainText(message.content, communityId)
  const snippetId = useId()
  // Clipping returns the text together with its ranges; the two must be used as a pair, since
  // ranges of the full content would mark the wrong letters.
  const snippet = clipSnippet(content, findTermRanges(content, tokens))
  const time = formatCalendarDateTime(new Date(createdAt), Date.now(), language)
  // Conditions that fail leave false or another empty value, which the filter drops. Two
  // attachments on a pinned message give two parts joined by a dot; a plain message gives none,
  // and the line is not drawn.
  const extras = [
    attachments.length > 0 && t('results.attachments', { count: attachments.length }),
    poll && t('has.poll'),
    pinned && t('pinned.true'),
  ].filter(Boolean)
  return (
    <button
      type="button"
      className="search-hit"
      aria-label={t('results.jumpLabel', { name: person.name, time })}
      aria-describedby={snippetId}
      onClick={onOpen}
    >
      <Avatar person={person} size={32} decorative />
      <span className="search-hit-text">
        <span className="search-hit-head">
          <b className="qv-truncate">{person.name}</b>
          <time dateTime={createdAt}>{time}</time>
        </span>
        {reference && (
          <span className="search-hit-reply">
            <Icon name="reply" size={14} />
            <span className="qv-truncate">
              {reference.deleted
                ? t('results.replyDeleted')
                : `${reference.author?.displayName ?? t('results.unknownUser')}: ${knownPlainText(reference.content, communityId)}`}
            </span>
          </span>
        )}
        {snippet.text && (
          <Highlight id={snippetId} className="search-hit-snippet" text={snippet.text} ranges={snippet.ranges} />
        )}
        {extras.length > 0 && <span className="qv-t-caption qv-c-3">{extras.join(' · ')}</span>}
      </span>
      <span className="search-hit-jump" aria-hidden="true">
        {t('results.jump')}
      </span>
    </button>
  )
})

/** The author as the place calls them. A webhook writes under a name of its own. */
function useHitAuthor({ author, authorName, authorAvatar, communityId }: ServerMessage): PersonView {
  const { t } = useI18nNamespace('search')
  // Nicknames belong to a community, so a direct message or a hit without an author looks nothing
  // up. A member missing from the store gives undefined, and the person is built without a
  // nickname.
  const nickname = useGatewayStore((state) =>
    author && communityId ? state.members[communityId]?.[author.id]?.nickname : null,
  )
  if (author) return toBasicPersonView(author, nickname)
  // No user stands behind this view, so its id is a fixed word shared by all such authors.
  return {
    id: 'webhook',
    name: authorName || t('results.unknownUser'),
    avatar: { src: authorAvatar ?? null, art: null },
  }
}

/**
 * Files in closed places are dropped here at drawing time, so fewer rows may appear than there are
 * hits. The key joins message and attachment ids, as one message can bring several files.
 */
export function FileResults({ hits, onOpen, pager }: ResultsProps<FileHits>) {
  const { t } = useI18nNamespace('search')
  const language = useLanguage()
  const { files, channels } = hits
  return (
    <>
      <ul className="search-files">
        {files
          .filter((file) => !isClosedHit(file, channels))
          .map((file) => (
            <li key={`${file.messageId} ${file.attachment.id}`}>
              <FileAttachment name={file.attachment.filename} size={file.attachment.size} href={file.attachment.url} />
              <div className="search-file-place">
                <span className="qv-t-sm qv-c-3 qv-truncate">
                  {channelLabel(t, file.channelId, channels)} ·{' '}
                  {formatCalendarDateTime(new Date(file.createdAt), Date.now(), language)}
                </span>
                <Button variant="ghost" size="sm" onClick={() => onOpen(searchHitPath(file, channels))}>
                  {t('results.jump')}
                </Button>
              </div>
            </li>
          ))}
      </ul>
      {pager}
    </>
  )
}
