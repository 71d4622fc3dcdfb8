/*
 * Holds the parts that the message box puts around or in place of its input: the bar for a reply,
 * the format buttons and the line shown under a lock. They keep no state and report presses
 * through callbacks. Their buttons have to leave the focus in the text, so the reply bar takes
 * press handlers from the box, while the toolbar cancels the mouse press itself.
 */
import { roleColorVar } from '@kelva/tokens/roleColors'
import type { CSSProperties, DOMAttributes, ReactNode } from 'react'
import { useUiText } from '../../locale'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import type { FormatKind } from './applyFormat'

/**
 * In the order of the buttons. Each entry names both an icon and a text key, so a new one needs
 * both. Underline isn't among them and is reached by its shortcut.
 */
const FORMATS = ['bold', 'italic', 'strike', 'quote', 'code', 'link', 'list'] as const satisfies readonly FormatKind[]

export interface ComposerReply {
  author: { name: string; roleColor?: string | null }
  /** Whether the reply notifies its author. */
  ping: boolean
  /**
   * Gets the opposite of `ping`; the caller has to pass the new value back in. Without this
   * function the button is left out.
   */
  onPingChange?: (ping: boolean) => void
  onCancel?: () => void
}

export interface ComposerLock {
  kind: 'no-permission' | 'timeout' | 'blocked' | 'custom'
  /** How long a timeout still lasts. */
  left?: string
  message?: ReactNode
}

/** For the parts of the box whose buttons leave the focus in the text. */
export type BoxPresses = Pick<DOMAttributes<Element>, 'onPointerDown' | 'onMouseDown'>

/**
 * What remains in `presses` goes on the whole bar, so it covers both buttons and the space between
 * them.
 */
export function ReplyBar({ author, ping, onPingChange, onCancel, ...presses }: ComposerReply & BoxPresses) {
  const text = useUiText()
  return (
    <div className="qv-composer-reply" {...presses}>
      <span className="qv-truncate">
        {text('chat.composer.replyingTo')}{' '}
        <b style={{ '--qv-role': roleColorVar(author.roleColor) } as CSSProperties}>{author.name}</b>
      </span>
      {onPingChange && (
        <button type="button" className="qv-composer-ping" aria-pressed={ping} onClick={() => onPingChange(!ping)}>
          {text(ping ? 'chat.composer.pingOn' : 'chat.composer.pingOff')}
        </button>
      )}
      {onCancel && <IconButton icon="close" size="sm" label={text('chat.composer.cancelReply')} onClick={onCancel} />}
    </div>
  )
}

export function FormatToolbar({ onFormat }: { onFormat: (kind: FormatKind) => void }) {
  const text = useUiText()
  return (
    <div className="qv-composer-formats" role="toolbar" aria-label={text('chat.format.label')}>
      {FORMATS.map((kind) => (
        <IconButton
          key={kind}
          icon={kind}
          size="sm"
          label={text(`chat.format.${kind}`)}
          // The text area keeps the focus, and with it the selection.
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => onFormat(kind)}
        />
      ))}
    </div>
  )
}

/**
 * Prepares the texts of all kinds and picks one. `left` matters only for a timeout and `message`
 * only for a custom lock, which shows an empty line without it.
 */
export function LockLine({ kind, left = '', message }: ComposerLock) {
  const text = useUiText()
  const texts = {
    'no-permission': text('chat.composer.noPermission'),
    timeout: text('chat.composer.timedOut', { left }),
    blocked: text('chat.composer.blocked'),
    custom: message,
  }
  return (
    <div className="qv-composer-lock" role="status">
      <Icon name="lock" size={18} />
      <span>{texts[kind]}</span>
    </div>
  )
}
