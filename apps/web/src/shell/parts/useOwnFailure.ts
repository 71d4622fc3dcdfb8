import { useState } from 'react'

/**
 * For a bar that comes up with unsaved changes: a failure that was there before it belongs to changes that are gone, taken back
 * or stored after all.
 */
export function useOwnFailure(error: string | null | undefined): string | null {
  const [earlier, setEarlier] = useState(error)
  if (earlier && !error) setEarlier(null)
  return error && error !== earlier ? error : null
}
