/*
 * Lays out the buttons of a call as one toolbar and moves the focus among them with the arrow
 * keys, Home and End. The on and off states come from the caller, and a press only reports through
 * a callback. Key presses bubble to the toolbar, where one handler reads the current buttons from
 * the DOM, so optional ones need no registration.
 */
import type { CSSProperties, KeyboardEvent, Ref } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { isOwnEvent } from '../../ownEvent'
import { spokenShortcut } from '../../primaryKey'
import type { MenuItems } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import { Tooltip } from '../Tooltip/Tooltip'
import { CallButton } from './CallButton'
import './CallDock.css'

export interface CallDockProps {
  /**
   * The button counts as pressed while the microphone is off, because its label names the muting.
   */
  micOff?: boolean
  camOn?: boolean
  sharing?: boolean
  deafened?: boolean
  onToggleMic?: () => void
  onToggleCamera?: () => void
  onToggleShare?: () => void
  onToggleDeafen?: () => void
  onLeave?: () => void
  leaveRef?: Ref<HTMLButtonElement>
  /** Why the screen cannot be shared. Its button says so, and still answers a press. */
  shareHint?: string | null
  /**
   * When given, it opens from the small button and `onMicDevice` is not called.
   */
  micDeviceMenu?: MenuItems
  cameraDeviceMenu?: MenuItems
  moreMenu?: MenuItems
  /** Called instead if there is no menu. */
  onMicDevice?: () => void
  onCameraDevice?: () => void
  onMore?: () => void
  className?: string
  style?: CSSProperties
}

/** The controls of a call. The arrow keys walk through them, the small device buttons included. */
export function CallDock({
  micOff = false,
  camOn = false,
  sharing = false,
  deafened = false,
  onToggleMic,
  onToggleCamera,
  onToggleShare,
  onToggleDeafen,
  onLeave,
  leaveRef,
  shareHint,
  micDeviceMenu,
  cameraDeviceMenu,
  moreMenu,
  onMicDevice,
  onCameraDevice,
  onMore,
  className,
  style,
}: CallDockProps) {
  const text = useUiText()
  // Common to both forms of the share button, so the one with a hint keeps its press handler. `as
  // const` keeps the icon a literal type, which the icon prop requires.
  const share = { icon: 'screen-share', label: text('voice.dock.share'), onClick: onToggleShare } as const
  // The same button serves as the menu's trigger or stands alone. With a menu it gets no handler
  // of its own, so `onMore` does not run as well.
  const more = <CallButton icon="more" label={text('voice.dock.more')} onClick={moreMenu ? undefined : onMore} />
  return (
    <div
      role="toolbar"
      aria-label={text('voice.dock.label')}
      className={joinClassNames('qv-calldock', className)}
      style={style}
      onKeyDown={moveToolbarFocus}
    >
      <CallButton
        icon={micOff ? 'mic-off' : 'mic'}
        label={text('voice.dock.mute')}
        state={micOff ? 'off' : undefined}
        pressed={micOff}
        aria-keyshortcuts={spokenShortcut('Shift+M')}
        onClick={onToggleMic}
        caret
        caretLabel={text('voice.dock.micDevice')}
        caretMenu={micDeviceMenu}
        onCaret={onMicDevice}
      />
      <CallButton
        icon={camOn ? 'camera' : 'camera-off'}
        label={text('voice.dock.camera')}
        state={camOn ? 'on' : undefined}
        pressed={camOn}
        onClick={onToggleCamera}
        caret
        caretLabel={text('voice.dock.cameraDevice')}
        caretMenu={cameraDeviceMenu}
        onCaret={onCameraDevice}
      />
      {shareHint ? (
        <Tooltip content={shareHint}>
          <CallButton {...share} title={undefined} aria-disabled />
        </Tooltip>
      ) : (
        <CallButton {...share} state={sharing ? 'on' : undefined} pressed={sharing} />
      )}
      <CallButton
        icon={deafened ? 'deafen' : 'headphones'}
        label={text('voice.dock.deafen')}
        state={deafened ? 'off' : undefined}
        pressed={deafened}
        aria-keyshortcuts={spokenShortcut('Shift+D')}
        onClick={onToggleDeafen}
      />
      {moreMenu ? (
        <Menu items={moreMenu} side="top" align="end" label={text('voice.dock.more')}>
          {more}
        </Menu>
      ) : (
        more
      )}
      <span className="qv-calldock-sep" aria-hidden="true" />
      <CallButton ref={leaveRef} icon="leave-call" label={text('voice.dock.leave')} state="leave" onClick={onLeave} />
    </div>
  )
}

function moveToolbarFocus(event: KeyboardEvent<HTMLElement>) {
  // Keys pressed in a menu arrive here too, since it belongs to its button.
  if (!isOwnEvent(event)) return
  // Collected anew on each key press, in document order. The share button with a hint is only
  // `aria-disabled`, so it stays reachable, while natively disabled buttons are passed over.
  const buttons = [...event.currentTarget.querySelectorAll<HTMLButtonElement>('button:not(:disabled)')]
  const current = buttons.indexOf(document.activeElement as HTMLButtonElement)
  // Positions may run past either end here; the last line brings them back into range.
  const targets: Record<string, number> = { ArrowRight: current + 1, ArrowLeft: current - 1, Home: 0, End: -1 }
  // The own-property check keeps names inherited from Object.prototype from counting as keys of
  // the table.
  const target = Object.hasOwn(targets, event.key) ? targets[event.key] : undefined
  // Compared with undefined because 0 is a valid target. Other keys, such as Tab and Enter, leave
  // before their default action is prevented.
  if (target === undefined) return
  // Keeps the arrow keys, Home and End from also scrolling the page.
  event.preventDefault()
  // With eight buttons, a step right from the last gives 8 % 8 = 0, the first. A step left from
  // the first gives -1, which the remainder leaves as it is and `at` reads as the last.
  buttons.at(target % buttons.length)?.focus()
}
