import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef } from 'react'
import { gateway } from '../gateway/gateway'
import { useAfterConnect } from '../gateway/useReady'
import { useGatewayStore } from '../realtime/store'

const MEMBERS_PER_REQUEST = 100

/** Asks, once each, for the member records that the realtime state lacks. A new list of people is a new question. */
export function useMissingMembers(communityId: Snowflake | undefined, userIds: readonly Snowflake[]): void {
  const asked = useRef(new Set<Snowflake>())

  function askForMissing() {
    if (!communityId) return
    const { members, me } = useGatewayStore.getState()
    const missing: Snowflake[] = []
    for (const id of userIds) {
      if (id === me?.id || members[communityId]?.[id] || asked.current.has(id)) continue
      asked.current.add(id)
      missing.push(id)
    }
    for (let start = 0; start < missing.length; start += MEMBERS_PER_REQUEST) {
      const wanted = missing.slice(start, start + MEMBERS_PER_REQUEST)
      gateway.send(GatewayOp.REQUEST_MEMBERS, { communityId, userIds: wanted, limit: MEMBERS_PER_REQUEST })
    }
  }

  useEffect(askForMissing, [communityId, userIds])
  useAfterConnect(() => {
    asked.current.clear()
    askForMissing()
  })
}
