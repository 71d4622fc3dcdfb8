import { useLayerKit } from '../../overlayKit'
import type { ModalLayerProps } from '../../overlays/ModalLayer'

export type ModalProps = ModalLayerProps

/** A dialog in the middle of the window. Its code is loaded when it first opens. */
export function Modal(props: ModalProps) {
  const kit = useLayerKit(props.open, () => props.onOpenChange?.(false))
  return kit && <kit.ModalLayer {...props} />
}
