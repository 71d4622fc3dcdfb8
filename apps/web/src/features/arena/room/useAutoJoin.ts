import { useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import type { ArenaSession } from '../../../core/domain/arena'
import { acceptCall, startCall } from '../../../core/people/calls'
import { useGatewayStore } from '../../../core/realtime/store'
import { useVoiceSessionStore } from '../../../core/voice/session'
import type { TeamRoomEntry } from '../useEnterTeamRoom'
import { isOpen, memberOf } from './members'

/** Joins the team's voice once, for somebody whom a match has led here. */
export function useAutoJoin(session: ArenaSession): void {
  const { channelId } = session
  const entry = useLocation().state as TeamRoomEntry | null
  const meId = useGatewayStore((state) => state.me?.id ?? null)
  const member = memberOf(session, meId)
  const mayJoin = entry?.autoJoin === true && isOpen(session) && member !== undefined && !member.left
  const isDone = useRef(false)
  useEffect(() => {
    if (!mayJoin || isDone.current) return
    // Also for somebody who is in already: hanging up must not bring them back.
    isDone.current = true
    const voice = useVoiceSessionStore.getState()
    if (voice.channelId === channelId && voice.status !== 'idle') return
    const isRung = meId !== null && useGatewayStore.getState().calls[channelId]?.ringing.includes(meId)
    const joining: Promise<unknown> = isRung ? acceptCall(channelId) : startCall(channelId)
    // Voice tells of its own failures; when its code cannot be fetched, the button of the room is left.
    joining.catch(() => {})
  }, [mayJoin, channelId, meId])
}
