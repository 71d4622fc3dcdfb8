/*
 * Builds one picture with a bar of buttons below it and puts it either into a `FloatingPanel` or
 * into a plain section. The handlers decide which of the built-in buttons exist: without
 * `onToggleMute`, `onReturn` or `onClose` the matching button is left out. The component keeps no
 * state of its own, so muting and closing take effect only through the owner.
 */
import type { CSSProperties, ReactNode } from 'react'
import { Scene, type SceneKind } from '../../art/Scene'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { IconButton } from '../IconButton/IconButton'
import { FloatingPanel, type FloatingPanelProps } from './FloatingPanel'
import './MiniStream.css'

const SCENE_SEED = 4

export interface MiniStreamProps extends Omit<FloatingPanelProps, 'children' | 'label'> {
  /** Whose stream it is. */
  person: PersonView
  /** Shown after the name. */
  title?: string | null
  /** The picture; a landscape if absent. */
  media?: ReactNode
  /**
   * Matters only while `media` is empty.
   */
  scene?: SceneKind
  live?: boolean
  /** Hovers over the page in one of its corners, where it can be moved and resized. */
  floating?: boolean
  /**
   * Changes the look of the mute button and nothing else; without `onToggleMute` it has no visible
   * effect.
   */
  muted?: boolean
  onToggleMute?: () => void
  /** Leads back to the call; so does a click on the picture. */
  onReturn?: () => void
  onClose?: () => void
  closeLabel?: string
  /** Further buttons of the bar. */
  actions?: ReactNode
  className?: string
  style?: CSSProperties
}

/** A stream in miniature. */
export function MiniStream({
  person,
  title,
  media,
  scene = 'peaks',
  live = true,
  floating = false,
  muted = false,
  onToggleMute,
  onReturn,
  onClose,
  closeLabel,
  actions,
  className,
  style,
  ...placement
}: MiniStreamProps) {
  const text = useUiText()
  const name = title ? `${person.name} · ${title}` : person.name
  const look = { className: joinClassNames('qv-pip', className), style }
  // When floating, the picture gets no click handler of its own, because the browser may send a
  // click after a drag as well. The panel tells the two apart and calls `onPictureClick`; with
  // both handlers one click would call `onReturn` twice.
  const content = (
    <>
      <div
        className={joinClassNames('qv-pip-picture', onReturn && 'is-clickable')}
        title={onReturn && text('voice.pip.returnHint')}
        onClick={floating ? undefined : onReturn}
      >
        {media || <Scene kind={scene} seed={SCENE_SEED} />}
        {live && <Badge tone="live">{text('voice.live')}</Badge>}
      </div>
      <div className="qv-pip-bar">
        <Avatar person={person} size={22} decorative />
        <span className="qv-pip-name qv-truncate" title={name}>
          {name}
        </span>
        {actions}
        {onToggleMute && (
          <IconButton
            icon={muted ? 'speaker-off' : 'speaker'}
            size="sm"
            label={text('voice.pip.mute')}
            active={muted}
            onClick={onToggleMute}
          />
        )}
        {onReturn && <IconButton icon="popout" size="sm" label={text('voice.pip.return')} onClick={onReturn} />}
        {onClose && (
          <IconButton icon="close" size="sm" label={closeLabel ?? text('voice.pip.close')} onClick={onClose} />
        )}
      </div>
    </>
  )
  // Only the panel takes the placement props, such as `position` and `width`; the plain section
  // below drops them.
  if (floating) {
    return (
      <FloatingPanel {...placement} {...look} onPictureClick={onReturn}>
        {content}
      </FloatingPanel>
    )
  }
  return (
    <section aria-label={text('voice.pip.label')} {...look}>
      {content}
    </section>
  )
}
