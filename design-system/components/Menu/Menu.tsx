import { useMobileLayout } from '../../breakpoints'
import { ActionSheetMenu, DropdownMenu, type DropdownMenuProps } from './DropdownMenu'

/** A menu opened by its child: floating on wide layouts, an action sheet on phones. */
export function Menu({ side, align, ...props }: DropdownMenuProps) {
  return useMobileLayout() ? <ActionSheetMenu {...props} /> : <DropdownMenu side={side} align={align} {...props} />
}
