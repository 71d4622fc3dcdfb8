/** The last place and width of each floating preview on this device. */
import { PIP_CORNERS, type PipCorner } from '@kelva/ui'
import { useRef, useState } from 'react'
import { readStoredJson, writeStoredJson } from '../../../core/host/storage'

/** Resizing changes a preview with every movement, so it is stored after a pause. */
const WRITE_DELAY_MS = 300

interface FloatingPreviewPrefs {
  corner: PipCorner
  width: number
}

function readFloatingPreviewPrefs(key: string, defaultWidth: number): FloatingPreviewPrefs {
  const { corner, width } = readStoredJson<Partial<Record<keyof FloatingPreviewPrefs, unknown>>>(key, {})
  return {
    corner: PIP_CORNERS.find((known) => known === corner) ?? 'bottom-right',
    width: typeof width === 'number' ? width : defaultWidth,
  }
}

/** The stored place in the form of a floating `MiniStream`'s props. */
export function useFloatingPreviewPrefs(key: string, defaultWidth: number) {
  const [prefs, setPrefs] = useState(() => readFloatingPreviewPrefs(key, defaultWidth))
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  function change(patch: Partial<FloatingPreviewPrefs>) {
    const next = { ...prefs, ...patch }
    setPrefs(next)
    clearTimeout(timer.current)
    timer.current = setTimeout(writeStoredJson, WRITE_DELAY_MS, key, next)
  }
  return {
    position: prefs.corner,
    onPositionChange: (corner: PipCorner) => change({ corner }),
    width: prefs.width,
    onWidthChange: (width: number) => change({ width }),
  }
}
