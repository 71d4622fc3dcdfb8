import { Segmented, type SegmentedProps, useToast } from '@kelva/ui'
import { useEffect, useId, useRef } from 'react'
import { ChangedMeanwhileError, useFailureText } from '../kit'

interface StatusChoiceProps<Status extends string> extends Pick<SegmentedProps<Status>, 'label' | 'options'> {
  stored: Status
  /** Replaces the status `known` by the new one on the server, and shows it; a rejection keeps the old one. */
  onStatus: (status: Status, known: Status) => Promise<unknown>
  /** The text for any failure where the console's general one does not fit. */
  errorText?: string
}

/**
 * The state of an entry. Choices are sent one after another, so the last one counts however quickly it follows, and
 * those in between are not sent at all.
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
  /** The stored status, or the last sent one until the stored one has changed. */
  const known = useRef(stored)
  /** Null once the stored status has changed. */
  const wanted = useRef<Status | null>(null)
  const newest = useRef(0)
  const sending = useRef(Promise.resolve())
  useEffect(() => {
    known.current = stored
    // Any change of the stored status ends the wait for the choice.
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
    // An entry may disappear after a choice. The second click of a double click would then change the next entry.
    <div onClickCapture={(event) => event.detail > 1 && event.stopPropagation()}>
      {/* With the arrow keys, people pass other options on the way to "done". */}
      <Segmented {...look} value={stored} onValueChange={choose} arrowsOnlyMove />
    </div>
  )
}
