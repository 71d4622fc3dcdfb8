/*
 * Draws one tile of a voice room, either a participant or a shared screen. From the props it first
 * decides whether this is a stream, and if not, whether a portrait can be drawn as the camera
 * picture; the layers, marks and accessible name follow from that. A live picture passed as
 * `media` goes before anything drawn. The only state is whether the options menu is open;
 * everything else belongs to the caller.
 */
import { type CSSProperties, type KeyboardEvent, type MouseEvent, type ReactNode, useState } from 'react'
import { isPortraitId, PORTRAITS, Portrait, type PortraitPersona } from '../../art/Portrait'
import { Scene, type SceneKind } from '../../art/Scene'
import { useSvgId } from '../../art/svg'
import { isFromNestedControl } from '../../clickableRow'
import { useFormatCount } from '../../counts'
import { hueRotationFor } from '../../identityTint'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import { isOwnEvent } from '../../ownEvent'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { Icon } from '../Icon/Icon'
import { IconButton } from '../IconButton/IconButton'
import type { MenuItems } from '../Menu/entries'
import { Menu } from '../Menu/Menu'
import './VoiceTile.css'

/**
 * Avatar sizes in pixels. The keys are also the permitted values of the `size` prop, so a new
 * entry here widens it.
 */
const AVATAR_SIZES = { sm: 56, md: 84, lg: 112 } as const
/**
 * The same for each tile, so the seed does not tell one landscape from another.
 */
const SCENE_SEED = 4

export interface VoiceTileProps {
  person: PersonView
  speaking?: boolean
  muted?: boolean
  deafened?: boolean
  /** The live picture of the camera or the screen. */
  media?: ReactNode
  /** The tile shows a shared screen. */
  live?: boolean
  /** A shared screen without a picture, drawn as a landscape. */
  stream?: SceneKind | null
  /** The person's camera is on. */
  camera?: boolean
  /**
   * Shown on a stream only. Zero is displayed; null or undefined leaves the mark out.
   */
  viewers?: number | null
  quality?: string | null
  /** Replaces the person's name. */
  label?: ReactNode
  size?: keyof typeof AVATAR_SIZES
  /** Enlarges the tile in its layout. */
  onFocus?: () => void
  /** Opens the tile's options when it has no menu. */
  onMore?: () => void
  /**
   * Takes precedence over `onMore`, which is not called while a menu is given.
   */
  moreMenu?: MenuItems
  onContextMenu?: (event: MouseEvent<HTMLElement>) => void
  /** Shows the hovered state. */
  hover?: boolean
  className?: string
  style?: CSSProperties
}

/** One participant of a voice room, or the screen that they share. */
export function VoiceTile({
  person,
  speaking = false,
  muted = false,
  deafened = false,
  media,
  live = false,
  stream,
  camera = false,
  viewers,
  quality,
  label,
  size = 'md',
  onFocus,
  onMore,
  moreMenu,
  onContextMenu,
  hover = false,
  className,
  style,
}: VoiceTileProps) {
  const text = useUiText()
  // Kept only to put a class on the tile, so that its styles can tell when the menu is open.
  const [isMenuOpen, setMenuOpen] = useState(false)
  // `stream` alone is enough for the stream layout, but only `live` adds the live text to the
  // accessible name.
  const isStream = live || Boolean(stream)
  // A photo rules out the art: with `src` '/deniz.jpg' and art 'fjord' the result is null, so no
  // portrait is drawn.
  const art = person.avatar?.src ? null : person.avatar?.art
  // The art may be missing or no portrait at all, so it is checked before it is used as a key.
  const persona = isPortraitId(art) ? PORTRAITS[art] : undefined
  // The portrait is a substitute for a camera that is on but has no picture here. Without a known
  // portrait the tile falls back to the glow and the avatar.
  const drawsCamera = !isStream && !media && camera && persona !== undefined
  // A label may be any React node, but only a string can go into an accessible name; otherwise the
  // person's name is used. Parts that do not apply are false and are filtered out before joining.
  const accessibleName = [
    typeof label === 'string' ? label : person.name,
    speaking && text('voice.speaking'),
    muted && text('voice.micOff'),
    deafened && text('voice.deafened'),
    live && text('voice.live'),
  ]

  // The order of the layers matters: feed, avatar, camera, then marks and name. With camera
  // `media` the avatar stays mounted underneath and is seen until the first picture covers it, but
  // its speaking mark and pulse are already off.
  return (
    <div
      role="group"
      aria-label={accessibleName.filter(Boolean).join(', ')}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Enter enlarges it, and the focus brings out its buttons
      tabIndex={0}
      className={joinClassNames(
        'qv-vtile',
        isStream && 'qv-vtile--stream',
        size === 'sm' && 'qv-vtile--sm',
        speaking && 'is-speaking',
        hover && 'is-hover',
        isMenuOpen && 'is-menu-open',
        className,
      )}
      style={style}
      onContextMenu={onContextMenu}
      onDoubleClick={(event) => {
        // Double clicks also arrive from inside the tile. Without these checks, two quick presses
        // of the options button would enlarge it too.
        if (isOwnEvent(event) && !isFromNestedControl(event)) onFocus?.()
      }}
      onKeyDown={(event: KeyboardEvent) => {
        // Enter on a nested button bubbles up to here as well. Comparing the target leaves that
        // key to the button alone.
        if (event.target === event.currentTarget && event.key === 'Enter') onFocus?.()
      }}
    >
      <div className="qv-vtile-feed">
        {isStream ? (
          media || (stream && <Scene kind={stream} seed={SCENE_SEED} />)
        ) : drawsCamera ? (
          <CameraPicture persona={persona} />
        ) : (
          <Glow personId={person.id} persona={persona} />
        )}
      </div>
      {!isStream && !drawsCamera && (
        <Avatar person={person} size={AVATAR_SIZES[size]} speaking={speaking && !media} pulse={!media} decorative />
      )}
      {/* A camera covers the avatar with its first picture, and not before. */}
      {!isStream && media && <div className="qv-vtile-camera">{media}</div>}
      {isStream && <StreamMarks viewers={viewers} quality={quality} />}
      <div className="qv-vtile-name">
        {isStream && <Icon name="screen-share" size={14} />}
        <span className="qv-truncate">{label ?? person.name}</span>
        {muted && <Icon name="mic-off" size={14} title={text('voice.micOff')} className="qv-vtile-off" />}
        {deafened && <Icon name="deafen" size={14} title={text('voice.deafened')} className="qv-vtile-off" />}
      </div>
      {(onFocus || onMore || moreMenu) && (
        <div className="qv-vtile-tools">
          {onFocus && <IconButton icon="fullscreen" size="sm" label={text('voice.tile.focus')} onClick={onFocus} />}
          {moreMenu ? (
            <Menu items={moreMenu} align="end" label={text('voice.tile.more')} onOpenChange={setMenuOpen}>
              <IconButton icon="more" size="sm" label={text('voice.tile.more')} />
            </Menu>
          ) : (
            onMore && <IconButton icon="more" size="sm" label={text('voice.tile.more')} onClick={onMore} />
          )}
        </div>
      )}
    </div>
  )
}

