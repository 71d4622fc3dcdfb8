/*
 * Lists the two gallery entries for notifications, the row and the icon button with a count, each
 * built only when its `render` is called.
 */
import type { GalleryStory } from '../story'
import { CountIconButtonStory } from './CountIconButtonStory'
import { NotificationRowStory } from './NotificationRowStory'

export const NOTIFICATION_STORIES: readonly GalleryStory[] = [
  {
    id: 'NotificationRow',
    group: 'Cards',
    title: 'Notification row',
    surface: 'panel',
    render: () => <NotificationRowStory />,
  },
  {
    id: 'CountIconButton',
    group: 'Actions',
    title: 'Icon button with count',
    render: () => <CountIconButtonStory />,
  },
]
