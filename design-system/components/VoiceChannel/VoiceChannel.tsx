/*
 * Draws a channel row with its marks and, when there are participants, the people below it. A drag
 * starts in `Participant`, which stores the user id under `VOICE_USER_DRAG_TYPE`; the channel it
 * is dropped on reads the id and passes it to `onParticipantDrop`. Nobody moves by that alone: the
 * list shows what the caller passes in, and the only state here is the highlight of the drop
 * target.
 */
import { type DragEvent, type KeyboardEvent, type MouseEvent, type PointerEvent, type ReactNode, useState } from 'react'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Badge } from '../Badge/Badge'
import { ChannelRow, type ChannelRowProps } from '../ChannelRow/ChannelRow'
import { Icon } from '../Icon/Icon'
import { Tooltip } from '../Tooltip/Tooltip'
import './VoiceChannel.css'

/** What a dragged participant carries: their user id. */
export const VOICE_USER_DRAG_TYPE = 'application/x-kelva-voice-user'

export interface VoiceParticipantEntry {
  person: PersonView
  speaking: boolean
  muted: boolean
  deafened: boolean
  /** Shares their screen. */
  live: boolean
  /** The signed-in user. */
  me: boolean
}

/**
 * What is not taken out by `VoiceChannel` goes on to the row. `className` and `style` land on the
 * wrapper around row and people, and `children` is left out because the marks take that place.
 */
export interface VoiceChannelProps extends Omit<ChannelRowProps, 'children'> {
  participants?: readonly VoiceParticipantEntry[]
  /** Element id of the list of participants. */
  listId?: string
  live?: boolean
  recording?: boolean
  onParticipantClick?: (userId: string) => void
  onParticipantContextMenu?: (userId: string, event: MouseEvent) => void
  /**
   * Asked for each person on every render. Without it nobody can be dragged.
   */
  canDragParticipant?: (userId: string) => boolean
  onParticipantDrop?: (userId: string) => void
}

/**
 * Browsers hide the data of a drag until the drop and reveal only its types, so this is all that
 * can be checked while hovering.
 */
const carriesParticipant = (event: DragEvent) => event.dataTransfer.types.includes(VOICE_USER_DRAG_TYPE)

/** A voice or stage channel in a sidebar, with the people in it. */
export function VoiceChannel({
  type = 'voice',
  participants = [],
  listId,
  live = false,
  recording = false,
  onParticipantClick,
  onParticipantContextMenu,
  canDragParticipant,
  onParticipantDrop,
  className,
  style,
  ...row
}: VoiceChannelProps) {
  const text = useUiText()
  const [isDropTarget, setIsDropTarget] = useState(false)
  // Undefined without a handler, and spreading undefined adds nothing, so such a channel takes no
  // drops.
  const drop = onParticipantDrop && {
    onDragOver(event: DragEvent) {
      if (!carriesParticipant(event)) return
      // An element accepts a drop only if `dragover` is cancelled. Other drags return before this
      // and stay with whatever else handles them.
      event.preventDefault()
      // Has to agree with the `effectAllowed` set at the start of the drag, or the browser refuses
      // the drop.
      event.dataTransfer.dropEffect = 'move'
      setIsDropTarget(true)
    },
    onDragLeave(event: DragEvent) {
      // `dragleave` also bubbles up when the pointer crosses between children, such as from the
      // row to a person. `relatedTarget` is the element being entered; when it is null, `contains`
      // gives false and the highlight goes.
      if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setIsDropTarget(false)
    },
    onDrop(event: DragEvent) {
      // Comes before the early return, since no `dragleave` follows a drop to clear the highlight.
      setIsDropTarget(false)
      const userId = event.dataTransfer.getData(VOICE_USER_DRAG_TYPE)
      // `getData` gives an empty string when the type is absent, so a foreign drop ends here with
      // its default behaviour intact.
      if (!userId) return
      event.preventDefault()
      onParticipantDrop(userId)
    },
  }

  return (
    <div className={joinClassNames('qv-voice', isDropTarget && 'is-drop-target', className)} style={style} {...drop}>
      <ChannelRow type={type} {...row}>
        {(live || recording) && (
          <span className="qv-voice-marks">
            {recording && (
              <Badge tone="live" title={text('voice.recordingLabel')}>
                {text('voice.recording')}
              </Badge>
            )}
            {live && <Badge tone="live">{text('voice.live')}</Badge>}
          </span>
        )}
      </ChannelRow>
      {participants.length > 0 && (
        // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles may be named
        <div
          id={listId}
          className="qv-voice-people"
          role={onParticipantClick ? 'group' : 'list'}
          aria-label={text('nav.voice.participants', { channel: row.name })}
        >
          {participants.map((entry) => (
            <Participant
              key={entry.person.id}
              entry={entry}
              onClick={onParticipantClick}
              onContextMenu={onParticipantContextMenu}
              canDrag={canDragParticipant?.(entry.person.id) ?? false}
            />
          ))}
        </div>
      )}
    </div>
  )
}

