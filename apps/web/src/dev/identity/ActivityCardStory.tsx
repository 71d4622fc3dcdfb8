import { ActivityCard, Button } from '@kelva/ui'
import { Columns } from '../Columns'
import { SAMPLE_SONG } from '../sample/people'

const CODING_FOR_MS = 72 * 60_000

export function ActivityCardStory() {
  return (
    <Columns count={2} least={280}>
      <ActivityCard
        activity={{
          type: 'playing',
          name: 'Elden Ring',
          detail: 'Fotoğraf modu · 2 sa 14 dk',
          startedAt: null,
          scene: 'peaks',
        }}
        action={
          <Button size="sm" variant="secondary">
            Katıl
          </Button>
        }
      />
      <ActivityCard
        activity={{
          type: 'listening',
          name: SAMPLE_SONG.title,
          detail: `${SAMPLE_SONG.artist} · Spotify`,
          startedAt: null,
          scene: 'dusk',
        }}
        progress={64}
      />
      <ActivityCard
        activity={{
          type: 'coding',
          name: 'VS Code',
          detail: 'kelva-web',
          startedAt: new Date(Date.now() - CODING_FOR_MS).toISOString(),
        }}
      />
      <ActivityCard
        activity={{ type: 'streaming', name: 'Minecraft', detail: 'Hayatta kalma · gün 214', startedAt: null }}
      />
    </Columns>
  )
}
