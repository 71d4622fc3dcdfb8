import type { Channel, DmChannel, Snowflake } from '@kelva/contract/records'
import { api, path } from '../../../core/server/api'

/** Whatever has the identifier; closed conversations are found too. */
export function fetchPlace(id: Snowflake, signal?: AbortSignal): Promise<Channel | DmChannel> {
  return api.get(path`/channels/${id}`, { signal })
}

export function isConversation(place: Channel | DmChannel): place is DmChannel {
  return place.type === 'DM' || place.type === 'GROUP_DM'
}
