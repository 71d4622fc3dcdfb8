import { useEarlyKeys } from '../../earlyKeys'
import { useLayerKit } from '../../overlayKit'
import type { ModalLayerProps } from '../../overlays/ModalLayer'

export type ModalProps = ModalLayerProps

/** A dialog in the middle of the window. Its code is loaded when it first opens. */
export function Modal(props: ModalProps) {
  const close = () => props.onOpenChange?.(false)
  const kit = useLayerKit(props.open, close)
  useEarlyKeys(props.open && !kit, close)
  return kit && <kit.ModalLayer {...props} />
}
