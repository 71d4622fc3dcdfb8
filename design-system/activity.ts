import type { ActivityType } from './views'

type UiText = (key: string, values?: Record<string, string | number>) => string

/** The icon of each activity; a custom status has none. */
export const ACTIVITY_ICONS = {
  playing: 'gamepad',
  listening: 'music',
  watching: 'video',
  streaming: 'stream',
  coding: 'code',
  voice: 'voice-channel',
  custom: null,
} as const satisfies Record<ActivityType, string | null>

/** One line that tells what a person is doing. */
export function activityText(text: UiText, activity: { type: ActivityType; name: string }): string {
  if (activity.type === 'custom' || activity.type === 'voice') return activity.name
  return text(`identity.activity.text.${activity.type}`, { name: activity.name })
}

/** How long something has lasted, in hours and minutes. */
export function formatElapsed(text: UiText, ms: number): string {
  const minutes = Math.max(0, Math.floor(ms / 60_000))
  if (minutes === 0) return text('identity.elapsed.now')
  const h = Math.floor(minutes / 60)
  const m = minutes % 60
  if (h === 0) return text('identity.elapsed.m', { m })
  return m === 0 ? text('identity.elapsed.h', { h }) : text('identity.elapsed.hm', { h, m })
}
