/*
 * Draws a file as a card in one of three states: failed, uploading or ready. The state follows
 * from failed and progress, and it decides the detail line, whether the name may be a link and
 * which single button is shown. The badge takes its extension from the same name that the card
 * shows, and the progress bar receives a percentage that is already limited. The card keeps no
 * state of its own, so the caller moves it on by passing new props.
 */
import { withoutTurns } from '@kelva/shared/writingDirection'
import type { CSSProperties } from 'react'
import { formatBytes } from '../../kitFormat'
import { useUiLocale, useUiText } from '../../locale'
import { saveFile } from '../../saveFile'
import { IconButton } from '../IconButton/IconButton'
import './FileAttachment.css'

/**
 * Keys are lower case and without the dot, because the badge looks them up in that form.
 */
const TYPE_COLORS: Readonly<Record<string, string>> = {
  pdf: '#D4364F',
  zip: '#B07A1F',
  psd: '#2F6FE0',
  docx: '#2B5BB8',
  mp4: '#7C3FD0',
  fig: '#6B4BF5',
}
const OTHER_TYPE_COLOR = '#4A4F63'

export interface FileAttachmentProps {
  name: string
  /** A number of bytes, or a text shown as it is. */
  size: number | string
  /**
   * Makes the name a link unless an upload is running.
   */
  href?: string | null
  /** Percent, while an upload runs. */
  progress?: number | null
  failed?: boolean
  onCancel?: () => void
  onRetry?: () => void
  /**
   * Takes the place of saving href directly.
   */
  onDownload?: () => void
}

/** The card of a file, or of its upload. */
export function FileAttachment({
  name: givenName,
  size,
  href,
  progress,
  failed = false,
  onCancel,
  onRetry,
  onDownload,
}: FileAttachmentProps) {
  const text = useUiText()
  const locale = useUiLocale()
  // The name of a file on one's own disk may also come from somebody else.
  const name = withoutTurns(givenName)
  // A progress of 0 is already an upload, hence the null check; a failure wins over any progress.
  const uploading = progress != null && !failed
  // Kept within 0 to 100 for both the text and the bar: 42.4 gives 42, and 130 gives 100.
  const percent = Math.min(100, Math.max(0, Math.round(progress ?? 0)))
  const sizeText = typeof size === 'number' ? formatBytes(size, locale) : size
  const detail = failed ? text('chat.file.failed') : uploading ? `${percent}% · ${sizeText}` : sizeText
  return (
    <div className={failed ? 'qv-file is-failed' : 'qv-file'}>
      <FileTypeBadge name={name} />
      <div className="qv-file-main">
        {href && !uploading ? (
          <a className="qv-file-name qv-truncate" href={href} download={name} target="_blank" rel="noopener noreferrer">
            {name}
          </a>
        ) : (
          <span className="qv-file-name qv-truncate">{name}</span>
        )}
        <span className="qv-file-size">{detail}</span>
        {uploading && <UploadProgress name={name} percent={percent} />}
      </div>
      {failed ? (
        <IconButton icon="refresh" label={text('chat.retry')} onClick={onRetry} />
      ) : uploading ? (
        <IconButton icon="close" label={text('chat.file.cancel')} onClick={onCancel} />
      ) : (
        <IconButton
          icon="download"
          label={text('chat.file.download')}
          onClick={onDownload ?? (() => href && void saveFile(href, name))}
        />
      )}
    </div>
  )
}

/** A tile with a file's extension on the colour of its type. */
export function FileTypeBadge({ name }: { name: string }) {
  const dot = name.lastIndexOf('.')
  // A leading dot starts no extension: .env gives none, while a.tar.GZ gives gz.
  const extension = dot > 0 ? name.slice(dot + 1).toLowerCase() : ''
  // A plain lookup would also find inherited members, for example for a file ending in
  // .constructor.
  const color = Object.hasOwn(TYPE_COLORS, extension) ? TYPE_COLORS[extension] : OTHER_TYPE_COLOR
  return (
    <span className="qv-file-type" aria-hidden="true" style={{ '--qv-file-color': color } as CSSProperties}>
      {extension.toUpperCase()}
    </span>
  )
}

/**
 * Expects a percent from 0 to 100, since it is used unchanged as the announced value and as the
 * width.
 */
export function UploadProgress({ name, percent }: { name: string; percent: number }) {
  const text = useUiText()
  return (
    <span
      className="qv-file-progress"
      role="progressbar"
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={percent}
      aria-label={text('chat.file.uploading', { name })}
    >
      <i style={{ width: `${percent}%` }} />
    </span>
  )
}
