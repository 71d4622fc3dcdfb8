import { useLayoutEffect } from 'react'
import { desktopBridge } from '../core/config'

/** What the desktop host's window shows around the page. */
export function DesktopFrame() {
  useLayoutEffect(() => {
    const root = document.documentElement
    root.toggleAttribute('data-desktop-frame', true)
    return () => void root.toggleAttribute('data-desktop-frame', false)
  }, [])
  return desktopBridge && null
}
