import { useToast } from '@kelva/ui'
import { useOneAtATime } from '../../core/hooks/useOneAtATime'
import { salonErrorText } from './salonErrorText'

const TOAST_ID = 'cinema-action'

/** Runs what a button asks of the server, once at a time, and says so when it fails. */
export function useSalonAction(failureText: string) {
  const { toast, dismiss } = useToast()
  const { isBusy, run: runOnce } = useOneAtATime()

  const run = (send: () => Promise<unknown>): Promise<void> =>
    runOnce(async () => {
      // It may lie over what is pressed again.
      dismiss(TOAST_ID)
      try {
        await send()
      } catch (error) {
        toast({ id: TOAST_ID, tone: 'error', title: salonErrorText(error, failureText) })
      }
    })
  return { isBusy, run }
}
