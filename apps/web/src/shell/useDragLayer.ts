import { useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import type { SharedModule } from '../core/frame/lazyCode'
import { isLayerOpen } from './parts/isLayerOpen'

const LOOK_AGAIN_MS = 500

/**
 * The layer that lets the entries of a list be dragged. The plain list is used until the layer has loaded, on touch
 * screens, and where nothing may be moved. The change mounts every entry again, which must not happen while somebody
 * uses the list, or a click or the focus would be lost: `inUse` is the selector that matches the list then.
 */
export function useDragLayer<Layer>(code: SharedModule<Layer>, isWanted: boolean, inUse: string): Layer | null {
  const layer = code.useModule()
  const [isOn, setIsOn] = useState(layer !== null)
  useEffect(() => {
    if (isWanted) code.load().catch(() => {})
  }, [code, isWanted])
  useEffect(() => {
    if (!layer || isOn) return
    const turnOn = () => {
      if (isLayerOpen() || document.querySelector(inUse)) return
      // At once: a click could come between the look and the change.
      flushSync(() => setIsOn(true))
    }
    const first = setTimeout(turnOn)
    const timer = setInterval(turnOn, LOOK_AGAIN_MS)
    return () => {
      clearTimeout(first)
      clearInterval(timer)
    }
  }, [layer, isOn, inUse])
  return isWanted && isOn ? layer : null
}
