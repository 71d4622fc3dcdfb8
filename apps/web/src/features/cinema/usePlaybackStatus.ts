import { type PlaybackStatus, projectPlaybackStatus } from '@kelva/contract/cinema'
import { cinemaClock } from './clock'
import { useSalonStore } from './salonStore'
import { useHasPassed } from './serverMoments'

/** What the salon does now. No event tells that a countdown has run out. */
export function usePlaybackStatus(): PlaybackStatus {
  const playback = useSalonStore((state) => state.playback)
  useHasPassed(playback?.status === 'countdown' ? playback.refServerTs : null)
  return playback ? projectPlaybackStatus(playback, cinemaClock.serverNow()) : 'lobby'
}
