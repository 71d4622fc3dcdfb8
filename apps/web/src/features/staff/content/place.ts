import type { ContentPlace } from '@kelva/contract/staff/content'
import type { TFunction } from 'i18next'

/** The name of a channel. Direct conversations have none of their own. */
export function conversationLabel(place: ContentPlace, t: TFunction): string {
  const { communityId, communityName, channelId, channelName, channelType } = place
  if (communityId) return `${communityName ?? ''} › #${channelName ?? channelId}`
  if (channelType === 'GROUP_DM') return channelName || t('content.grants.groupDm')
  return t('content.grants.dm')
}
