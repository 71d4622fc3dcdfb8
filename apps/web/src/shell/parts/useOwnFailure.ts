import { useState } from 'react'

/**
 * The failure that a bar for unsaved changes shows. One from before the bar appeared belongs to earlier changes, which have
 * been undone or stored after all.
 */
export function useOwnFailure(error: string | null | undefined): string | null {
  const [earlier, setEarlier] = useState(error)
  if (earlier && !error) setEarlier(null)
  return error && error !== earlier ? error : null
}
