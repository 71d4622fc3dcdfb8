import { useCallback } from 'react'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useStaffErrorText } from './errorText'
import { SudoCancelledError } from './sudo'

/** Sends a form of the console and says why it failed. Of a code that somebody would not give, nothing is said. */
export function useStaffSubmission(conflict?: string) {
  const textOf = useStaffErrorText(conflict)
  const errorText = useCallback(
    (error: unknown) => (error instanceof SudoCancelledError ? null : textOf(error)),
    [textOf],
  )
  return useSubmission(errorText)
}
