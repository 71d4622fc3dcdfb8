/*
 * Draws the row of quick emoji and four fixed buttons that belongs to a message, and manages focus
 * within it. Each button carries its position in `data-stop`, and only the one matching `tabStop`
 * can be reached with Tab. Arrow keys move the real focus; the focus event then updates the state,
 * so keyboard and pointer take the same path. The last button either calls back or opens a `Menu`,
 * depending on `moreItems`.
 */
import { type FocusEvent, type KeyboardEvent, useState } from 'react'
import { useUiText } from '../../locale'
import { IconButton, type IconButtonProps } from '../IconButton/IconButton'
import type { MenuItems } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import { Tooltip } from '../Tooltip/Tooltip'
import './MessageActions.css'

const DEFAULT_QUICK: readonly string[] = ['🔥', '😂', '👍']
/** React, reply, thread and more. */
const BUTTONS = 4

export interface MessageActionsProps {
  /** Emoji offered for one press. */
  quick?: readonly string[]
  /** The emoji with which the user has reacted already. */
  reacted?: readonly string[]
  onQuickReact?: (emoji: string) => void
  /** Receives the button, so that a picker can open beside it. */
  onReact?: (button: HTMLElement) => void
  onReply?: () => void
  onThread?: () => void
  /** Why no thread can be started; disables its button. */
  threadDisabledHint?: string
  /**
   * Names the thread button only while it is enabled; with a disabled hint the standard name and
   * the reason are used.
   */
  threadLabel?: string
  /**
   * Called only when `moreItems` is not given, since otherwise the button opens the menu.
   */
  onMore?: () => void
  /**
   * An empty array still counts as given.
   */
  moreItems?: MenuItems
  onMenuOpenChange?: (open: boolean) => void
  label?: string
}

/** The toolbar over a message. Its buttons are one tab stop, and the arrow keys move between them. */
export function MessageActions({
  quick = DEFAULT_QUICK,
  reacted,
  onQuickReact,
  onReact,
  onReply,
  onThread,
  threadDisabledHint,
  threadLabel,
  onMore,
  moreItems,
  onMenuOpenChange,
  label,
}: MessageActionsProps) {
  const text = useUiText()
  // The three default emoji give seven stops, 0 to 6, with the more button last.
  const stops = quick.length + BUTTONS
  const [current, setCurrent] = useState(0)
  // The emoji list can shrink after a stop was stored. With 6 stored and one emoji left there are
  // five stops, so the tab stop becomes 4 and the toolbar stays reachable.
  const tabStop = Math.min(current, stops - 1)

  const stop = (index: number) => ({ 'data-stop': index, tabIndex: index === tabStop ? 0 : -1 })

  function followFocus(event: FocusEvent) {
    // Null for elements that are not stops. Without the check below, `Number(null)` would make the
    // first button the tab stop.
    const index = event.target.getAttribute('data-stop')
    if (index !== null) setCurrent(Number(index))
  }

  function moveFocus(event: KeyboardEvent<HTMLElement>) {
    // Adding `stops` before the subtraction avoids a negative remainder: from 0 of 7, ArrowLeft
    // gives 6 % 7 = 6, whereas -1 % 7 stays -1 in JavaScript.
    const targets: Record<string, number> = {
      ArrowRight: (tabStop + 1) % stops,
      ArrowLeft: (tabStop + stops - 1) % stops,
      Home: 0,
      End: stops - 1,
    }
    const target = Object.hasOwn(targets, event.key) ? targets[event.key] : undefined
    // Keys pressed in the menu arrive here too, since it is drawn by its button.
    if (target === undefined || !event.currentTarget.contains(event.target as Node)) return
    // Reached only for the four handled keys, whose default would scroll the page.
    event.preventDefault()
    // The state is not set here; `followFocus` does it once the button has received the focus.
    event.currentTarget.querySelector<HTMLElement>(`[data-stop="${target}"]`)?.focus()
  }

  const threadName = threadLabel ?? text('chat.actions.thread')
  // `changes` is spread last so that the disabled form can replace the label. That form gets no
  // `onClick`, so pressing it starts no thread, but it keeps its stop number and the arrow keys
  // find no gap.
  const threadButton = (changes: Partial<IconButtonProps>) => (
    <IconButton icon="thread" iconSize={18} label={threadName} {...stop(quick.length + 2)} {...changes} />
  )
  const moreButton = (changes: Partial<IconButtonProps>) => (
    <IconButton icon="more" iconSize={18} label={text('chat.actions.more')} {...stop(quick.length + 3)} {...changes} />
  )

  return (
    <div
      className="qv-msg-actions"
      role="toolbar"
      aria-label={label ?? text('chat.actions.label')}
      onFocus={followFocus}
      onKeyDown={moveFocus}
    >
      {quick.map((emoji, index) => (
        <button
          key={emoji}
          type="button"
          className="qv-quick"
          aria-label={text('chat.actions.quick', { emoji })}
          aria-pressed={reacted?.includes(emoji)}
          {...stop(index)}
          onClick={() => onQuickReact?.(emoji)}
        >
          {emoji}
        </button>
      ))}
      <span className="qv-msg-actions-sep" aria-hidden="true" />
      <IconButton
        icon="reaction"
        iconSize={18}
        label={text('chat.actions.react')}
        {...stop(quick.length)}
        onClick={(event) => onReact?.(event.currentTarget)}
      />
      <IconButton
        icon="reply"
        iconSize={18}
        label={text('chat.actions.reply')}
        {...stop(quick.length + 1)}
        onClick={() => onReply?.()}
      />
      {threadDisabledHint ? (
        <Tooltip content={threadDisabledHint}>
          {threadButton({
            label: `${text('chat.actions.thread')} — ${threadDisabledHint}`,
            nativeTitle: false,
            className: 'is-disabled',
            'aria-disabled': true,
          })}
        </Tooltip>
      ) : (
        threadButton({ onClick: () => onThread?.() })
      )}
      {moreItems ? (
        <Menu
          items={moreItems}
          side="bottom"
          align="end"
          label={text('chat.actions.more')}
          onOpenChange={onMenuOpenChange}
        >
          {moreButton({ 'aria-haspopup': 'menu' })}
        </Menu>
      ) : (
        moreButton({ onClick: () => onMore?.() })
      )}
    </div>
  )
}