/**
 * The viewer count is tested by type and not by truth, so that 0 still appears. The mark has the
 * role of an image, so its label is read as a phrase instead of a bare number.
 */
function StreamMarks({ viewers, quality }: Pick<VoiceTileProps, 'viewers' | 'quality'>) {
  const text = useUiText()
  const formatCount = useFormatCount()
  return (
    <div className="qv-vtile-marks">
      <Badge tone="live">{text('voice.live')}</Badge>
      {typeof viewers === 'number' && (
        <span
          className="qv-vtile-chip"
          role="img"
          aria-label={text('voice.viewers', { count: formatCount(viewers) })}
          title={text('voice.viewers', { count: formatCount(viewers) })}
        >
          <Icon name="eye" size={14} />
          {formatCount(viewers)}
        </span>
      )}
      {quality && <span className="qv-vtile-chip">{quality}</span>}
    </div>
  )
}

/** The light behind somebody without a picture, in a hue of their own. */
function Glow({ personId, persona }: { personId: string; persona: PortraitPersona | undefined }) {
  // With a portrait the glow takes that portrait's background. Without one it is a violet common
  // to all, and a tint derived from the person's id tells people apart. The cast below is needed
  // because `CSSProperties` does not know custom properties.
  const look = persona
    ? { '--qv-glow': persona.bg }
    : { '--qv-glow': 'color-mix(in srgb, var(--brand-violet) 32%, transparent)', '--qv-tint': hueRotationFor(personId) }
  return <div className={joinClassNames('qv-vtile-glow', persona && 'is-art')} style={look as CSSProperties} />
}

/** The portrait as a camera would see it. */
function CameraPicture({ persona }: { persona: PortraitPersona }) {
  // The fill refers to the gradient by id, and ids are shared by the whole document. With a fixed
  // one, several tiles would all point at the same gradient.
  const shade = useSvgId('vtile')
  // The portrait of 64 units shrinks to about 30. Moved by 17 and 6, it spans 17 to 47 across,
  // centred in the width of 64, and ends at the lower edge of 36. The shade is painted last so
  // that it darkens the person along with the background, and `slice` fills the tile by cropping
  // what does not fit.
  return (
    <svg className="qv-vtile-portrait" viewBox="0 0 64 36" preserveAspectRatio="xMidYMid slice" aria-hidden="true">
      <radialGradient id={shade} cx="0.5" cy="0.35" r="0.7">
        <stop offset="0" stopColor="#FFFFFF" stopOpacity={0.1} />
        <stop offset="1" stopColor="#000000" stopOpacity={0.35} />
      </radialGradient>
      <rect width={64} height={36} fill={persona.bg} />
      <g transform="translate(17 6) scale(0.47)">
        <Portrait person={persona} size={64} plain />
      </g>
      <rect width={64} height={36} fill={`url(#${shade})`} />
    </svg>
  )
}
