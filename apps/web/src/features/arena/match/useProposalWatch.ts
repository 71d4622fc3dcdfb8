import type { MatchProposal } from '@kelva/contract/arena'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { arenaKeys } from '../api'

/** Once the time is up the server tells the outcome at once. When it has not come by then, it is lost. */
const OUTCOME_MS = 3000
const READ_AGAIN_MS = 5000
/** No ready check is longer, whatever a device's clock makes of its end. */
const LONGEST_CHECK_MS = 60_000

/**
 * Prevents a ready check whose end was missed from covering the application for ever: it asks until the proposal is
 * gone. Returns true if that does not help, as without a network.
 */
export function useProposalWatch(proposal: MatchProposal | null): boolean {
  const queryClient = useQueryClient()
  const [stuckId, setStuckId] = useState<string | null>(null)
  const id = proposal?.id
  const expiresAt = proposal?.expiresAt ?? ''
  useEffect(() => {
    if (!id) return
    const latestEnd = Date.now() + LONGEST_CHECK_MS
    const left = Math.min(Math.max(0, Date.parse(expiresAt) - Date.now()), LONGEST_CHECK_MS)
    let askedAt = 0
    const readAgain = () => {
      const answeredAt = queryClient.getQueryState(arenaKeys.queue)?.dataUpdatedAt ?? 0
      if (answeredAt < askedAt || Date.now() > latestEnd + OUTCOME_MS) setStuckId(id)
      askedAt = Date.now()
      void queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
      timer = setTimeout(readAgain, READ_AGAIN_MS)
    }
    let timer = setTimeout(readAgain, left + OUTCOME_MS)
    return () => clearTimeout(timer)
  }, [id, expiresAt, queryClient])
  return id !== undefined && stuckId === id
}
