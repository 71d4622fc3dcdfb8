import type { MaybeHeld } from '@kelva/contract/staff/governance'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useCallback } from 'react'
import { ApiError } from '../../../core/server/api'
import { invalidateStaffQueries } from './queries'
import { useSudo } from './sudo'
import { useStaffI18n } from './texts'

/** Whether the change waits for a second person and has no effect yet. */
export const isHeld = (answer: unknown): answer is Required<MaybeHeld> =>
  typeof answer === 'object' && answer !== null && 'approval' in answer && Boolean(answer.approval)

/** The change may have succeeded, and only its answer was lost. */
const isLost = ({ status }: ApiError) => status === 0 || status >= 500
/** A colleague was faster, so the page shows old data. After any other refusal it is still current. */
const isOutdated = ({ status }: ApiError) => status === 404 || status === 409

export interface AfterWrite<Answer> {
  /** The toast after a success; by default it says that the change was saved. Null shows none. */
  done?: string | null | ((answer: Answer) => string | null)
  /** The keys that the change affects, besides those that every change affects. */
  refresh?: readonly (readonly unknown[])[]
  /** Reading this data adds an entry to the audit log, so it is not repeated after a mere refusal. */
  isAudited?: boolean
}

/**
 * Sends a change that may need a fresh code or a second person, shows the result, and reads the affected data again.
 * Failures are left to the caller, such as a `ReasonConfirmDialog`; without a dialog, use `useStaffAction`.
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
      // With this id, two saves show only one notice.
      if (title) toast({ id: `staff ${title}`, tone: 'success', title })
      invalidateStaffQueries(queryClient, ...refresh)
      return answer
    },
    [t, toast, run, queryClient],
  )
}
