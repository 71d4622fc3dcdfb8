/** Why the arena says no. */

import { useCallback } from 'react'
import { ApiError } from '../../core/server/api'
import { useApiErrorText } from '../../core/server/errorTexts'
import { useAction } from '../../shell/parts/useAction'
import { useArenaText } from './arenaText'

/** Returns the function that turns a caught value into a sentence. */
export function useRefusalText(): (error: unknown) => string {
  const { t } = useArenaText()
  const usualText = useApiErrorText()
  return useCallback(
    (error: unknown) => {
      const usual = usualText(error)
      const saysNothing = usual === usualText(null)
      if (!saysNothing || !(error instanceof ApiError)) return usual
      const reason = error.details?.reason
      const words = t([`listings.refusal.${reason}`, `blocked.${reason}`, `party.refusal.${reason}`], {
        defaultValue: '',
      })
      // The platform writes Turkish, which is better than no reason at all.
      return words || error.message || usual
    },
    [t, usualText],
  )
}

export const useArenaAction = () => useAction(useRefusalText())
