/*
 * Draws one message for moderators: the author and times at the head, then either the deletion
 * text or the written part. The outer component keeps what both forms share and hands the
 * remaining props to `Written`, which renders the Markdown, the file names and the number of
 * embeds. `Written` takes its community from the surrounding Markdown environment, so the preview
 * belongs inside a provider that sets it.
 */
import type { Attachment, IsoTime } from '@kelva/contract/records'
import { isAllowedLinkUrl } from '@kelva/contract/validators'
import { Avatar, Badge, Icon, joinClassNames } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import type { ReactNode } from 'react'
import { useMentionedMembers } from '../../../core/people/useMissingMembers'
import { formatCalendarDateTime, formatDateTimeLong } from '../../../core/texts/format'
import { Markdown, useMarkdownEnv } from '../../chat'
import { type ModerationPerson, toAvatarPerson } from './people'
import { useModerationI18n } from './texts'
import './parts.css'

export type PreviewedFile = Pick<Attachment, 'id' | 'filename' | 'contentType' | 'url'>

interface ModerationMessagePreviewProps {
  /**
   * Null gives the "unknown user" text as the name and an avatar without a person.
   */
  author: ModerationPerson | null
  authorBadge?: string
  createdAt: IsoTime
  editedAt?: IsoTime | null
  content: string
  attachments?: readonly PreviewedFile[]
  /**
   * Only the number is shown, and nothing at zero; the embeds themselves are not rendered.
   */
  embeds?: number
  /** Shown instead of the content. */
  deletedText?: string
  highlight?: boolean
  tag?: ReactNode
  label?: string
  compact?: boolean
}

/** A message as moderators see it: complete, but only with the names of its files. */
export function ModerationMessagePreview({
  author,
  authorBadge,
  createdAt,
  editedAt,
  deletedText,
  highlight = false,
  tag,
  label,
  compact = false,
  ...written
}: ModerationMessagePreviewProps) {
  const { t, lang } = useModerationI18n()
  const long = (time: IsoTime) => formatDateTimeLong(new Date(time), lang)
  // The test is for undefined, so even an empty `deletedText` marks the message as deleted and
  // hides its content, files and edited mark.
  const isDeleted = deletedText !== undefined
  return (
    <article
      aria-label={label}
      className={joinClassNames(
        'mod-msg',
        highlight && 'is-reported',
        isDeleted && 'is-deleted',
        compact && 'is-compact',
      )}
    >
      <Avatar
        person={author && toAvatarPerson(author)}
        name={author?.name ?? t('unknownUser')}
        size={compact ? 24 : 32}
        decorative
      />
      <div className="mod-msg-text">
        <div className="mod-msg-head">
          <span className="qv-t-label">{author?.name ?? t('unknownUser')}</span>
          {authorBadge && <Badge tone="bot">{authorBadge}</Badge>}
          <time className="qv-t-caption qv-c-3" dateTime={createdAt} title={long(createdAt)}>
            {formatCalendarDateTime(new Date(createdAt), Date.now(), lang)}
          </time>
          {editedAt && !isDeleted && (
            <span className="qv-t-caption qv-c-3" title={long(editedAt)}>
              {t('preview.edited')}
            </span>
          )}
          {tag}
        </div>
        {isDeleted ? (
          <p className="mod-msg-gone qv-t-sm qv-c-3">
            <Icon name="delete" size={14} />
            {deletedText}
          </p>
        ) : (
          <Written {...written} compact={compact} />
        )}
      </div>
    </article>
  )
}

/**
 * Being a component of its own, it is not mounted for a deleted message, so its hook for mentioned
 * members does not run then. Callers may spread a whole message into the preview; extra fields
 * such as a channel name arrive here and are ignored.
 */
function Written({
  content,
  attachments = [],
  embeds = 0,
  compact,
}: Pick<ModerationMessagePreviewProps, 'content' | 'attachments' | 'embeds' | 'compact'>) {
  const { t } = useModerationI18n()
  useMentionedMembers(useMarkdownEnv().communityId, content)
  // A file becomes a link only when its address passes `isAllowedLinkUrl`; a `javascript:` address
  // leaves the plain file name. Images are not embedded either: they get an icon and a name like
  // other files.
  return (
    <>
      {content && (
        <div className={`mod-msg-content ${compact ? 'qv-t-sm' : 'qv-t-body'}`}>
          <Markdown content={content} />
        </div>
      )}
      {attachments.length > 0 && (
        <ul className="mod-files" aria-label={t('preview.attachments', { count: attachments.length })}>
          {attachments.map(({ id, filename, contentType, url }) => (
            <li key={id} className="qv-t-sm">
              <Icon name={fileIcon(contentType)} size={14} />
              {url && isAllowedLinkUrl(url) ? (
                <a href={url} target="_blank" rel="noopener noreferrer">
                  {filename}
                </a>
              ) : (
                <span>{filename}</span>
              )}
            </li>
          ))}
        </ul>
      )}
      {embeds > 0 && <p className="qv-t-caption qv-c-3">{t('preview.embeds', { count: embeds })}</p>}
    </>
  )
}

/**
 * Decides by the prefix of the content type: `image/png` gives the image icon, `video/mp4` the
 * video icon, and `text/plain` or an empty string the file icon.
 */
function fileIcon(contentType: string): IconName {
  if (contentType.startsWith('image/')) return 'image'
  return contentType.startsWith('video/') ? 'video' : 'file'
}
