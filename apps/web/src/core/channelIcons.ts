import type { IconName } from '@kelva/ui'

/** The icon of each channel type; callers take `text-channel` for any other. */
export const CHANNEL_TYPE_ICONS: Readonly<Record<string, IconName | undefined>> = {
  TEXT: 'text-channel',
  VOICE: 'voice-channel',
  FORUM: 'forum',
  ANNOUNCEMENT: 'announcement',
  STAGE: 'stage',
  CATEGORY: 'category',
  THREAD_PUBLIC: 'thread',
  THREAD_PRIVATE: 'thread',
}
