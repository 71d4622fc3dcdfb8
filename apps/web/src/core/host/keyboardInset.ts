/** Smaller differences are browser bars, not a keyboard. */
const KEYBOARD_MIN_PX = 80

let isTracking = false

/** The height that an on-screen keyboard hides, or 0. */
export function keyboardInset(innerHeight: number, viewportHeight: number, offsetTop: number): number {
  const hidden = innerHeight - viewportHeight - offsetTop
  return hidden >= KEYBOARD_MIN_PX ? Math.round(hidden) : 0
}

/** Hands the on-screen keyboard's height to the stylesheet; returns the function that stops it. */
export function trackKeyboardInset(page: Window = window): () => void {
  const viewport = page.visualViewport
  if (isTracking || !viewport) return () => {}
  isTracking = true

  const root = page.document.documentElement
  const update = () => {
    const inset = keyboardInset(page.innerHeight, viewport.height, viewport.offsetTop)
    const height = inset > 0 ? viewport.height : viewport.height + viewport.offsetTop
    root.style.setProperty('--kb-inset', `${inset}px`)
    root.style.setProperty('--app-height', `${Math.round(height)}px`)
    root.toggleAttribute('data-keyboard', inset > 0)
    // Browsers scroll the page to the focused field, which pushes the shell out of sight.
    if (inset > 0 && page.scrollY > 0) page.scrollTo(0, 0)
  }

  let frame = 0
  const schedule = () => {
    frame ||= page.requestAnimationFrame(() => {
      frame = 0
      update()
    })
  }
  viewport.addEventListener('resize', schedule)
  viewport.addEventListener('scroll', schedule)
  update()

  return () => {
    viewport.removeEventListener('resize', schedule)
    viewport.removeEventListener('scroll', schedule)
    page.cancelAnimationFrame(frame)
    isTracking = false
  }
}
