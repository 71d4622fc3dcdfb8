import type { MaybeHeld } from '@kelva/contract/staff/governance'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import { ApiError } from '../../../core/server/api'
import { invalidateStaffQueries } from './queries'
import { useSudo } from './sudo'
import { useStaffI18n } from './texts'

/** Whether the change waits for a second person and has not been made yet. */
export const isHeld = (answer: unknown): answer is Required<MaybeHeld> =>
  typeof answer === 'object' && answer !== null && 'approval' in answer && Boolean(answer.approval)

/** The change may have been made, and only its answer got lost. */
const isLost = ({ status }: ApiError) => status === 0 || status >= 500
/** A colleague was faster: the page shows what is no longer so. Any other refusal says nothing new. */
const isOutdated = ({ status }: ApiError) => status === 404 || status === 409

export interface AfterWrite<Answer> {
  /** What a toast says once the change is made, by default that it is saved; null says nothing. */
  done?: string | null | ((answer: Answer) => string | null)
  /** Of what the change has touched, beside what every change touches. */
  refresh?: readonly (readonly unknown[])[]
  /** Reading it again is a line of the audit log, for which no refusal is reason enough. */
  isAudited?: boolean
}

/**
 * Makes a change that may need a fresh code or a second person, says which of them happened to it, and reads again what it
 * has touched. A failure is the caller's, as in a `ReasonConfirmDialog`; buttons without a dialog have `useStaffAction`.
 */
export function useStaffWrite() {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  const { run } = useSudo()
  const queryClient = useQueryClient()

  return useCallback(
    async <Answer>(write: () => Promise<Answer>, after: AfterWrite<Answer> = {}) => {
      const { done = t('actions.saved'), refresh = [], isAudited = false } = after
      const answer = await run(write).catch((error) => {
        if (error instanceof ApiError && (isLost(error) || (isOutdated(error) && !isAudited))) {
          invalidateStaffQueries(queryClient, ...refresh)
        }
        throw error
      })
      const doneText = typeof done === 'function' ? done(answer) : done
      const title = isHeld(answer) ? t('approvals.requestedToast') : doneText
      // Whoever saves twice reads it once.
      if (title) toast({ id: `staff ${title}`, tone: 'success', title })
      invalidateStaffQueries(queryClient, ...refresh)
      return answer
    },
    [t, toast, run, queryClient],
  )
}
