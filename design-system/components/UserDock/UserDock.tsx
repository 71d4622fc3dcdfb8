/*
 * Draws the person's avatar, name and one line of detail, followed by buttons for microphone,
 * sound and settings. It holds no state: the buttons only call back, and the icons change when the
 * caller passes new `micOff` and `deafened` values. The identity part takes one of three forms,
 * depending on whether there is a status menu, a click handler or neither.
 */
import { activityText } from '../../activity'
import { useUiText } from '../../locale'
import { spokenShortcut } from '../../primaryKey'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { IconButton } from '../IconButton/IconButton'
import type { MenuEntry } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import './UserDock.css'

export interface UserDockProps {
  person: PersonView
  micOff?: boolean
  deafened?: boolean
  /** Replaces the person's activity and handle. */
  subtitle?: string | null
  onToggleMic?: () => void
  onToggleDeafen?: () => void
  /** Its presence shows the button. */
  onOpenSettings?: () => void
  onIdentityClick?: () => void
  statusMenu?: readonly MenuEntry[]
}

/** The signed-in person at the foot of the sidebar, with the switches of the voice. */
export function UserDock({
  person,
  micOff = false,
  deafened = false,
  subtitle,
  onToggleMic,
  onToggleDeafen,
  onOpenSettings,
  onIdentityClick,
  statusMenu,
}: UserDockProps) {
  const text = useUiText()
  const line =
    subtitle || (person.activity && activityText(text, person.activity)) || (person.handle && `@${person.handle}`)
  // An `aria-label` replaces the text inside the button, so the person's name has to be part of
  // it.
  const label = text('nav.dock.status', { name: person.name })

  // Shared by the button and the plain block. The avatar is decorative because the name stands
  // beside it.
  const identity = (
    <>
      <Avatar person={person} size={34} status={person.status} decorative />
      <span className="qv-udock-text">
        <span className="qv-udock-name qv-truncate">{person.name}</span>
        {line && <span className="qv-t-caption qv-c-3 qv-truncate">{line}</span>}
      </span>
    </>
  )
  // With a status menu the press belongs to the menu, so `onIdentityClick` is not called even when
  // both are given.
  const button = (
    <button type="button" className="qv-udock-me" aria-label={label} onClick={statusMenu ? undefined : onIdentityClick}>
      {identity}
    </button>
  )

  // Without a menu or a handler the identity is a plain `div`, which keeps a button that does
  // nothing out of the tab order.
  return (
    <section className="qv-udock" aria-label={text('nav.dock.label')}>
      {statusMenu && (
        <Menu items={statusMenu} side="top" align="start" label={label}>
          {button}
        </Menu>
      )}
      {!statusMenu && (onIdentityClick ? button : <div className="qv-udock-me">{identity}</div>)}
      <IconButton
        icon={micOff ? 'mic-off' : 'mic'}
        label={text('nav.dock.mute')}
        active={micOff}
        danger={micOff}
        aria-keyshortcuts={spokenShortcut('Shift+M')}
        onClick={onToggleMic}
      />
      <IconButton
        icon={deafened ? 'deafen' : 'headphones'}
        label={text('nav.dock.deafen')}
        active={deafened}
        danger={deafened}
        aria-keyshortcuts={spokenShortcut('Shift+D')}
        onClick={onToggleDeafen}
      />
      {onOpenSettings && (
        <IconButton
          icon="settings"
          label={text('nav.dock.settings')}
          aria-keyshortcuts={spokenShortcut(',')}
          onClick={onOpenSettings}
        />
      )}
    </section>
  )
}
