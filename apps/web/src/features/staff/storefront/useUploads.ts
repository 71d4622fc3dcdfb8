import { useCallback, useState } from 'react'

/** Counts the uploads of an editor's pictures. While one runs, nothing is saved. */
export function useUploads() {
  const [running, setRunning] = useState(0)
  const onBusy = useCallback((isBusy: boolean) => setRunning((count) => count + (isBusy ? 1 : -1)), [])
  return { isUploading: running > 0, onBusy }
}
