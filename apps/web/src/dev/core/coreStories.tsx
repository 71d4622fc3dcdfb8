import { ICON_NAMES } from '@kelva/ui'
import type { GalleryStory } from '../story'
import { ButtonStory } from './ButtonStory'
import { ChipStory } from './ChipStory'
import { OverlaysStory } from './OverlaysStory'
import { SegmentedStory } from './SegmentedStory'
import { SwitchStory } from './SwitchStory'
import { TabsStory } from './TabsStory'
import { ToastStory } from './ToastStory'

export const CORE_STORIES: readonly GalleryStory[] = [
  { id: 'Button', group: 'Actions', title: 'Button', render: () => <ButtonStory /> },
  { id: 'IconButton', group: 'Actions', title: 'IconButton', render: () => null },
  { id: 'Keycap', group: 'Actions', title: 'Keycap', render: () => null },
  { id: 'Badge', group: 'Status', title: 'Badge', render: () => null },
  { id: 'Chip', group: 'Status', title: 'Chip', render: () => <ChipStory /> },
  { id: 'Input', group: 'Forms', title: 'Input', render: () => null },
  { id: 'Switch', group: 'Forms', title: 'Switch · Checkbox · Radio', render: () => <SwitchStory /> },
  { id: 'Slider', group: 'Forms', title: 'Slider', render: () => null },
  { id: 'Segmented', group: 'Forms', title: 'Segmented', render: () => <SegmentedStory /> },
  { id: 'Tabs', group: 'Navigation', title: 'Tabs', render: () => <TabsStory /> },
  { id: 'Tooltip', group: 'Feedback', title: 'Tooltip', render: () => null },
  { id: 'Menu', group: 'Feedback', title: 'Menu', render: () => null },
  { id: 'Overlays', group: 'Feedback', title: 'Etkileşimli katmanlar', render: () => <OverlaysStory /> },
  { id: 'Toast', group: 'Feedback', title: 'Toast', render: () => <ToastStory /> },
  { id: 'Banner', group: 'Feedback', title: 'Banner', render: () => null },
  { id: 'Skeleton', group: 'Feedback', title: 'Skeleton', render: () => null },
  { id: 'Icon', group: 'Brand', title: `Icon (${ICON_NAMES.length})`, render: () => null },
]
