import type { Channel, Snowflake } from '@kelva/contract/records'
import { changeGatewayState, useGatewayStore } from '../../../core/realtime/store'
import { api, path } from '../../../core/server/api'
import { writeOptimistically } from '../../../core/server/optimistic'
import type { ChannelPlace } from './sidebarModel'

/** Moves a member to another voice channel, or out of voice. The gateway then informs everybody. */
export async function moveVoiceMember(
  communityId: Snowflake,
  userId: Snowflake,
  channelId: Snowflake | null,
): Promise<void> {
  await api.patch(path`/communities/${communityId}/members/${userId}/voice`, { channelId })
}

type PlaceField = 'position' | 'parentId'
type Places = Record<`${Snowflake} ${PlaceField}`, number | string | null>

/** The places of several channels as the fields of one record, so that they are written and undone together. */
function readPlaces(ids: readonly Snowflake[]): Places {
  const { channels } = useGatewayStore.getState()
  const places: Places = {}
  for (const id of ids) {
    const channel = channels[id]
    if (!channel) continue
    places[`${id} position`] = channel.position
    places[`${id} parentId`] = channel.parentId
  }
  return places
}

function writePlaces(places: Partial<Places>): void {
  changeGatewayState((change) => {
    for (const [key, value] of Object.entries(places)) {
      const [id, field] = key.split(' ') as [Snowflake, PlaceField]
      const channel = change.state.channels[id]
      if (channel) change.put('channels', id, { ...channel, [field]: value } as Channel)
    }
  })
}

/** Shows a new order of channels at once and saves it. A failure undoes what no newer change has replaced. */
export async function saveChannelOrder(communityId: Snowflake, changes: readonly ChannelPlace[]): Promise<void> {
  const places: Partial<Places> = {}
  for (const { id, position, parentId } of changes) {
    places[`${id} position`] = position
    if (parentId !== undefined) places[`${id} parentId`] = parentId
  }
  const ids = changes.map(({ id }) => id)
  const undo = writeOptimistically(() => readPlaces(ids), writePlaces, places)
  try {
    await api.patch(path`/communities/${communityId}/channels`, changes)
  } catch (error) {
    undo()
    throw error
  }
}
