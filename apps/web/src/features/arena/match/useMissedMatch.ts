import type { ArenaQueueState } from '@kelva/contract/arena'
import { useQueryClient } from '@tanstack/react-query'
import { useAfterReady } from '../../../core/gateway/useReady'
import { arenaKeys, readCatalog } from '../api'
import { useLeadToTeam } from './useLeadToTeam'

/** With a connection, the word is lost that a team is complete. Whoever waited for it is led to the team all the same. */
export function useMissedMatch(): void {
  const queryClient = useQueryClient()
  const leadToTeam = useLeadToTeam()

  async function lookForTeam() {
    const { activeSessionId } = await readCatalog()
    if (activeSessionId) await leadToTeam(activeSessionId)
  }

  useAfterReady(() => {
    const isWaiting = Boolean(queryClient.getQueryData<ArenaQueueState>(arenaKeys.queue)?.proposal)
    // Without an answer, the lobby shows the way.
    if (isWaiting) lookForTeam().catch(() => {})
  })
}
