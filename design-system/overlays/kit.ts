/** All floating layers, in one module that is loaded when the first of them is wanted. */
export { ActionSheetLayer } from './ActionSheetLayer'
export { ContextMenuLayer, DropdownLayer } from './MenuLayers'
export { ModalLayer } from './ModalLayer'
export { PaletteLayer } from './PaletteLayer'
export { PopoverLayer } from './PopoverLayer'
export { SheetLayer } from './SheetLayer'
export { TooltipLayer } from './TooltipLayer'
