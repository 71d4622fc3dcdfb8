import { useState } from 'react'
import { apiErrorField, apiErrorText } from '../../../core/server/errorTexts'
import { useSubmission } from '../../../shell/parts/useSubmission'

/** Whether the server says that the current password is wrong. */
export const isPasswordRefused = (failure: unknown): boolean =>
  ['password', 'currentPassword'].includes(apiErrorField(failure) ?? '')

/** Sends a form that includes the current password, and shows which field was wrong. */
export function usePasswordSubmission() {
  const [isPasswordWrong, setIsPasswordWrong] = useState(false)
  const { isSending, error, submit } = useSubmission(apiErrorText)
  return {
    isSending,
    passwordError: isPasswordWrong ? error : null,
    otherError: isPasswordWrong ? null : error,
    submit: (send: () => Promise<unknown>) =>
      submit(async () => {
        try {
          await send()
        } catch (failure) {
          setIsPasswordWrong(isPasswordRefused(failure))
          throw failure
        }
      }),
  }
}
