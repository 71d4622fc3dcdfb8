/*
 * Shows the files of a message as a list of chips, each with a preview, a name or failure text,
 * its upload progress and its buttons. The list takes the presses for itself and passes the file
 * actions down to every chip, which calls them with its own id. Nothing is stored here: progress,
 * errors and spoilers come in as props, and a press only reports back to the caller. The chips are
 * memoized, so one file's progress need not render the others.
 */
import { memo } from 'react'
import { Scene } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { FileTypeBadge, UploadProgress } from '../FileAttachment/FileAttachment'
import { IconButton } from '../IconButton/IconButton'
import type { BoxPresses } from './ComposerParts'

/**
 * A chip gets these fields as separate props. A new object with equal values therefore doesn't
 * render it again.
 */
export interface ComposerAttachment {
  /**
   * Serves as the list key and is what the actions receive, so it has to be unique among the
   * files.
   */
  id: string
  name: string
  /** Address of a preview. */
  src?: string | null
  /** The kind of the generated scene that replaces it. */
  art?: string | null
  /** Percent, while it is uploaded. */
  progress?: number | null
  /**
   * Goes before `progress`: a failed file shows no progress even if a percentage remains, and
   * offers a retry instead of the spoiler button.
   */
  error?: boolean
  spoiler?: boolean
}

interface ComposerAttachmentsProps extends FileActions {
  attachments: readonly ComposerAttachment[]
  /**
   * Stays on the list and isn't passed to the chips. The box builds this object anew at every
   * render, which would defeat their memo.
   */
  presses: BoxPresses
}

/**
 * Without onToggleSpoiler or onRetry the button in question is left out, whereas the remove button
 * is always there. The functions should keep their identity between renders, or each chip renders
 * again.
 */
interface FileActions {
  onRemove?: (id: string) => void
  onToggleSpoiler?: (id: string) => void
  onRetry?: (id: string) => void
}

/** The files that go with the message being written. */
export function ComposerAttachments({ attachments, presses, ...actions }: ComposerAttachmentsProps) {
  const text = useUiText()
  return (
    <ul className="qv-composer-files" aria-label={text('chat.composer.attachments')} {...presses}>
      {attachments.map((attachment, index) => (
        <AttachmentChip key={attachment.id} {...attachment} seed={index + 3} {...actions} />
      ))}
    </ul>
  )
}

/**
 * The seed follows from the position: when the first of two files is removed, the second goes from
 * 4 to 3 and is rendered once more.
 */
type AttachmentChipProps = ComposerAttachment & FileActions & { seed: number }

/** Several files may be on their way at once, and each tells of its progress many times a second. */
const AttachmentChip = memo(function AttachmentChip({
  id,
  name,
  src,
  art,
  progress,
  error = false,
  spoiler = false,
  seed,
  onRemove,
  onToggleSpoiler,
  onRetry,
}: AttachmentChipProps) {
  const text = useUiText()
  return (
    <li className={joinClassNames('qv-composer-file', error && 'is-failed', spoiler && 'is-spoiler')}>
      <div className="qv-composer-preview">
        {src ? (
          <img src={src} alt="" draggable={false} />
        ) : art ? (
          <Scene kind={art} seed={seed} />
        ) : (
          <FileTypeBadge name={name} />
        )}
      </div>
      <span className="qv-composer-file-name qv-truncate" title={name}>
        {error ? text('chat.file.failed') : name}
      </span>
      {progress != null && !error && <UploadProgress name={name} percent={Math.round(progress)} />}
      <div className="qv-composer-file-tools">
        {onToggleSpoiler && !error && (
          <IconButton
            icon="eye"
            size="sm"
            iconSize={16}
            active={spoiler}
            label={text(spoiler ? 'chat.composer.spoilerOn' : 'chat.composer.spoilerOff', { name })}
            onClick={() => onToggleSpoiler(id)}
          />
        )}
        {onRetry && error && (
          <IconButton
            icon="refresh"
            size="sm"
            iconSize={16}
            label={text('chat.composer.retryAttachment', { name })}
            onClick={() => onRetry(id)}
          />
        )}
        <IconButton
          icon="close"
          size="sm"
          iconSize={16}
          label={text('chat.composer.removeAttachment', { name })}
          onClick={() => onRemove?.(id)}
        />
      </div>
    </li>
  )
})
