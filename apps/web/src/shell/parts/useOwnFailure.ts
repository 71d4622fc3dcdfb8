import { useState } from 'react'

/**
 * The failure for a bar with unsaved changes. A failure from before the bar appeared belongs to earlier changes, which
 * have been undone or stored after all.
 */
export function useOwnFailure(error: string | null | undefined): string | null {
  const [earlier, setEarlier] = useState(error)
  if (earlier && !error) setEarlier(null)
  return error && error !== earlier ? error : null
}
