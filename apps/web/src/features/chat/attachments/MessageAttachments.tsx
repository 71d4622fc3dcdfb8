import type {
  Attachment,
  MessageEmbed as Embed,
  LocaleCode,
  MessagePoll,
  Snowflake,
  ThreadSummary,
} from '@kelva/contract/records'
import { FileAttachment, Icon, ImageAttachment, ImageGrid, VoiceMessage } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { MessageEmbed } from './MessageEmbed'
import { MessagePollCard, type PollHandlers } from './MessagePollCard'
import { attachmentVariantUrl, isAudio, isInlineImage, isReady, isVideo } from './media'
import { ThreadChip } from './ThreadChip'
import { VideoAttachment } from './VideoAttachment'
import './attachments.css'

const THUMBNAIL_WIDTH = 480
const LOUDEST = 255

export interface MessageAttachmentsProps {
  attachments: readonly Attachment[]
  embeds?: readonly Embed[]
  poll?: MessagePoll | null
  thread?: ThreadSummary | null
  locale: LocaleCode
  onOpenMedia?: (attachmentId: Snowflake) => void
  onOpenThread?: (threadId: Snowflake) => void
  pollHandlers?: PollHandlers
}

/** Everything that is shown under the text of a message. */
export function MessageAttachments({
  attachments,
  embeds = [],
  poll,
  thread,
  locale,
  onOpenMedia,
  onOpenThread,
  pollHandlers,
}: MessageAttachmentsProps) {
  if (attachments.length === 0 && embeds.length === 0 && !poll && !thread) return null
  const images = attachments.filter((attachment) => isReady(attachment) && isInlineImage(attachment))
  const others = attachments.filter((attachment) => !images.includes(attachment))
  return (
    <div className="chat-attachments">
      <Images images={images} onOpen={onOpenMedia} />
      {others.map((attachment) => (
        <OtherFile key={attachment.id} attachment={attachment} />
      ))}
      {embeds.map((embed, index) => (
        <MessageEmbed key={index} embed={embed} index={index} />
      ))}
      {poll && <MessagePollCard poll={poll} locale={locale} handlers={pollHandlers} />}
      {thread && <ThreadChip thread={thread} locale={locale} onOpen={onOpenThread} />}
    </div>
  )
}

function Images({ images, onOpen }: { images: readonly Attachment[]; onOpen?: (id: Snowflake) => void }) {
  if (images.length > 1 && !images.some(({ spoiler }) => spoiler)) {
    return (
      <ImageGrid
        items={images.map((image, index) => ({
          id: image.id,
          src: attachmentVariantUrl(image, THUMBNAIL_WIDTH),
          art: image.art,
          seed: index + 3,
          alt: image.filename,
        }))}
        onOpen={onOpen && ((index) => onOpen(images[index]!.id))}
      />
    )
  }
  return images.map((image, index) => {
    const { id, filename, art, width, height, spoiler } = image
    return (
      <ImageAttachment
        key={id}
        src={attachmentVariantUrl(image)}
        art={art}
        seed={4 + index}
        alt={filename}
        width={width ?? 420}
        height={height}
        meta={width && height ? `${filename} · ${width}×${height}` : filename}
        spoiler={spoiler}
        onOpen={onOpen && (() => onOpen(id))}
      />
    )
  })
}

function OtherFile({ attachment }: { attachment: Attachment }) {
  const { t } = useI18nNamespace('chat')
  const { status, url, filename: name, size, waveform, durationSec } = attachment
  if (status !== 'READY') {
    const failed = status === 'FAILED'
    return (
      <p className="chat-attachment-state" role="status">
        <Icon name={failed ? 'warning' : 'clock'} size={16} />
        {t(failed ? 'attachments.failed' : 'attachments.processing', { name })}
      </p>
    )
  }
  if (isVideo(attachment)) return <VideoAttachment attachment={attachment} />
  if (isAudio(attachment) && url) {
    return <VoiceMessage src={url} waveform={waveform?.map((level) => level / LOUDEST)} duration={durationSec} />
  }
  return <FileAttachment name={name} size={size} href={url} />
}
