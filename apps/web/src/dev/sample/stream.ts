import type { VoiceTileProps } from '@kelva/ui'
import { people } from './people'

/** The game that the third sample person shares in every story and screen. */
export const SAMPLE_STREAM = { person: people.pirel, title: 'Elden Ring' }

/** The same stream as a tile of its room. */
export const STREAM_TILE: VoiceTileProps = {
  person: SAMPLE_STREAM.person,
  stream: 'peaks',
  viewers: 5,
  quality: '1080p · 60',
  label: `${SAMPLE_STREAM.person.name} — ${SAMPLE_STREAM.title}`,
}
