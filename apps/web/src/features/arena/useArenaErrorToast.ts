import { useToast } from '@kelva/ui'
import { useCallback } from 'react'
import { ApiError } from '../../core/server/api'
import { useArenaText } from './arenaText'

/** Says in the server's own words why something did not work. */
export function useArenaErrorToast(): (error: unknown) => void {
  const { t } = useArenaText()
  const { toast } = useToast()
  return useCallback(
    (error: unknown) => {
      // Somebody else is signed in by now.
      if ((error as Error | null)?.name === 'AbortError') return
      toast({ tone: 'error', title: (error instanceof ApiError && error.message) || t('loadError') })
    },
    [t, toast],
  )
}
