/*
 * Picks the icon for a channel type, falling back to 'text-channel' for types the table doesn't
 * list.
 */
import type { IconName } from '@kelva/ui'
import type { ChannelType } from '../../../core/records'

const PREVIEW_CHANNEL_ICONS: Partial<Record<ChannelType, IconName>> = {
  ANNOUNCEMENT: 'announcement',
  FORUM: 'forum',
  VOICE: 'voice-channel',
  STAGE: 'stage',
}

export const previewChannelIcon = (type: ChannelType): IconName => PREVIEW_CHANNEL_ICONS[type] ?? 'text-channel'
