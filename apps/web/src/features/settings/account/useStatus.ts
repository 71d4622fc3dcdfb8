import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'

/** The server's status, read when the card opens: null until then, and `unknown` after a failure. */
export function useStatus<Status>(
  read: (signal: AbortSignal) => Promise<Status>,
  unknown: Status,
): [Status | null, Dispatch<SetStateAction<Status | null>>] {
  const [status, setStatus] = useState<Status | null>(null)
  useEffect(() => {
    const closed = new AbortController()
    read(closed.signal)
      .catch(() => unknown)
      .then((answer) => !closed.signal.aborted && setStatus(answer))
    return () => closed.abort()
  }, [read, unknown])
  return [status, setStatus]
}
