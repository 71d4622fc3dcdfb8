import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { useArenaErrorToast } from './useArenaErrorToast'

/** Runs what a button asks of the server, once at a time, and says so when it fails. */
export function useArenaAction() {
  const showError = useArenaErrorToast()
  const { isBusy, run: runOnce } = useOneAtATime()

  /** `after` follows in either case, and the button waits for it. */
  const run = (send: () => Promise<unknown>, after?: () => Promise<unknown>): Promise<void> =>
    runOnce(async () => {
      try {
        await send()
      } catch (error) {
        showError(error)
      }
      await after?.()
    })
  return { isBusy, run }
}
