import { useQueryClient } from '@tanstack/react-query'
import type { ArenaQueueState } from '../../../core/domain/arena'
import { useAfterReady } from '../../../core/gateway/useReady'
import { arenaKeys, readCatalog } from '../api'
import { isLeadingTab } from '../leadingTab'
import { useEnterTeamRoom } from '../useEnterTeamRoom'

/** With a connection, the word is lost that a team is complete. Whoever waited for it is led to the team all the same. */
export function useMissedMatch(): void {
  const queryClient = useQueryClient()
  const enterRoom = useEnterTeamRoom()

  async function lookForTeam() {
    const { activeSessionId } = await readCatalog()
    if (activeSessionId && (await isLeadingTab(activeSessionId))) enterRoom(activeSessionId)
  }

  useAfterReady(() => {
    const isWaiting = Boolean(queryClient.getQueryData<ArenaQueueState>(arenaKeys.queue)?.proposal)
    // Without an answer, the lobby shows the way.
    if (isWaiting) lookForTeam().catch(() => {})
  })
}
