import type { IconName } from '@kelva/ui'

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

export const channelIcon = (type: string): IconName => CHANNEL_TYPE_ICONS[type] ?? 'text-channel'
