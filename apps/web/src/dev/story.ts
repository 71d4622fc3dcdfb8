import type { ReactNode } from 'react'

/** Groups in the order in which the page shows them; any other group follows. */
export const GALLERY_GROUP_ORDER = [
  'Brand',
  'Actions',
  'Forms',
  'Status',
  'Feedback',
  'Identity',
  'Navigation',
  'Chat',
  'Voice',
  'Cards',
  'Screens',
] as const

export type GalleryGroup = (typeof GALLERY_GROUP_ORDER)[number] | 'Media'

/** One component or screen, shown with invented data. */
export interface GalleryStory {
  /** Names what is shown; the card's anchor is made of it. */
  id: string
  group: GalleryGroup
  title: string
  /** Where it comes from, if not from the kit's folder of that name. */
  source?: string
  /** The background; that of page contents if absent. */
  surface?: 'panel' | 'base'
  /** Returns an element; a story with state keeps it in a component of its own. */
  render: () => ReactNode
}
