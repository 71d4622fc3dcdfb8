import { useLayerKit } from '../../overlayKit'
import type { SheetLayerProps } from '../../overlays/SheetLayer'

export type SheetProps = SheetLayerProps

/** A panel that slides in from an edge of the window. Its code is loaded when it first opens. */
export function Sheet(props: SheetProps) {
  const kit = useLayerKit(props.open, () => props.onOpenChange?.(false))
  return kit && <kit.SheetLayer {...props} />
}
