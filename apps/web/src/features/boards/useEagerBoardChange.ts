import { useToast } from '@kelva/ui'
import { type QueryClient, useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import type { BoardDetail } from '../../core/domain/boards'
import type { Snowflake } from '../../core/records'
import { ApiError } from '../../core/server/api'
import { updateCachedData } from '../../core/server/cachedData'
import { useApiErrorText } from '../../core/server/errorTexts'
import { useI18nNamespace } from '../../core/texts/i18n'
import { boardKeys } from './api'

/**
 * Changes a board on the screen at once and asks the server for the same. What it refuses is taken back; so is whatever
 * else was changed in between, until the board has been read again.
 */
export function useEagerBoardChange(boardId: Snowflake, failureText: 'moveFailed' | 'calendar.moveFailed') {
  const { t } = useI18nNamespace('boards')
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const errorText = useApiErrorText()
  return useCallback(
    async (change: (detail: BoardDetail) => BoardDetail, request: (queryClient: QueryClient) => Promise<unknown>) => {
      const queryKey = boardKeys.board(boardId)
      const snapshot = queryClient.getQueryData<BoardDetail>(queryKey)
      updateCachedData(queryClient, { queryKey }, change)
      try {
        await request(queryClient)
      } catch (error) {
        if (snapshot) queryClient.setQueryData(queryKey, snapshot)
        void queryClient.invalidateQueries({ queryKey })
        const sub = error instanceof ApiError ? errorText(error) : undefined
        toast({ tone: 'error', title: t(failureText), sub })
      }
    },
    [boardId, queryClient, t, toast, errorText, failureText],
  )
}
