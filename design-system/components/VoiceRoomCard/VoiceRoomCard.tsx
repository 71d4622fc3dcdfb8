/*
 * Draws a card for a voice room: its name, how many people are in it, their avatars and, if the
 * caller allows it, a button to join. It keeps no state; the caller reports through `joining` that
 * a join is under way. A live badge and the decorative bars exclude each other.
 */
import { joinFacts } from '@kelva/shared/writingDirection'
import type { CSSProperties } from 'react'
import { useFormatCount } from '../../counts'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { AvatarStack } from '../AvatarStack/AvatarStack'
import { Badge } from '../Badge/Badge'
import { Button } from '../Button/Button'
import { Icon } from '../Icon/Icon'
import '../Card/Card.css'
import './VoiceRoomCard.css'

export interface VoiceRoomCardProps {
  name: string
  community?: string
  /**
   * With 3 people listed and a `count` of 12, the text says 12 while the avatar stack gets the 3.
   * Left out, the count is the length of this list.
   */
  people: readonly PersonView[]
  /** How many are in the room, when more than the listed people. */
  count?: number
  /** Somebody shares their screen. */
  live?: boolean
  joinLabel?: string
  /** Without it the card has no button to join. */
  onJoin?: () => void
  /**
   * Passed on as the button's loading state, so it has no effect without `onJoin`.
   */
  joining?: boolean
  className?: string
  style?: CSSProperties
}

/** A voice room with the people in it. */
export function VoiceRoomCard({
  name,
  community,
  people,
  count = people.length,
  live = false,
  joinLabel,
  onJoin,
  joining = false,
  className,
  style,
}: VoiceRoomCardProps) {
  const text = useUiText()
  const formatCount = useFormatCount()
  // Serves as the visible text and as the start of the accessible name. The room's name is added
  // there, so that the join buttons of several cards can be told apart.
  const join = joinLabel ?? text('voice.room.join')
  // The number is formatted before it goes into the text, which therefore receives a finished
  // string.
  const peopleText = text('voice.room.people', { count: formatCount(count) })
  return (
    <div className={joinClassNames('qv-card', 'qv-vroom', className)} style={style}>
      <div className="qv-vroom-head">
        <Icon name="voice-channel" size={18} />
        <div className="qv-vroom-text">
          <div className="qv-t-label qv-truncate">{name}</div>
          <div className="qv-t-caption qv-c-3 qv-truncate">{joinFacts(community, peopleText)}</div>
        </div>
        {live ? (
          <Badge tone="live">{text('voice.live')}</Badge>
        ) : (
          <span className="qv-eq" aria-hidden="true">
            <i />
            <i />
            <i />
          </span>
        )}
      </div>
      <div className="qv-vroom-foot">
        <AvatarStack people={people} size={28} max={4} />
        {onJoin && (
          <Button
            variant="success"
            size="sm"
            icon="voice-channel"
            aria-label={`${join}, ${name}`}
            loading={joining}
            onClick={onJoin}
          >
            {join}
          </Button>
        )}
      </div>
    </div>
  )
}
