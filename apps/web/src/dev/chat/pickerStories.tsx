/*
 * Lists the emoji picker and lightbox stories; each entry holds a function, so its component is
 * created when `render` is called.
 */
import type { GalleryStory } from '../story'
import { EmojiPickerStory } from './EmojiPickerStory'
import { LightboxStory } from './LightboxStory'

export const PICKER_STORIES: readonly GalleryStory[] = [
  { id: 'EmojiPicker', group: 'Chat', title: 'EmojiPicker', render: () => <EmojiPickerStory /> },
  { id: 'Lightbox', group: 'Chat', title: 'Lightbox', render: () => <LightboxStory /> },
]
