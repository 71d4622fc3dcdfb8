import { useAction } from '../../../shell/parts/useAction'
import { useFailureText } from './useStaffSubmission'
import { type AfterWrite, useStaffWrite } from './useStaffWrite'

/**
 * For a button that starts a change of `useStaffWrite` without a dialog: runs one at a time, and shows a failure as a
 * toast. The toast stays when the page changes.
 */
export function useStaffAction() {
  const write = useStaffWrite()
  const { isBusy, run } = useAction(useFailureText(), true)
  return {
    isBusy,
    run: <Answer>(request: () => Promise<Answer>, after?: AfterWrite<Answer>) => run(() => write(request, after)),
  }
}
