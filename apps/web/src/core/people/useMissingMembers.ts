import { GatewayOp } from '@kelva/contract/protocol'
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useMemo, useRef } from 'react'
import { gateway } from '../gateway/gateway'
import { useAfterConnect } from '../gateway/useReady'
import { useGatewayStore } from '../realtime/store'

const MEMBERS_PER_REQUEST = 100

/** Asks, once each, for the member records that the realtime state lacks. A new list of people is a new question. */
export function useMissingMembers(communityId: Snowflake | undefined, userIds: readonly Snowflake[]): void {
  const asked = useRef(new Set<Snowflake>())

  function askForMissing() {
    const { communities, members, me } = useGatewayStore.getState()
    // The members of other communities are nobody's business.
    if (!communityId || !communities[communityId]) return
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

/** The same for the people whom a text mentions. */
export function useMentionedMembers(communityId: Snowflake | null, text: string): void {
  const mentioned = useMemo(() => [...text.matchAll(/<@!?(\d{1,20})>/g)].map(([, id]) => id!), [text])
  useMissingMembers(communityId ?? undefined, mentioned)
}