interface ParticipantProps {
  entry: VoiceParticipantEntry
  onClick?: (userId: string) => void
  onContextMenu?: (userId: string, event: MouseEvent) => void
  canDrag: boolean
}

/**
 * One person in the list. The role has to match the one on the container: `button` inside `group`
 * when people can be clicked, `listitem` inside `list` otherwise.
 */
function Participant({ entry, onClick, onContextMenu, canDrag }: ParticipantProps) {
  const text = useUiText()
  const { person, speaking, muted, deafened, live, me } = entry
  // A `div` with the role of a button gets no focus or keys from the browser, so both are added
  // here along with the click.
  const press = onClick && {
    tabIndex: 0,
    onClick: () => onClick(person.id),
    onKeyDown(event: KeyboardEvent) {
      if (event.key !== 'Enter' && event.key !== ' ') return
      // Keeps Space from scrolling the page.
      event.preventDefault()
      onClick(person.id)
    },
  }
  // False when dragging is not allowed, which spreads to nothing and leaves pointer presses to
  // bubble to the list around it.
  const drag = canDrag && {
    draggable: true,
    // The list around it may be sorted by dragging; this press is for the person.
    onPointerDown: (event: PointerEvent) => event.stopPropagation(),
    onDragStart(event: DragEvent) {
      // The custom type is what lets channels tell this drag from files, text or sorted rows.
      event.dataTransfer.setData(VOICE_USER_DRAG_TYPE, person.id)
      event.dataTransfer.effectAllowed = 'move'
    },
  }
  return (
    <div
      role={onClick ? 'button' : 'listitem'}
      className={joinClassNames('qv-vuser', speaking && 'is-speaking', onClick && 'is-clickable')}
      data-user-id={person.id}
      onContextMenu={onContextMenu && ((event) => onContextMenu(person.id, event))}
      {...press}
      {...drag}
    >
      <Avatar person={person} size={22} speaking={speaking} decorative />
      <span className="qv-vuser-name qv-truncate">
        {person.name}
        {me && ` ${text('nav.voice.you')}`}
        {speaking && <span className="qv-sr">{`, ${text('voice.speaking')}`}</span>}
      </span>
      {live && <Badge tone="live">{text('voice.live')}</Badge>}
      {muted && <StateIcon icon="mic-off" label={text('voice.micOff')} />}
      {deafened && <StateIcon icon="deafen" label={text('voice.deafened')} />}
    </div>
  )
}

/**
 * The label is on the mark as well as in the tooltip, so the state can be read out without
 * hovering.
 */
function StateIcon({ icon, label }: { icon: 'mic-off' | 'deafen'; label: string }): ReactNode {
  return (
    <Tooltip content={label}>
      <span className="qv-vuser-state" role="img" aria-label={label}>
        <Icon name={icon} size={14} />
      </span>
    </Tooltip>
  )
}
