/** Boards tell that they have changed, not how: whatever shows them reads them again once a burst of changes is over. */

import type { GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Snowflake } from '@kelva/contract/records'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { onEvents } from '../../core/gateway/gateway'
import { useAfterReady } from '../../core/gateway/useReady'
import { boardKeys } from './api'

const BOARD_QUIET_MS = 250
const TASKS_QUIET_MS = 500
/** People who work without a pause must not keep the others from seeing it. */
const LONGEST_WAIT_MS = 3000

const MY_TASKS = { queryKey: boardKeys.mineAll }

/** Keeps the boards of a community fresh while a screen shows them; an empty identifier does nothing. */
export function useBoardLiveUpdates(communityId: Snowflake): void {
  const queryClient = useQueryClient()
  useEffect(() => {
    if (!communityId) return
    const bursts = gatherBursts<GatewayEvents['BOARD_UPDATE']>(BOARD_QUIET_MS, ({ boardId, cardId }) => {
      void queryClient.invalidateQueries({ queryKey: boardKeys.list(communityId) })
      void queryClient.invalidateQueries({ queryKey: boardKeys.board(boardId) })
      void queryClient.invalidateQueries({ queryKey: boardKeys.archive(boardId) })
      if (cardId) void queryClient.invalidateQueries({ queryKey: boardKeys.card(cardId) })
    })
    const stopListening = onEvents({
      BOARD_UPDATE(update) {
        if (update.communityId === communityId) bursts.add(update.boardId, update)
      },
    })
    return () => {
      stopListening()
      bursts.stop()
      markOld(queryClient, boardKeys.list(communityId), ...boardKeys.contents)
    }
  }, [communityId, queryClient])

  useAfterReady(() => {
    if (!communityId) return
    for (const queryKey of [boardKeys.list(communityId), ...boardKeys.contents]) {
      void queryClient.invalidateQueries({ queryKey })
    }
  })
}

/** Keeps the signed-in user's own cards fresh, wherever they are. */
export function useMyTasksLiveUpdates(): void {
  const queryClient = useQueryClient()
  useEffect(() => {
    const bursts = gatherBursts(TASKS_QUIET_MS, () => void queryClient.invalidateQueries(MY_TASKS))
    const readSoon = () => bursts.add('', undefined)
    const stopListening = onEvents({
      BOARD_UPDATE: readSoon,
      // Cards come and go with their communities, and carry the names of these.
      COMMUNITY_CREATE: readSoon,
      COMMUNITY_UPDATE: ({ name }) => void (name && readSoon()),
      COMMUNITY_DELETE: readSoon,
    })
    return () => {
      stopListening()
      bursts.stop()
      markOld(queryClient, boardKeys.mineAll)
    }
  }, [queryClient])

  useAfterReady(() => void queryClient.invalidateQueries(MY_TASKS))
}

/** From now on events are not followed, so the next screen reads again, however fresh the data looks. */
function markOld(queryClient: QueryClient, ...queryKeys: (readonly unknown[])[]): void {
  for (const queryKey of queryKeys) void queryClient.invalidateQueries({ queryKey, refetchType: 'none' })
}

/** Combines quick changes of each kind, and passes on the last one when they pause or have continued for long. */
function gatherBursts<Change>(quietMs: number, settle: (last: Change) => void) {
  const bursts = new Map<string, { timer: ReturnType<typeof setTimeout>; until: number }>()
  return {
    add(kind: string, change: Change) {
      const burst = bursts.get(kind)
      clearTimeout(burst?.timer)
      const until = burst?.until ?? Date.now() + LONGEST_WAIT_MS
      const timer = setTimeout(
        () => {
          bursts.delete(kind)
          settle(change)
        },
        Math.min(quietMs, Math.max(0, until - Date.now())),
      )
      bursts.set(kind, { timer, until })
    },
    stop() {
      for (const { timer } of bursts.values()) clearTimeout(timer)
      bursts.clear()
    },
  }
}
