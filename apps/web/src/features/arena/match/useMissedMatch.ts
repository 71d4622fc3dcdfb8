import type { ArenaQueueState } from '@kelva/contract/arena'
import { useQueryClient } from '@tanstack/react-query'
import { useAfterReady } from '../../../core/gateway/useReady'
import { arenaKeys, readCatalog } from '../api'
import { useLeadToTeam } from './useLeadToTeam'

/** The event of a complete team may be lost with the connection. People who waited for it are still led to the team. */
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
