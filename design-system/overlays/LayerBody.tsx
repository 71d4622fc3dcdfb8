import { type ReactNode, useEffect, useRef } from 'react'

const FOCUSABLE = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex]'

/** The scrolling part of a layer. With nothing in it that takes the focus, the keyboard could not scroll it. */
export function LayerBody({ className, children }: { className: string; children?: ReactNode }) {
  const body = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const box = body.current
    if (!box) return
    const update = () => {
      const isStuck = box.scrollHeight > box.clientHeight && !box.querySelector(FOCUSABLE)
      if (isStuck) box.tabIndex = 0
      else box.removeAttribute('tabindex')
    }
    update()
    if (typeof ResizeObserver === 'undefined') return
    const observer = new ResizeObserver(update)
    observer.observe(box)
    return () => observer.disconnect()
  })
  return (
    <div ref={body} className={className}>
      {children}
    </div>
  )
}
