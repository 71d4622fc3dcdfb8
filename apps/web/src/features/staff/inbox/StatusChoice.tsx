import { Segmented, type SegmentedProps } from '@kelva/ui'
import { useEffect, useRef } from 'react'

interface StatusChoiceProps<Status extends string> extends Pick<SegmentedProps<Status>, 'label' | 'options'> {
  stored: Status
  /** Stores a status and shows it; rejecting leaves the old one. */
  onStatus: (status: Status) => Promise<unknown>
  onError: (error: unknown) => void
}

/**
 * How far an entry has got, as it is stored. Choices go out one after another, so that the last one holds however quickly
 * somebody changes their mind, and those in between do not go out at all.
 */
export function StatusChoice<Status extends string>({ stored, onStatus, onError, ...look }: StatusChoiceProps<Status>) {
  /** Null once the stored status has followed. */
  const wanted = useRef<Status | null>(null)
  const newest = useRef(0)
  const sending = useRef(Promise.resolve())
  // biome-ignore lint/correctness/useExhaustiveDependencies: whatever it has become, the choice has been heard.
  useEffect(() => {
    wanted.current = null
  }, [stored])

  function choose(status: Status) {
    if (status === (wanted.current ?? stored)) return
    wanted.current = status
    const turn = ++newest.current
    sending.current = sending.current.then(async () => {
      if (turn !== newest.current) return
      try {
        await onStatus(status)
      } catch (error) {
        if (turn === newest.current) wanted.current = null
        onError(error)
      }
    })
  }
  // By keyboard, the way to "done" leads past the others.
  return <Segmented {...look} value={stored} onValueChange={choose} arrowsOnlyMove />
}
