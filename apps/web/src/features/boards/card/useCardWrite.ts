import type { CardDetail } from '@kelva/contract/boards'
import { useToast } from '@kelva/ui'
import { notifyManager, useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { writeCard } from '../cachedCards'

/** Runs a change of a card and takes in its answer; returns whether it was saved. A failure is reported, not thrown. */
export type WriteCard = (request: () => Promise<CardDetail>) => Promise<boolean>

export function useCardWrite(): WriteCard {
  const queryClient = useQueryClient()
  const { dismiss } = useToast()
  const tellFailure = useTellFailure()
  return useCallback(
    async (request) => {
      dismiss('board-saveFailed')
      try {
        await writeCard(queryClient, await request())
        // Callers then remove their own copy, and by that time the screen has to show the new card.
        await new Promise<void>((done) => notifyManager.schedule(done))
        return true
      } catch (error) {
        tellFailure(error)
        return false
      }
    },
    [queryClient, dismiss, tellFailure],
  )
}

export type FailureText =
  'saveFailed' | 'moveFailed' | 'calendar.moveFailed' | 'createCardFailed' | 'createListFailed' | 'listSaveFailed'

/** Returns the text for something that was not done, with the server's reason if there is one. */
export function useFailureText() {
  const { t } = useI18nNamespace('boards')
  const errorText = useApiErrorText()
  return useCallback(
    (title: FailureText) => (error: unknown) => ({
      title: t(title),
      sub: error instanceof ApiError ? errorText(error) : undefined,
    }),
    [t, errorText],
  )
}

/** For actions without a button of their own. The same failure again replaces the first notice. */
export function useTellFailure(): (error: unknown, title?: FailureText) => void {
  const { toast } = useToast()
  const textOf = useFailureText()
  return useCallback(
    (error, title = 'saveFailed') => {
      // Somebody else has signed in meanwhile, whom it does not concern.
      if ((error as Error | null)?.name === 'AbortError') return
      toast({ id: `board-${title}`, tone: 'error', ...textOf(title)(error) })
    },
    [toast, textOf],
  )
}
