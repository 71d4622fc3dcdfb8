import { BRAND_STORIES } from './brand/brandStories'
import { CARD_STORIES } from './cards/cardStories'
import { CHAT_STORIES } from './chat/chatStories'
import { PICKER_STORIES } from './chat/pickerStories'
import { CORE_STORIES } from './core/coreStories'
import {
  CROPPER_STORIES,
  FORUM_STORIES,
  METER_STORIES,
  NOTIFICATION_STORIES,
  PERMISSION_STORIES,
  SHEET_STORIES,
  TOKEN_STORIES,
} from './further/furtherStories'
import { IDENTITY_STORIES } from './identity/identityStories'
import { NAVIGATION_STORIES } from './navigation/navigationStories'
import { SCREEN_STORIES } from './screens/screenStories'
import type { GalleryStory } from './story'
import { VOICE_STORIES } from './voice/voiceStories'

/** Everything the gallery shows. Within a group the stories keep this order. */
export const GALLERY_STORIES: readonly GalleryStory[] = [
  ...BRAND_STORIES,
  ...CORE_STORIES,
  ...IDENTITY_STORIES,
  ...CARD_STORIES,
  ...NAVIGATION_STORIES,
  ...VOICE_STORIES,
  ...CHAT_STORIES,
  ...PICKER_STORIES,
  ...PERMISSION_STORIES,
  ...CROPPER_STORIES,
  ...FORUM_STORIES,
  ...NOTIFICATION_STORIES,
  ...SHEET_STORIES,
  ...METER_STORIES,
  ...TOKEN_STORIES,
  ...SCREEN_STORIES,
]
