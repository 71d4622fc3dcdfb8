/*
 * Draws the box for writing a message and decides when its text may be sent. Typing, the built-in
 * formatting and the clearing after a send go through changeText, which reports each change and
 * stores it here only if the caller doesn't hold the value. Once the new text is rendered, a
 * layout effect fits the height of the text area and restores the selection that formatting left
 * in a ref. Keys pass the caller's handler first, then keyAction picks what they do. A lock
 * replaces the input row and hides the reply, the attachments and the toolbar; an override
 * replaces the row alone.
 */
import { toCode } from '@kelva/shared/folding'
import {
  type ClipboardEvent,
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { isComposing } from '../../composing'
import { joinClassNames } from '../../joinClassNames'
import { formatDuration } from '../../kitFormat'
import { useUiText } from '../../locale'
import { useWidthChange } from '../../useWidthChange'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import type { MenuEntry } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import { Tooltip } from '../Tooltip/Tooltip'
import { TypingIndicator } from '../TypingIndicator/TypingIndicator'
import { applyFormat, type FormatKind } from './applyFormat'
import { type ComposerAttachment, ComposerAttachments } from './ComposerAttachments'
import {
  type BoxPresses,
  type ComposerLock,
  type ComposerReply,
  FormatToolbar,
  LockLine,
  ReplyBar,
} from './ComposerParts'
import { pastedFiles } from './pastedFiles'
import { useCountdown } from './useCountdown'
import './Composer.css'

/** A text area higher than this, in pixels, has several lines. */
const ONE_LINE_HEIGHT = 60
/**
 * Keys that format together with Ctrl or Cmd, without Shift. Strike needs Shift as well and is
 * handled in keyAction.
 */
const SHORTCUTS: Readonly<Record<string, FormatKind>> = { b: 'bold', i: 'italic', u: 'underline' }
const NO_ATTACHMENTS: readonly ComposerAttachment[] = []

export interface ComposerProps {
  /** The text; without it, the box keeps its own. */
  value?: string
  /**
   * Read at the first render only; a later change doesn't reach the box.
   */
  defaultValue?: string
  onValueChange?: (value: string) => void
  /** Named by the usual placeholder. */
  channel?: string
  placeholder?: string
  /**
   * Gets the text untrimmed, and possibly empty when attachments are sent alone. A caller that
   * passes `value` has to clear it itself afterwards.
   */
  onSubmit?: (text: string) => void
  /** Gets every key first; cancel its default action to keep the box from acting on it. */
  onKeyDown?: (event: KeyboardEvent<HTMLTextAreaElement>) => void
  focus?: boolean
  /** Shows the format toolbar. */
  expanded?: boolean
  /** Replaces the built-in formatting. */
  onFormat?: (kind: FormatKind) => void
  attachments?: readonly ComposerAttachment[]
  onRemoveAttachment?: (id: string) => void
  onToggleSpoiler?: (id: string) => void
  onRetryAttachment?: (id: string) => void
  onAdd?: () => void
  /** Takes chosen and pasted files. */
  onFiles?: (files: File[]) => void
  accept?: string
  gifEnabled?: boolean
  onGif?: () => void
  onEmoji?: () => void
  /**
   * When given, the add button opens this menu, and neither onAdd nor the file chooser is reached
   * through it.
   */
  addMenu?: readonly MenuEntry[]
  /** Shown at the end while there is nothing to send. */
  tools?: ReactNode
  /** Replaces the input row. */
  override?: ReactNode
  reply?: ComposerReply | null
  /** The channel's slow mode, in words. */
  slowmode?: string | null
  /** Nothing can be sent before this time. */
  slowmodeEndsAt?: number | Date | null
  /**
   * Wins over `override`. The text area is unmounted meanwhile, but text that the box keeps itself
   * survives in its state.
   */
  lock?: ComposerLock | null
  typing?: readonly string[]
  above?: ReactNode
  onEditLast?: () => void
  onCancel?: () => void
  autoFocus?: boolean
  maxLength?: number
  /** Receives the box's buttons, beside which pickers open. */
  toolsRef?: Ref<HTMLDivElement>
  inputProps?: Omit<ComponentProps<'textarea'>, 'value' | 'defaultValue' | 'onChange' | 'onKeyDown' | 'ref'>
  className?: string
  ref?: Ref<HTMLTextAreaElement>
}

/** The box in which messages are written. */
export function Composer({
  value,
  defaultValue = '',
  onValueChange,
  channel = 'genel-sohbet',
  placeholder,
  onSubmit,
  onKeyDown,
  focus = false,
  expanded = false,
  onFormat,
  attachments = NO_ATTACHMENTS,
  onRemoveAttachment,
  onToggleSpoiler,
  onRetryAttachment,
  onAdd,
  onFiles,
  accept,
  gifEnabled = true,
  onGif,
  onEmoji,
  addMenu,
  tools,
  override,
  reply,
  slowmode,
  slowmodeEndsAt,
  lock,
  typing,
  above,
  onEditLast,
  onCancel,
  autoFocus,
  maxLength,
  toolsRef,
  inputProps,
  className,
  ref,
}: ComposerProps) {
  const uiText = useUiText()
  const input = useRef<HTMLTextAreaElement>(null)
  const rowBox = useRef<HTMLDivElement>(null)
  const chooser = useRef<HTMLInputElement>(null)
  // The selection to set once formatted text is rendered. Until then the text area holds the old
  // text, to which these positions don't belong. It is cleared after use, or later typing would
  // move the caret back.
  const selection = useRef<{ start: number; end: number } | null>(null)
  const [ownText, setOwnText] = useState(defaultValue)
  const [focused, setFocused] = useState(false)
  const [multiline, setMultiline] = useState(false)
  const secondsLeft = useCountdown(slowmodeEndsAt)
  // Without a dependency list the caller's ref is renewed at every render. It has to be, as the
  // text area goes away under a lock or an override and returns as a new element.
  useImperativeHandle(ref, () => input.current!)

  const text = value ?? ownText
  // Spaces and line breaks alone are nothing to send, while one attachment is enough, even a
  // failed one.
  const hasContent = text.trim() !== '' || attachments.length > 0
  // A file at 100 percent still counts as uploading, until the caller sets its progress to null. A
  // failed one doesn't hold the message back.
  const uploading = attachments.some((file) => file.progress != null && !file.error)
  const maySend = !lock && secondsLeft === 0 && !uploading

  // Works on the elements directly, since the height has to be measured between two changes of
  // style. Does nothing while the text area isn't mounted.
  function fitHeight() {
    const [area, row] = [input.current, rowBox.current]
    if (!area || !row) return
    // The row keeps its height while the text is measured, or a list above it would scroll for a moment.
    row.style.height = `${row.offsetHeight}px`
    // Measured beside the buttons: with the full width that several lines get on phones, the text may fit into one.
    row.classList.remove('is-multiline')
    // scrollHeight is never less than the element's own height, so without this the box would grow
    // with new lines but not shrink when they are deleted.
    area.style.height = 'auto'
    const isMultiline = area.scrollHeight > ONE_LINE_HEIGHT
    row.classList.toggle('is-multiline', isMultiline)
    // Measured a second time because the class that was just switched can change the width, and
    // with it where the lines break.
    area.style.height = `${area.scrollHeight}px`
    row.style.height = ''
    // Hands the result to React, so that the class it renders agrees with the one set by hand
    // above.
    setMultiline(isMultiline)
  }
  useWidthChange(rowBox, fitHeight)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the height and the selection belong to the shown text
  useLayoutEffect(() => {
    // Runs for the lock and the override too: when either goes away, the text area is a new
    // element that has no height yet.
    fitHeight()
    if (input.current && selection.current) {
      input.current.focus()
      input.current.setSelectionRange(selection.current.start, selection.current.end)
      selection.current = null
    }
  }, [text, lock, override])

  function changeText(next: string) {
    if (value === undefined) setOwnText(next)
    onValueChange?.(next)
  }

  // Enter leads here without passing the disabled send button, so the conditions are checked
  // again. Text held by the caller is left as it is.
  function submit() {
    if (!maySend || !hasContent) return
    onSubmit?.(text)
    if (value === undefined) changeText('')
  }

  function format(kind: FormatKind) {
    if (onFormat) return onFormat(kind)
    const area = input.current
    if (!area) return
    const formatted = applyFormat(text, area.selectionStart, area.selectionEnd, kind)
    // With "hi" selected in "a hi b" (2 to 4), bold gives "a **hi** b" and the selection 4 to 6,
    // which the layout effect applies after the render.
    selection.current = formatted
    changeText(formatted.text)
  }

  function handleKey(event: KeyboardEvent<HTMLTextAreaElement>) {
    onKeyDown?.(event)
    if (event.defaultPrevented || isComposing(event)) return
    const action = keyAction(event)
    if (!action) return
    // Only a key with an action loses its default, so Shift+Enter still breaks the line. An Enter
    // that submit turns down is cancelled as well and adds no line.
    event.preventDefault()
    action()
  }

  // Returns what a key does here, or undefined to leave it to the browser. The order matters:
  // Enter and Escape are settled before the modifiers are looked at, so Ctrl+Enter sends too. A
  // missing onCancel or onEditLast also leaves the key alone.
  function keyAction(event: KeyboardEvent): (() => void) | undefined {
    const key = toCode(event.key)
    if (key === 'enter') return event.shiftKey ? undefined : submit
    if (key === 'escape') return onCancel
    // Windows reports AltGr as Ctrl and Alt together; without this line, characters typed with it
    // could set off formatting.
    if (event.altKey) return
    if (key === 'arrowup') return text === '' ? onEditLast : undefined
    if (!(event.ctrlKey || event.metaKey)) return
    // Shift+X gives strike and other keys with Shift give false. The check for own keys keeps
    // names inherited from Object.prototype from passing as shortcuts.
    const kind = event.shiftKey ? key === 'x' && 'strike' : Object.hasOwn(SHORTCUTS, key) && SHORTCUTS[key]
    // Where nothing is written, the key leads to the inbox, as the help says.
    return kind && !(kind === 'italic' && text === '') ? () => format(kind) : undefined
  }

  // The caller's handler goes first and can cancel the paste. Without files to hand over, the
  // default stays in place and the text is pasted as usual.
  function paste(event: ClipboardEvent<HTMLTextAreaElement>) {
    inputProps?.onPaste?.(event)
    const files = pastedFiles(event.clipboardData)
    if (event.defaultPrevented || !onFiles || files.length === 0) return
    event.preventDefault()
    onFiles(files)
  }

  /** People write on after these. A phone keeps its keyboard as it is. */
  const boxPresses: BoxPresses = {
    // Brings the focus back even if the text had lost it before the press; touch and pen don't
    // move it.
    onPointerDown: ({ pointerType }) => pointerType === 'mouse' && input.current?.focus(),
    // The default action of a press would move the focus from the text to the button.
    onMouseDown: (event) => event.preventDefault(),
  }

  // A countdown goes before the general wording: 90 seconds left are formatted as a duration, 45
  // as seconds, and at 0 the `slowmode` text shows, if there is one.
  const slowmodeLabel =
    secondsLeft >= 60
      ? formatDuration(secondsLeft)
      : secondsLeft > 0
        ? uiText('chat.composer.seconds', { n: secondsLeft })
        : slowmode
  const inputName = placeholder ?? uiText('chat.composer.placeholder', { channel })
  const addButton = (onClick?: () => void) => (
    <IconButton icon="plus" label={uiText('chat.composer.add')} onClick={onClick} />
  )

  // Mounted only without a lock and an override. In the text area, `inputProps` is spread before
  // the box's own props, so it can replace the placeholder or the label but not the value, the ref
  // or the handlers.
  const inputRow = (
    <>
      {addMenu ? (
        <Menu items={addMenu} side="top" align="start" label={uiText('chat.composer.add')}>
          {addButton()}
        </Menu>
      ) : (
        addButton(onAdd ?? (() => chooser.current?.click()))
      )}
      {onFiles && (
        <input
          ref={chooser}
          type="file"
          multiple
          hidden
          accept={accept}
          onChange={(event) => {
            // Copied into an array before the input is cleared, so the files handed on don't
            // depend on the input's list.
            const files = [...(event.currentTarget.files ?? [])]
            if (files.length > 0) onFiles(files)
            // Otherwise the same file could not be chosen twice.
            event.currentTarget.value = ''
          }}
        />
      )}
      <textarea
        rows={1}
        placeholder={inputName}
        aria-label={inputName}
        autoFocus={autoFocus}
        maxLength={maxLength}
        {...inputProps}
        ref={input}
        data-focus-home
        className={joinClassNames('qv-composer-input', inputProps?.className)}
        value={text}
        onChange={(event) => changeText(event.currentTarget.value)}
        onKeyDown={handleKey}
        onPaste={paste}
        onFocus={(event) => {
          inputProps?.onFocus?.(event)
          setFocused(true)
        }}
        onBlur={(event) => {
          inputProps?.onBlur?.(event)
          setFocused(false)
        }}
      />
      <div ref={toolsRef} className="qv-composer-tools">
        {slowmodeLabel && (
          <Tooltip content={uiText('chat.composer.slowmode')}>
            <span
              className="qv-composer-slowmode"
              role="timer"
              aria-label={uiText('chat.composer.slowmodeLeft', { left: slowmodeLabel })}
            >
              <Icon name="clock" size={14} />
              {slowmodeLabel}
            </span>
          </Tooltip>
        )}
        {gifEnabled && <IconButton icon="gif" label={uiText('chat.composer.gif')} onClick={onGif} />}
        <IconButton icon="emoji" label={uiText('chat.composer.emoji')} onClick={onEmoji} />
        {hasContent ? (
          <IconButton
            icon="send"
            label={uiText('chat.composer.send')}
            className="qv-composer-send"
            disabled={!maySend}
            {...boxPresses}
            onClick={submit}
          />
        ) : (
          tools
        )}
      </div>
    </>
  )

  return (
    <div className={joinClassNames('qv-composer-wrap', className)}>
      {above && !lock && <div className="qv-composer-above">{above}</div>}
      <div className={joinClassNames('qv-composer', (focus || focused) && !lock && 'is-focus', lock && 'is-locked')}>
        {/* Always rendered: a live region that appears together with its text is often not read out. */}
        {!lock && (
          <span className="qv-sr" role="status">
            {reply && `${uiText('chat.composer.replyingTo')} ${reply.author.name}`}
          </span>
        )}
        {reply && !lock && <ReplyBar {...reply} {...boxPresses} />}
        {attachments.length > 0 && !lock && (
          <ComposerAttachments
            attachments={attachments}
            presses={boxPresses}
            onRemove={onRemoveAttachment}
            onToggleSpoiler={onToggleSpoiler}
            onRetry={onRetryAttachment}
          />
        )}
        {expanded && !lock && <FormatToolbar onFormat={format} />}
        <div
          ref={rowBox}
          className={joinClassNames('qv-composer-row', multiline && !lock && !override && 'is-multiline')}
        >
          {lock ? <LockLine {...lock} /> : (override ?? inputRow)}
        </div>
      </div>
      <TypingIndicator names={typing} />
    </div>
  )
}
