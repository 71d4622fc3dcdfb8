/** When a channel closes to the user, and when it opens again. Nobody tells them what was written in between. */

import { hasPermission, permissionMask } from '@kelva/contract/permissions'
import type { Snowflake } from '@kelva/contract/records'
import { needsAge } from '../communities/ageRestriction'
import { selectRealChannelPermissions } from '../communities/rolePreview'
import { type GatewayState, useGatewayStore } from '../realtime/store'

const READING = permissionMask('VIEW_CHANNEL', 'READ_MESSAGE_HISTORY')

/** All that the right depends on. Most events change none of it. */
const GROUNDS = ['channels', 'privateChannels', 'communities', 'roles', 'me', 'settings'] as const

const mayRead = (state: GatewayState, channelId: Snowflake): boolean =>
  channelId in state.privateChannels ||
  (hasPermission(selectRealChannelPermissions(state, channelId), READING) && !needsAge(state, channelId))

/**
 * Calls `listener` with those of the `held` channels that the user may no longer read, or may read again. Whatever brings
 * that about, what the page holds of them has a gap from now on. Returns the function that ends it.
 */
export function onReadingRights(
  held: () => Iterable<Snowflake>,
  listener: (channelIds: readonly Snowflake[]) => void,
): () => void {
  return useGatewayStore.subscribe((state, previous) => {
    if (!state.ready || !previous.ready || GROUNDS.every((part) => state[part] === previous[part])) return
    const ids = [...new Set(held())]
    // One state after the other: the permissions are computed anew each time that the roles are others.
    const before = ids.map((id) => mayRead(previous, id))
    const changed = ids.filter((id, index) => mayRead(state, id) !== before[index])
    if (changed.length > 0) listener(changed)
  })
}
