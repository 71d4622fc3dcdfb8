import type { BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback, useMemo, useState } from 'react'
import { updateCachedData } from '../../core/server/cachedData'
import { boardKeys } from './api'
import { type FailureText, useTellFailure } from './card/useCardWrite'

type BoardChange = (detail: BoardDetail) => BoardDetail

/** Changes the board on the screen at once, sends the same to the server and returns its answer; reports a failure. */
export type ChangeEagerly = <Answer>(
  change: BoardChange,
  request: () => Promise<Answer>,
  failureText: FailureText,
) => Promise<Answer | undefined>

/**
 * A board with the user's changes that the server has not answered yet. They are applied to whatever is read meanwhile,
 * so that nothing jumps back for a moment, and a refused change undoes no other.
 */
export function useEagerBoard(boardId: Snowflake, read: BoardDetail | undefined) {
  const queryClient = useQueryClient()
  const tellFailure = useTellFailure()
  const [pending, setPending] = useState<readonly BoardChange[]>([])
  const detail = useMemo(() => read && pending.reduce((board, change) => change(board), read), [read, pending])

  const changeEagerly = useCallback<ChangeEagerly>(
    async (change, request, failureText) => {
      const queryKey = boardKeys.board(boardId)
      const countWrites = () => queryClient.getQueryState(queryKey)?.dataUpdateCount
      const writes = countWrites()
      setPending((changes) => [...changes, change])
      try {
        const answer = await request()
        const isOvertaken = countWrites() !== writes
        updateCachedData(queryClient, { queryKey }, change)
        // The data read in the meantime may contain this change already, and later ones that it must not undo.
        if (isOvertaken) void queryClient.invalidateQueries({ queryKey })
        return answer
      } catch (error) {
        tellFailure(error, failureText)
        // It may have been refused because the board is no longer as it was shown.
        void queryClient.invalidateQueries({ queryKey })
      } finally {
        setPending((changes) => changes.filter((one) => one !== change))
      }
    },
    [boardId, queryClient, tellFailure],
  )
  return { detail, changeEagerly }
}
