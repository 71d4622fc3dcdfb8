import { useEffect, useRef } from 'react'
import { gateway } from '../../../core/gateway/gateway'
import { GatewayOp } from '../../../core/gateway/protocol'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import type { MessageRecord, Snowflake } from '../../../core/records'

const MEMBERS_PER_REQUEST = 100

/** Asks, once each, for the member records of authors and mentioned people: names, colours and badges come with them. */
export function useMemberRequests(communityId: Snowflake | undefined, messages: readonly MessageRecord[]): void {
  const asked = useRef(new Set<Snowflake>())

  function askForMissing() {
    if (!communityId) return
    const { members, me } = useGatewayStore.getState()
    const missing: Snowflake[] = []
    for (const { author, webhookId, reference, mentions } of messages) {
      for (const id of [webhookId ? null : author?.id, reference?.author?.id, ...mentions]) {
        if (!id || id === me?.id || members[communityId]?.[id] || asked.current.has(id)) continue
        asked.current.add(id)
        missing.push(id)
      }
    }
    for (let start = 0; start < missing.length; start += MEMBERS_PER_REQUEST) {
      const userIds = missing.slice(start, start + MEMBERS_PER_REQUEST)
      gateway.send(GatewayOp.REQUEST_MEMBERS, { communityId, userIds, limit: MEMBERS_PER_REQUEST })
    }
  }

  useEffect(askForMissing, [communityId, messages])
  useAfterConnect(() => {
    asked.current.clear()
    askForMissing()
  })
}
