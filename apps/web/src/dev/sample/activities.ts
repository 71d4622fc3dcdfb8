/*
 * Two activities for the activity card; the listening one reads `SAMPLE_SONG`, so it names the
 * same song as nuve's own activity.
 */
import type { ActivityCardProps } from '@kelva/ui'
import { SAMPLE_SONG } from './people'

export const PLAYING: ActivityCardProps['activity'] = {
  type: 'playing',
  name: 'Elden Ring',
  detail: 'Fotoğraf modu · 2 sa 14 dk',
  startedAt: null,
  scene: 'peaks',
}

export const LISTENING: ActivityCardProps['activity'] = {
  type: 'listening',
  name: SAMPLE_SONG.title,
  detail: `${SAMPLE_SONG.artist} · Spotify`,
  startedAt: null,
  scene: 'dusk',
}
