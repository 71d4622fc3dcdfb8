import type { Channel, Snowflake } from '@kelva/contract/records'
import { onEvents } from '../../../core/gateway/gateway'
import { changeGatewayState, useGatewayStore } from '../../../core/realtime/store'
import { api, path } from '../../../core/server/api'
import { createWriteBook } from '../../../core/server/writeBook'
import type { ChannelPlace } from './sidebarModel'

/** Moves a member to another voice channel, or out of voice. The gateway then informs everybody. */
export async function moveVoiceMember(
  communityId: Snowflake,
  userId: Snowflake,
  channelId: Snowflake | null,
): Promise<void> {
  await api.patch(path`/communities/${communityId}/members/${userId}/voice`, { channelId })
}

type Place = Pick<Channel, 'position' | 'parentId'>

const places = createWriteBook<Place>(
  (one, other) => one.position === other.position && (one.parentId ?? null) === (other.parentId ?? null),
)
onEvents({ CHANNEL_UPDATE: (channel) => 'position' in channel && places.hear(channel.id, channel) })

/** Shows a new order of channels at once and saves it. A failure undoes what no newer change has replaced. */
export async function saveChannelOrder(communityId: Snowflake, changes: readonly ChannelPlace[]): Promise<void> {
  const { channels, sessionId } = useGatewayStore.getState()
  const moves = changes.flatMap(({ id, position, parentId }) => {
    const from = channels[id]
    // Null means outside of all categories.
    return from ? [{ id, from, to: { position, parentId: parentId === undefined ? from.parentId : parentId } }] : []
  })
  const show = (moved: readonly { id: Snowflake; to: Place }[]) =>
    changeGatewayState((change) => {
      for (const { id, to } of moved) {
        const channel = change.state.channels[id]
        if (channel) change.put('channels', id, { ...channel, position: to.position, parentId: to.parentId })
      }
    })
  show(moves)
  const request = api.patch(path`/communities/${communityId}/channels`, changes)
  const undo = (id: Snowflake, to: Place) => {
    // A new session has loaded all places again.
    if (useGatewayStore.getState().sessionId === sessionId) show([{ id, to }])
  }
  await Promise.all(
    moves.map(({ id, ...move }) =>
      places.write(
        id,
        move,
        () => request,
        (_, known) => undo(id, known),
      ),
    ),
  )
}
