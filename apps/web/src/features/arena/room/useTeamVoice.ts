import type { ArenaSession } from '@kelva/contract/arena'
import { useEffect } from 'react'
import { acceptCall, startCall } from '../../../core/people/calls'
import { useGatewayStore } from '../../../core/realtime/store'
import { hearCallsHere, placeCallsAt } from '../../../core/voice/callTarget'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { useAction } from '../../../shell/parts/useAction'
import { teamRoomPath } from '../useEnterTeamRoom'
import { isOpen, memberOf } from './members'
import type { Arrival } from './useArrival'

export interface TeamVoice {
  isJoining: boolean
  join: () => void
}

/** Joining the team's voice. A player whom a match has led here joins automatically, once. */
export function useTeamVoice(session: ArenaSession, arrival: Arrival): TeamVoice {
  const { id, channelId } = session
  useEffect(() => {
    placeCallsAt(channelId, teamRoomPath(id))
    return hearCallsHere(channelId)
  }, [id, channelId])
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const member = memberOf(session, meId)
  // One join at a time: a second one would replace the first.
  const { isBusy, run } = useAction()
  const mayJoin = arrival.isLed && isOpen(session) && member !== undefined && !member.left
  // biome-ignore lint/correctness/useExhaustiveDependencies: the functions are new ones each time
  useEffect(() => {
    if (!mayJoin) return
    // Also for people who are in already: otherwise they would join again after hanging up.
    arrival.end()
    const voice = useVoiceSessionStore.getState()
    if (voice.channelId === channelId && voice.status !== 'idle') return
    const { calls, voice: rooms } = useGatewayStore.getState()
    // On another device, which joining here would cut off.
    if (meId !== null && rooms[channelId]?.[meId]) return
    const isRung = meId !== null && calls[channelId]?.ringing.includes(meId)
    void run<unknown>(() => (isRung ? acceptCall(channelId) : startCall(channelId)))
  }, [mayJoin, channelId, meId])
  return { isJoining: isBusy, join: () => void run(() => startCall(channelId)) }
}
