import { useAction } from '../../../shell/parts/useAction'
import { useFailureText } from './useStaffSubmission'
import { type AfterWrite, useStaffWrite } from './useStaffWrite'

/**
 * For a button that makes a change of `useStaffWrite` without a dialog: one at a time, and a toast about why it failed. A note
 * that was written waits on other pages, too.
 */
export function useStaffAction() {
  const write = useStaffWrite()
  const { isBusy, run } = useAction(useFailureText(), true)
  return {
    isBusy,
    run: <Answer>(request: () => Promise<Answer>, after?: AfterWrite<Answer>) => run(() => write(request, after)),
  }
}
