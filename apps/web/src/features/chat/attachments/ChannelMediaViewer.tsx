import type { LocaleCode, MessageAuthor, MessageRecord, Snowflake } from '@kelva/contract/records'
import { Lightbox, type LightboxItem } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useEffect, useMemo } from 'react'
import { knownPlainText } from '../../../core/markup/knownText'
import { formatCalendarDateTime } from '../../../core/texts/format'
import { useMarkdownEnv } from '../markdown/markdownEnv'
import { useMessageStore } from '../messages/messageStore'
import { attachmentVariantUrl, isVideo, isViewable } from './media'

const EXCERPT_LENGTH = 140
const NO_MESSAGES: MessageRecord[] = []

export interface MediaTarget {
  messageId: Snowflake
  attachmentId: Snowflake
}

interface ChannelMediaViewerProps {
  channelId: Snowflake
  open: MediaTarget | null
  onChange: (target: MediaTarget | null) => void
  onJump: (messageId: Snowflake) => void
  personOf: (author: MessageAuthor | null) => PersonView
  locale: LocaleCode
}

/** Pages through the pictures and videos of a conversation, as far as its messages are loaded. */
export function ChannelMediaViewer({ channelId, open, onChange, onJump, personOf, locale }: ChannelMediaViewerProps) {
  const messages = useMessageStore((state) => (open && state.channels[channelId]?.items) || NO_MESSAGES)
  const { communityId } = useMarkdownEnv()
  const media = useMemo(
    () =>
      messages
        .filter((message) => !message.deleted)
        .flatMap((message) => message.attachments.filter(isViewable).map((attachment) => ({ message, attachment }))),
    [messages],
  )
  const items = useMemo(
    () =>
      media.map(({ message, attachment }): LightboxItem => {
        const { id, filename, url, art, width, height } = attachment
        return {
          id,
          kind: isVideo(attachment) ? 'video' : 'image',
          src: isVideo(attachment) ? url : attachmentVariantUrl(attachment),
          art,
          original: url,
          filename,
          width,
          height,
          alt: filename,
          author: personOf(message.author),
          time: formatCalendarDateTime(Date.parse(message.createdAt), Date.now(), locale),
          text: knownPlainText(message.content, communityId).slice(0, EXCERPT_LENGTH) || undefined,
        }
      }),
    [media, personOf, locale, communityId],
  )
  const index = media.findIndex(({ attachment }) => attachment.id === open?.attachmentId)
  const isGone = open !== null && index < 0
  useEffect(() => {
    if (isGone) onChange(null)
  })
  if (!open || isGone) return null
  const targetAt = (index: number): MediaTarget => {
    const { message, attachment } = media[index]!
    return { messageId: message.id, attachmentId: attachment.id }
  }
  return (
    <Lightbox
      open
      items={items}
      index={index}
      onIndexChange={(index) => onChange(targetAt(index))}
      onOpenChange={() => onChange(null)}
      onJump={(item) => {
        onChange(null)
        onJump(targetAt(items.indexOf(item)).messageId)
      }}
    />
  )
}
