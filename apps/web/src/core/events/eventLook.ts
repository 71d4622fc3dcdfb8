/** The look and the texts of events on every screen. */

import type { EventType } from '@kelva/contract/events'
import type { ScheduledEvent } from '@kelva/contract/records'
import { joinFacts } from '@kelva/shared/writingDirection'
import type { EventCardType, IconName } from '@kelva/ui'

export const EVENT_TYPE_ICONS: Record<EventType, IconName> = {
  VOICE: 'voice-channel',
  STAGE: 'stage',
  VIDEO: 'camera',
  EXTERNAL: 'location',
}

export const EVENT_CARD_TYPES: Record<EventType, EventCardType> = {
  VOICE: 'voice',
  STAGE: 'stage',
  VIDEO: 'video',
  EXTERNAL: 'external',
}

export const eventPath = ({ communityId, id }: Pick<ScheduledEvent, 'communityId' | 'id'>): string =>
  `/c/${communityId}/events/${id}`

/** The community, and where in it or outside of it. */
export const eventPlace = ({ community, channel, location }: ScheduledEvent): string =>
  joinFacts(community.name, channel?.name ?? location)
