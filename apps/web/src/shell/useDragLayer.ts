import { useEffect, useState } from 'react'
import type { SharedModule } from '../core/frame/lazyCode'
import { isLayerOpen } from './parts/isLayerOpen'

const LOOK_AGAIN_MS = 500

/**
 * The layer that lets the entries of a list be dragged. The plain list serves until it is there, and wherever nothing
 * may be moved or fingers do the work. The layer draws every entry anew, which must not happen under the user's hand: a
 * click, a menu or the focus is lost. `inUse` is the selector that matches the list while somebody uses it.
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
      if (!isLayerOpen() && !document.querySelector(inUse)) setIsOn(true)
    }
    turnOn()
    const timer = setInterval(turnOn, LOOK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [layer, isOn, inUse])
  return isWanted && isOn ? layer : null
}
