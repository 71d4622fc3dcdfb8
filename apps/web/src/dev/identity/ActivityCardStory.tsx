/*
 * Shows four activity cards side by side: a game with a button, music with a progress of 64,
 * coding with a running start time, and a stream whose start is null.
 */
import { ActivityCard, Button } from '@kelva/ui'
import { Columns } from '../Columns'
import { LISTENING, PLAYING } from '../sample/activities'

/**
 * 72 minutes are 4,320,000 ms. The start is counted back from the moment of drawing, so the card
 * begins at 1 hour 12 minutes whenever the gallery is opened.
 */
const CODING_FOR_MS = 72 * 60_000

export function ActivityCardStory() {
  return (
    <Columns count={2} least={280}>
      <ActivityCard
        activity={PLAYING}
        action={
          <Button size="sm" variant="secondary">
            Katıl
          </Button>
        }
      />
      <ActivityCard activity={LISTENING} progress={64} />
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
