import { useEffect, useRef, useState } from 'react'
import type { PersonView } from '../../views'

export interface LightboxItem {
  id: string
  kind: 'image' | 'video'
  src?: string | null
  /** Kind of the generated scene that is drawn without an address. */
  art?: string | null
  seed?: number
  /** The full file; `src` may be a smaller one. */
  original?: string | null
  filename?: string
  width?: number | null
  height?: number | null
  alt?: string
  author?: PersonView | null
  time?: string
  /** What was written with it. */
  text?: string
}

export interface LightboxProps {
  items: readonly LightboxItem[]
  index: number
  onIndexChange?: (index: number) => void
  open: boolean
  onOpenChange?: (open: boolean) => void
  /** Leads to the item's message. */
  onJump?: (item: LightboxItem) => void
  /** Drawn inside the page instead of over it. */
  inline?: boolean
}

type Viewer = typeof import('./LightboxViewer')
let viewer: Viewer | null = null

/** Pages through images and videos. Its code is loaded when it first opens. */
export function Lightbox(props: LightboxProps) {
  const [module, setModule] = useState(viewer)
  const { open, onOpenChange } = props
  const close = useRef(onOpenChange)
  close.current = onOpenChange

  useEffect(() => {
    if (!open || module) return
    let current = true
    import('./LightboxViewer').then(
      (loaded) => {
        viewer = loaded
        if (current) setModule(loaded)
      },
      // Closes the viewer again if loading failed, so that the next click tries again.
      () => current && close.current?.(false),
    )
    return () => {
      current = false
    }
  }, [open, module])

  if (!module || props.items.length === 0) return null
  return props.inline ? open && <module.LightboxView {...props} /> : <module.LightboxDialog {...props} />
}
