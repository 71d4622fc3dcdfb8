/** The people in a community's voice rooms, of whom the realtime state may not know more than that they are there. */

import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect } from 'react'
import { gateway, onEvents } from '../gateway/gateway'
import { useAfterConnect } from '../gateway/useReady'
import { type GatewayState, useGatewayStore } from '../realtime/store'

const MEMBERS_A_REQUEST = 100

function unknownParticipants(state: GatewayState, communityId: Snowflake): Snowflake[] {
  const members = state.members[communityId]
  const ownId = state.me?.id
  const unknown: Snowflake[] = []
  for (const channelId in state.voice) {
    if (state.channels[channelId]?.communityId !== communityId) continue
    for (const userId in state.voice[channelId]) if (userId !== ownId && !members?.[userId]) unknown.push(userId)
  }
  return unknown
}

/** The people requested since the connection was made, by any screen. */
const requested = new Set<string>()

// Requests are lost with the connection. This listener runs before those of the screens, which then ask again.
onEvents({ READY: () => requested.clear(), RESUMED: () => requested.clear() })

function requestMembers(state: GatewayState, communityId: Snowflake): void {
  const missing = unknownParticipants(state, communityId).filter((id) => !requested.has(`${communityId}:${id}`))
  for (const id of missing) requested.add(`${communityId}:${id}`)
  for (let start = 0; start < missing.length; start += MEMBERS_A_REQUEST) {
    const userIds = missing.slice(start, start + MEMBERS_A_REQUEST)
    gateway.send(GatewayOp.REQUEST_MEMBERS, { communityId, userIds, limit: MEMBERS_A_REQUEST })
  }
}

/** Asks for the member records of people in voice, whose nicknames the lists need. Each is asked for once a connection. */
export function useVoiceMemberRequests(communityId: Snowflake): void {
  useAfterConnect(() => requestMembers(useGatewayStore.getState(), communityId))
  useEffect(() => {
    requestMembers(useGatewayStore.getState(), communityId)
    return useGatewayStore.subscribe((state, previous) => {
      if (state.voice !== previous.voice || state.communities[communityId] !== previous.communities[communityId]) {
        requestMembers(state, communityId)
      }
    })
  }, [communityId])
}
