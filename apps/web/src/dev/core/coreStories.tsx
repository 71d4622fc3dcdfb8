/*
 * Lists the stories of the basic controls as plain data: an id, a group, a title and a function
 * that draws the story. Nothing is drawn when the list is made, since each element is created only
 * when its `render` is called. A search looks at both id and title, so a story with a Turkish
 * title is also found by its English id. Within a group the stories keep the order of this list,
 * while the order of the groups is decided elsewhere.
 */
import { ICON_NAMES, Keycap, TooltipBubble } from '@kelva/ui'
import type { GalleryStory } from '../story'
import { BadgeStory } from './BadgeStory'
import { BannerStory } from './BannerStory'
import { ButtonStory } from './ButtonStory'
import { ChipStory } from './ChipStory'
import { IconButtonStory } from './IconButtonStory'
import { IconStory } from './IconStory'
import { InputStory } from './InputStory'
import { MenuStory } from './MenuStory'
import { OverlaysStory } from './OverlaysStory'
import { SegmentedStory } from './SegmentedStory'
import { SkeletonStory } from './SkeletonStory'
import { SliderStory } from './SliderStory'
import { SwitchStory } from './SwitchStory'
import { TabsStory } from './TabsStory'
import { ToastStory } from './ToastStory'

/** The controls, overlays and notices of the kit. */
export const CORE_STORIES: readonly GalleryStory[] = [
  { id: 'Button', group: 'Actions', title: 'Button', render: () => <ButtonStory /> },
  { id: 'IconButton', group: 'Actions', title: 'IconButton', render: () => <IconButtonStory /> },
  {
    id: 'Keycap',
    group: 'Actions',
    title: 'Keycap',
    // Small enough to be written in place. The last item shows the same keys inside a tooltip
    // bubble.
    render: () => (
      <div className="qv-stage">
        <Keycap keys={['Ctrl', 'K']} />
        <Keycap keys={['Esc']} />
        <Keycap keys={['Shift', 'Enter']} />
        <TooltipBubble keys={['Ctrl', 'Shift', 'M']}>Mikrofonu kapat</TooltipBubble>
      </div>
    ),
  },
  { id: 'Badge', group: 'Status', title: 'Badge', render: () => <BadgeStory /> },
  { id: 'Chip', group: 'Status', title: 'Chip', render: () => <ChipStory /> },
  { id: 'Input', group: 'Forms', title: 'Input', render: () => <InputStory /> },
  { id: 'Switch', group: 'Forms', title: 'Switch · Checkbox · Radio', render: () => <SwitchStory /> },
  { id: 'Slider', group: 'Forms', title: 'Slider', render: () => <SliderStory /> },
  { id: 'Segmented', group: 'Forms', title: 'Segmented', render: () => <SegmentedStory /> },
  { id: 'Tabs', group: 'Navigation', title: 'Tabs', render: () => <TabsStory /> },
  {
    id: 'Tooltip',
    group: 'Feedback',
    title: 'Tooltip',
    // Draws the bubble itself, so it is visible without hovering; the Overlays story has a tooltip
    // that opens from a trigger.
    render: () => (
      <div className="qv-stage">
        <TooltipBubble>Pixel World</TooltipBubble>
        <TooltipBubble keys={['Ctrl', 'K']}>Ara veya komut çalıştır</TooltipBubble>
      </div>
    ),
  },
  { id: 'Menu', group: 'Feedback', title: 'Menu', render: () => <MenuStory /> },
  { id: 'Overlays', group: 'Feedback', title: 'Etkileşimli katmanlar', render: () => <OverlaysStory /> },
  { id: 'Toast', group: 'Feedback', title: 'Toast', render: () => <ToastStory /> },
  { id: 'Banner', group: 'Feedback', title: 'Banner', render: () => <BannerStory /> },
  { id: 'Skeleton', group: 'Feedback', title: 'Skeleton', render: () => <SkeletonStory /> },
  { id: 'Icon', group: 'Brand', title: `Icon (${ICON_NAMES.length})`, render: () => <IconStory /> },
]
