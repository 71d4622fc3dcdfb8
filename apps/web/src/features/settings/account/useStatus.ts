import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'

/** What the server says when the card opens; `unknown` takes its place when that fails, null until then. */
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
