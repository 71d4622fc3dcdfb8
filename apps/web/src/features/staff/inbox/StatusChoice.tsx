import { Segmented, type SegmentedProps, useToast } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { ChangedMeanwhileError, useStaffI18n } from '../kit'

interface StatusChoiceProps<Status extends string> extends Pick<SegmentedProps<Status>, 'label' | 'options'> {
  stored: Status
  /** Stores a status in place of the one that is known here, and shows it; rejecting leaves the old one. */
  onStatus: (status: Status, known: Status) => Promise<unknown>
  onError: (error: unknown) => void
}

/**
 * How far an entry has got, as it is stored. Choices go out one after another, so that the last one holds however quickly
 * somebody changes their mind, and those in between do not go out at all.
 */
export function StatusChoice<Status extends string>({ stored, onStatus, onError, ...look }: StatusChoiceProps<Status>) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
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
    const turn = ++newest.current
    sending.current = sending.current.then(async () => {
      if (turn !== newest.current) return
      try {
        await onStatus(status, known.current)
        known.current = status
      } catch (error) {
        if (turn === newest.current) wanted.current = null
        if (error instanceof ChangedMeanwhileError) toast({ title: t('errors.changedMeanwhile') })
        else onError(error)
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
