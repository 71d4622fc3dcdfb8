/*
 * Lists the voice rooms of a community that have people in them, with a way to join or return to a
 * room. A selector made for the community and the page data builds the list: live voice states
 * from the gateway come first, and the rooms recorded in the page data fill in until the gateway
 * is ready. Both sources are brought into the same room shape, so the cards do not depend on where
 * a room came from.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import type { Snowflake } from '@kelva/contract/records'
import { VoiceRoomCard } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { replaceEqualDeep } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { selectHasChannelPermission } from '../../../../core/realtime/permissions'
import { type GatewayState, useGatewayStore } from '../../../../core/realtime/store'
import { toBasicPersonView } from '../../../../core/realtime/views'
import { HomeSectionFrame, type HomeSectionProps } from './HomeSectionFrame'

const SHOWN_PEOPLE = 4

interface Room {
  id: Snowflake
  name: string
  people: PersonView[]
  /**
   * Everybody in the room, while the list of people holds four at most.
   */
  count: number
  live: boolean
  canJoin: boolean
  /** The user is in this room. */
  isOwn: boolean
}

export function VoiceRoomsSection({ home, communityId }: HomeSectionProps) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const { voiceRooms } = home
  // The selector remembers its last result, so it must survive renders. Made anew each time, it
  // would forget that result and return a new list.
  const rooms = useGatewayStore(useMemo(() => roomsSelector(communityId, voiceRooms), [communityId, voiceRooms]))
  return (
    <HomeSectionFrame title={t('home.voice')} emptyText={t('home.noVoice')}>
      {rooms.length > 0 && (
        <div className="chome-list">
          {rooms.map(({ id, canJoin, isOwn, ...room }) => (
            <VoiceRoomCard
              key={id}
              {...room}
              community={home.community.name}
              joinLabel={isOwn ? t('home.goToRoom') : undefined}
              onJoin={canJoin ? () => navigate(`/c/${communityId}/${id}`) : undefined}
            />
          ))}
        </div>
      )}
    </HomeSectionFrame>
  )
}

/** The rooms with people in them: from the gateway, or from the page's own data until the gateway has sent them. */
function roomsSelector(communityId: Snowflake, recorded: CommunityHome['voiceRooms']) {
  // Lets a live room find its recorded counterpart by channel id.
  const records = new Map(recorded.map((room) => [room.channel.id, room]))
  let rooms: readonly Room[] = []
  return (state: GatewayState): readonly Room[] => {
    const live = liveRooms(state, communityId, records)
    // Once the gateway is ready, an empty live list is believed and the section shows its empty
    // text. Before that, a single live room is enough to replace the recorded ones.
    const next = live.length > 0 || state.ready ? live : recorded.map((room) => recordedRoom(state, room))
    // The rooms are built anew at each call. Keeping the old references where nothing differs
    // stops unrelated store changes from rendering the section again.
    rooms = replaceEqualDeep(rooms, next)
    return rooms
  }
}

function liveRooms(
  state: GatewayState,
  communityId: Snowflake,
  records: ReadonlyMap<Snowflake, CommunityHome['voiceRooms'][number]>,
): Room[] {
  return Object.entries(state.voice).flatMap(([id, byUser]) => {
    const states = Object.values(byUser)
    // The voice states cover other communities too. A channel that the store does not know is
    // skipped as well.
    if (states.length === 0 || state.channels[id]?.communityId !== communityId) return []
    const record = records.get(id)
    // The cut comes before the lookup: with six people, one of them unknown among the first four,
    // the card gets three people and a count of six.
    const people = states.slice(0, SHOWN_PEOPLE).flatMap(({ userId }) => {
      // The page data may know a participant whom the store does not.
      const user = state.users[userId] ?? record?.participants.find((entry) => entry.user.id === userId)?.user
      return user ? toBasicPersonView(user) : []
    })
    return {
      id,
      name: state.channels[id]?.name ?? record?.channel.name ?? '',
      people,
      count: states.length,
      live: states.some(({ selfStream }) => selfStream),
      canJoin: selectHasChannelPermission(state, id, 'CONNECT'),
      isOwn: states.some(({ userId }) => userId === state.me?.id),
    }
  })
}

/**
 * Even for a recorded room, the permission and the viewer's id come from the store. While the
 * store has no own user, no room counts as the viewer's.
 */
const recordedRoom = (
  state: GatewayState,
  { channel: { id, name }, participants }: CommunityHome['voiceRooms'][number],
): Room => ({
  id,
  name,
  people: participants.slice(0, SHOWN_PEOPLE).map(({ user }) => toBasicPersonView(user)),
  count: participants.length,
  live: participants.some((participant) => participant.state.selfStream),
  canJoin: selectHasChannelPermission(state, id, 'CONNECT'),
  isOwn: participants.some(({ user }) => user.id === state.me?.id),
})
