import { useCallback, useState } from 'react'

/** Counts the running uploads of an editor. Nothing can be saved meanwhile. */
export function useUploads() {
  const [running, setRunning] = useState(0)
  const onBusy = useCallback((isBusy: boolean) => setRunning((count) => count + (isBusy ? 1 : -1)), [])
  return { isUploading: running > 0, onBusy }
}
