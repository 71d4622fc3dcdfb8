import { Segmented, type SegmentedProps, useToast } from '@kelva/ui'
import { useEffect, useId, useRef } from 'react'
import { ChangedMeanwhileError, useFailureText } from '../kit'

interface StatusChoiceProps<Status extends string> extends Pick<SegmentedProps<Status>, 'label' | 'options'> {
  stored: Status
  /** Stores a status in place of the one that is known here, and shows it; rejecting leaves the old one. */
  onStatus: (status: Status, known: Status) => Promise<unknown>
  /** Of whatever fails, where the console's own words are not the screen's. */
  errorText?: string
}

/**
 * How far an entry has got, as it is stored. Choices go out one after another, so that the last one holds however quickly
 * somebody changes their mind, and those in between do not go out at all.
 */
export function StatusChoice<Status extends string>({
  stored,
  onStatus,
  errorText,
  ...look
}: StatusChoiceProps<Status>) {
  const { toast, dismiss } = useToast()
  const toastId = useId()
  const failureText = useFailureText()
  /** The stored status, or what was sent from here until that has followed. */
  const known = useRef(stored)
  /** Null once the stored status has followed. */
  const wanted = useRef<Status | null>(null)
  const newest = useRef(0)
  const sending = useRef(Promise.resolve())
  useEffect(() => {
    known.current = stored
    // Whatever it has become, the choice has been heard.
    wanted.current = null
  }, [stored])

  function choose(status: Status) {
    if (status === (wanted.current ?? stored)) return
    wanted.current = status
    dismiss(toastId)
    const turn = ++newest.current
    sending.current = sending.current.then(async () => {
      if (turn !== newest.current) return
      try {
        await onStatus(status, known.current)
        known.current = status
      } catch (error) {
        if (turn === newest.current) wanted.current = null
        const isNews = error instanceof ChangedMeanwhileError
        const title = (!isNews && errorText) || failureText(error)
        if (title) toast({ id: toastId, tone: isNews ? 'neutral' : 'error', title })
      }
    })
  }
  return (
    // An entry may go with its choice. The second click of a double click would choose for the one that takes its place.
    <div onClickCapture={(event) => event.detail > 1 && event.stopPropagation()}>
      {/* By keyboard, the way to "done" leads past the others. */}
      <Segmented {...look} value={stored} onValueChange={choose} arrowsOnlyMove />
    </div>
  )
}
