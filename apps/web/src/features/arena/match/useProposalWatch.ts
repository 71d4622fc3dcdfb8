import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import type { MatchProposal } from '../../../core/domain/arena'
import { arenaKeys } from '../api'

/** After the time is up the server tells the outcome at once. When it has not come by then, it is lost. */
const OUTCOME_MS = 3000
const READ_AGAIN_MS = 5000
/** The longest ready check, for devices whose clock is wrong. */
const LONGEST_CHECK_MS = 60_000
/** Reads without an answer after which the user may put the dialog away. */
const READS_BEFORE_CLOSING = 2

/**
 * Sees to it that a ready check whose end was missed does not stand before the application for ever: it asks until the
 * proposal is gone. Gives true when no answer comes, as without a network.
 */
export function useProposalWatch(proposal: MatchProposal | null): boolean {
  const queryClient = useQueryClient()
  const [stuckId, setStuckId] = useState<string | null>(null)
  const id = proposal?.id
  const expiresAt = proposal?.expiresAt ?? ''
  useEffect(() => {
    if (!id) return
    let reads = 0
    const readAgain = () => {
      void queryClient.invalidateQueries({ queryKey: arenaKeys.queue })
      reads++
      if (reads > READS_BEFORE_CLOSING) setStuckId(id)
      timer = setTimeout(readAgain, READ_AGAIN_MS)
    }
    const left = Math.min(Math.max(0, Date.parse(expiresAt) - Date.now()), LONGEST_CHECK_MS)
    let timer = setTimeout(readAgain, left + OUTCOME_MS)
    return () => clearTimeout(timer)
  }, [id, expiresAt, queryClient])
  return id !== undefined && stuckId === id
}
