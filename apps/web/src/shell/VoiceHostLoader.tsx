import { useState } from 'react'
import { VoiceHost } from '../core/frame/shellModules'
import { type GatewayState, useGatewayStore } from '../core/realtime/store'
import { useHasQueuedVoiceNotices } from '../core/voice/notices'
import { useVoiceSessionStore, type VoiceSession } from '../core/voice/session'

const isInUse = ({ status, prejoin, pendingMove, recordingNotice, watching }: VoiceSession) =>
  status !== 'idle' || Boolean(prejoin || pendingMove || recordingNotice || watching)

const hasCalls = ({ calls }: GatewayState) => Object.keys(calls).length > 0

/** Loads the notices and questions of voice after the first page is shown, or at once when a call needs them. */
export function VoiceHostLoader({ isSettled }: { isSettled: boolean }) {
  const isVoiceInUse = useVoiceSessionStore(isInUse)
  const isCalled = useGatewayStore(hasCalls)
  const hasNotices = useHasQueuedVoiceNotices()
  const isWanted = isSettled || isVoiceInUse || isCalled || hasNotices
  const [isMounted, setIsMounted] = useState(isWanted)
  if (isWanted && !isMounted) setIsMounted(true)
  return isMounted && <VoiceHost />
}
