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

/**
 * Whether the page may show what is no longer so: a colleague was faster, or the change was made and its answer got lost. Any
 * other refusal has changed nothing, and what the console reads again may be a line of the audit log.
 */
const mayHaveChanged = (error: unknown) =>
  error instanceof ApiError && (error.status === 0 || error.status >= 500 || [404, 409, 410].includes(error.status))

export interface AfterWrite<Answer> {
  /** What a toast says once the change is made, by default that it is saved; null says nothing. */
  done?: string | null | ((answer: Answer) => string | null)
  /** Of what the change has touched, beside what every change touches. */
  refresh?: readonly (readonly unknown[])[]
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
      const { done = t('actions.saved'), refresh = [] } = after
      const answer = await run(write).catch((error) => {
        if (mayHaveChanged(error)) invalidateStaffQueries(queryClient, ...refresh)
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
