import { type PlaybackStatus, projectPlaybackStatus } from '@kelva/contract/cinema'
import { cinemaClock } from './clock'
import { useSalonStore } from './salonStore'
import { useHasPassed } from './serverMoments'

/** The current status of the salon. No event reports the end of a countdown. */
export function usePlaybackStatus(): PlaybackStatus {
  const playback = useSalonStore((state) => state.playback)
  useHasPassed(playback?.status === 'countdown' ? playback.refServerTs : null)
  return playback ? projectPlaybackStatus(playback, cinemaClock.serverNow()) : 'lobby'
}
