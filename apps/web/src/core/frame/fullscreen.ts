/** The browser's full screen. */
import { useSyncExternalStore } from 'react'

// Safari had names of its own for long.
interface PrefixedElement extends Element {
  webkitRequestFullscreen?: () => void
}
interface PrefixedDocument extends Document {
  webkitFullscreenElement?: Element | null
  webkitExitFullscreen?: () => void
}

export function fullscreenElement(): Element | null {
  const page: PrefixedDocument = document
  return page.fullscreenElement ?? page.webkitFullscreenElement ?? null
}

/** iPhones show nothing but videos on the whole screen. */
export const hasFullscreen = (): boolean =>
  'requestFullscreen' in document.documentElement || 'webkitRequestFullscreen' in document.documentElement

export async function enterFullscreen(element: PrefixedElement | null): Promise<boolean> {
  if (!element) return false
  try {
    if (element.requestFullscreen) await element.requestFullscreen({ navigationUI: 'hide' })
    else if (element.webkitRequestFullscreen) element.webkitRequestFullscreen()
    else return false
    return true
  } catch {
    return false
  }
}

export async function leaveFullscreen(): Promise<void> {
  const page: PrefixedDocument = document
  if (!fullscreenElement()) return
  try {
    if (page.exitFullscreen) await page.exitFullscreen()
    else page.webkitExitFullscreen?.()
  } catch {
    // It ended by itself meanwhile.
  }
}

/** Shows the element on the whole screen, or ends that. True when it asked for the screen. */
export async function toggleFullscreen(element: Element | null | undefined): Promise<boolean> {
  if (!element) return false
  if (element.contains(fullscreenElement())) {
    await leaveFullscreen()
    return false
  }
  return enterFullscreen(element)
}

function subscribeFullscreen(listener: () => void): () => void {
  document.addEventListener('fullscreenchange', listener)
  document.addEventListener('webkitfullscreenchange', listener)
  return () => {
    document.removeEventListener('fullscreenchange', listener)
    document.removeEventListener('webkitfullscreenchange', listener)
  }
}

export const useIsFullscreen = (): boolean =>
  useSyncExternalStore(subscribeFullscreen, () => fullscreenElement() !== null)
