import type { PrivateCall, Snowflake } from '@kelva/contract/records'
import { useEffect } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import { useNowWhile } from '../../../core/texts/format'
import { useVoiceSessionStore } from '../../../core/voice/session'

/** A call is shown for this long; after that the user counts as absent. */
const RING_WINDOW_MS = 50_000
const CHECK_MS = 5000

/** When this page first saw each call ring. */
const firstSeen = new Map<Snowflake, number>()

function callsRinging({ calls, me }: GatewayState, connectedTo: Snowflake | null): PrivateCall[] {
  if (!me) return []
  return Object.values(calls).filter(
    ({ channelId, ringing, voiceStates }) =>
      ringing.includes(me.id) && channelId !== connectedTo && !voiceStates.some(({ userId }) => userId === me.id),
  )
}

/** The call that rings for the user now, except the one that they have answered. */
export function useIncomingCall(answeredId: Snowflake | null): PrivateCall | null {
  const connectedTo = useVoiceSessionStore(({ status, channelId }) => (status === 'idle' ? null : channelId))
  const ringing = useGatewayStore(useShallow((state) => callsRinging(state, connectedTo)))
  const now = useNowWhile(ringing.length > 0, CHECK_MS)

  useEffect(() => {
    for (const id of firstSeen.keys()) if (!ringing.some((call) => call.id === id)) firstSeen.delete(id)
    for (const { id } of ringing) if (!firstSeen.has(id)) firstSeen.set(id, Date.now())
  }, [ringing])

  const isOffered = ({ id }: PrivateCall) => id !== answeredId && now - (firstSeen.get(id) ?? now) < RING_WINDOW_MS
  return ringing.find(isOffered) ?? null
}
