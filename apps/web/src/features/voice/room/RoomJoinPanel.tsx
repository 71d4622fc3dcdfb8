/*
 * Shows a voice or stage channel to someone who has not joined it and starts the join. The parent
 * decides through `canConnect` and `isFull` whether joining is possible, while the voice session
 * store supplies the button's progress and wording. A click passes the channel's id to
 * `joinVoice`, and the result comes back through that store, not through a callback. The chat
 * button stays usable when joining is not.
 */
import type { Channel } from '@kelva/contract/records'
import { AvatarStack, Button, Icon } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useTranslation } from 'react-i18next'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { joinVoice } from '../runtime'

const SHOWN_PEOPLE = 8

interface RoomJoinPanelProps {
  channel: Channel
  /** The people in the room. */
  people: readonly PersonView[]
  canConnect: boolean
  /** There is no free place for this user. */
  isFull: boolean
  onOpenChat: () => void
}

/** The room before joining: the people inside, and the button to join. */
export function RoomJoinPanel({ channel, people, canConnect, isFull, onOpenChat }: RoomJoinPanelProps) {
  const { t } = useTranslation('voice')
  // Joining counts as well as being connected, because the test is for a channel with any status
  // other than idle. The button then speaks of switching, and this wording comes before the
  // stage's own.
  const isElsewhere = useVoiceSessionStore(({ channelId, status }) => channelId !== null && status !== 'idle')
  const isJoining = useVoiceSessionStore(({ status }) => status === 'joining')
  const isStage = channel.type === 'STAGE'
  const icon = isStage ? 'stage' : 'voice-channel'
  const inside = people.length > 0 ? t('room.inRoom', { count: people.length }) : t('room.empty')
  // The order matters: missing permission hides the note about a full room, and that one hides the
  // stage hint. For a plain voice channel with a free place the result is `false`, which renders
  // no paragraph.
  const note = !canConnect
    ? t('room.noConnect')
    : isFull
      ? t('room.full', { count: channel.userLimit })
      : isStage && t('room.stageHint')
  return (
    <section className="room-door">
      <span className="room-door-icon">
        <Icon name={icon} size={32} />
      </span>
      <h2 className="qv-t-h1">{channel.name}</h2>
      <p className="qv-c-2">{(isStage && channel.stageTopic) || inside}</p>
      {people.length > 0 && <AvatarStack people={people} size={36} max={SHOWN_PEOPLE} />}
      <div className="room-door-actions">
        <Button
          data-focus-home
          variant="success"
          icon={icon}
          loading={isJoining}
          disabled={!canConnect || isFull}
          onClick={() => void joinVoice(channel.id)}
        >
          {t(isElsewhere ? 'room.switch' : isStage ? 'room.joinStage' : 'room.join')}
        </Button>
        <Button variant="secondary" icon="chat" onClick={onOpenChat}>
          {t('room.openChat')}
        </Button>
      </div>
      {note && <p className="qv-t-caption qv-c-3">{note}</p>}
    </section>
  )
}
