import { BRAND_STORIES } from './brand/brandStories'
import { CARD_STORIES } from './cards/cardStories'
import { CHAT_STORIES } from './chat/chatStories'
import { FORUM_STORIES } from './chat/forumStories'
import { PICKER_STORIES } from './chat/pickerStories'
import { CORE_STORIES } from './core/coreStories'
import { CROPPER_STORIES, METER_STORIES, PERMISSION_STORIES, TOKEN_STORIES } from './forms/formStories'
import { IDENTITY_STORIES } from './identity/identityStories'
import { NAVIGATION_STORIES } from './navigation/navigationStories'
import { NOTIFICATION_STORIES } from './notifications/notificationStories'
import { SCREEN_STORIES } from './screens/screenStories'
import { SHEET_STORIES } from './sheets/sheetStories'
import type { GalleryStory } from './story'
import { VOICE_STORIES } from './voice/voiceStories'

/**
 * Everything that the gallery shows. Within a group the stories keep this order. Add a new one to the list of its
 * folder; sample data for several of them is in `sample/`, so that no folder needs another.
 */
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
