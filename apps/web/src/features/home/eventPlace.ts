import type { ScheduledEvent } from '../../core/records'

export const eventPath = ({ communityId, id }: Pick<ScheduledEvent, 'communityId' | 'id'>): string =>
  `/c/${communityId}/events/${id}`

/** The community, and where in it or outside of it. */
export const eventPlace = ({ community, channel, location }: ScheduledEvent): string =>
  [community.name, channel?.name ?? location].filter(Boolean).join(' · ')
