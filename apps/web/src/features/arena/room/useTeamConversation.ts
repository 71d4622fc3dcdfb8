import type { DmChannel, Snowflake } from '@kelva/contract/records'
import { useEffect, useState } from 'react'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { useGatewayStore } from '../../../core/realtime/store'
import { findConversation } from '../../../shell/unknownConversations'

const PATIENCE_MS = 10_000

interface TeamConversation {
  conversation: DmChannel | undefined
  /** Whether the user has a part in it by now. */
  isKnown: boolean
  /** It should have come by now. */
  isLate: boolean
  retry: () => void
}

/** The team's conversation, which the realtime state may not know yet. Once found it is kept while the room is open. */
export function useTeamConversation(channelId: Snowflake): TeamConversation {
  const stored = useGatewayStore((state) => state.privateChannels[channelId])
  const [conversation, setConversation] = useState(stored)
  if (stored && stored !== conversation) setConversation(stored)
  const [isLate, setIsLate] = useState(false)
  const [attempt, setAttempt] = useState(0)
  const retry = () => {
    setIsLate(false)
    setAttempt((count) => count + 1)
  }
  useAfterConnect(retry)

  const isMissing = !stored
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks once
  useEffect(() => {
    if (!isMissing) return
    void findConversation(channelId)
    const patience = setTimeout(() => setIsLate(true), PATIENCE_MS)
    return () => clearTimeout(patience)
  }, [channelId, isMissing, attempt])
  return { conversation, isKnown: !isMissing, isLate, retry }
}
