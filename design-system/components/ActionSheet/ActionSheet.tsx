import { useLayerKit } from '../../overlayKit'
import type { ActionSheetLayerProps } from '../../overlays/ActionSheetLayer'

export type ActionSheetProps = ActionSheetLayerProps

/** A menu as a bottom sheet of large rows. Its code is loaded when it first opens. */
export function ActionSheet(props: ActionSheetProps) {
  const kit = useLayerKit(props.open, () => props.onOpenChange(false))
  return kit && <kit.ActionSheetLayer {...props} />
}
