import type { ArenaSession } from '@kelva/contract/arena'
import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { acceptCall, startCall } from '../../../core/people/calls'
import { useGatewayStore } from '../../../core/realtime/store'
import { hearCallsHere, placeCallsAt } from '../../../core/voice/callTarget'
import { useVoiceSessionStore } from '../../../core/voice/session'
import { useAction } from '../../../shell/parts/useAction'
import { useArenaText } from '../arenaText'
import { type TeamRoomEntry, teamRoomPath } from '../useEnterTeamRoom'
import { isOpen, memberOf } from './members'

export interface TeamVoice {
  isJoining: boolean
  join: () => void
}

/** The way into the team's voice; somebody whom a match has led here goes it by themselves, once. */
export function useTeamVoice(session: ArenaSession): TeamVoice {
  const { id, channelId } = session
  useEffect(() => {
    placeCallsAt(channelId, teamRoomPath(id))
    return hearCallsHere(channelId)
  }, [id, channelId])
  const entry = useLocation().state as TeamRoomEntry | null
  const navigate = useNavigate()
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const member = memberOf(session, meId)
  // One way in at a time: a second join would replace the first.
  const { t } = useArenaText()
  const { isBusy, run } = useAction(t('loadError'))
  const mayJoin = entry?.autoJoin === true && isOpen(session) && member !== undefined && !member.left
  // biome-ignore lint/correctness/useExhaustiveDependencies: `run` is a new function each time
  useEffect(() => {
    if (!mayJoin) return
    // The history keeps what it is told: coming back here, or a reload, would open the microphone to the team again.
    void navigate(teamRoomPath(id), { replace: true })
    const voice = useVoiceSessionStore.getState()
    if (voice.channelId === channelId && voice.status !== 'idle') return
    const isRung = meId !== null && useGatewayStore.getState().calls[channelId]?.ringing.includes(meId)
    void run<unknown>(() => (isRung ? acceptCall(channelId) : startCall(channelId)))
  }, [mayJoin, channelId, meId, id, navigate])
  return { isJoining: isBusy, join: () => void run(() => startCall(channelId)) }
}
