/** Events of communities: what page and platform agree on. */
import type { ChannelType } from './records'

/** Every list by type keeps this order. */
export const EVENT_TYPES = ['VOICE', 'STAGE', 'VIDEO', 'EXTERNAL'] as const
export type EventType = (typeof EVENT_TYPES)[number]

/** Where events of a type take place; external ones have no channel. */
export const EVENT_CHANNEL_TYPES: Record<EventType, readonly ChannelType[]> = {
  VOICE: ['VOICE'],
  STAGE: ['STAGE'],
  VIDEO: ['VOICE', 'STAGE'],
  EXTERNAL: [],
}

export const EVENT_LIMITS = {
  locationLength: 100,
  longestMs: 7 * 86_400_000,
  /** How far back a start may be: people who plan something for now still need a moment to press the button. */
  lateStartMs: 60_000,
  /** An event that nobody ends is over after this time. */
  endsAfterMs: 12 * 3_600_000,
  /** How long before the start the interested are reminded. */
  reminderMs: 15 * 60_000,
} as const
