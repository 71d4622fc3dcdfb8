import type { Snowflake } from '@kelva/contract/records'
import { Button } from '@kelva/ui'
import { useId } from 'react'
import { useNow } from '../../../core/texts/format'
import { usePendingRatings } from '../api'
import { useArenaText } from '../arenaText'
import './rating.css'

/** The sessions whose teammates wait for the user's ratings. */
export function PendingRatings({ onRate }: { onRate: (sessionId: Snowflake) => void }) {
  const { t, inTime } = useArenaText()
  const headingId = useId()
  const now = useNow()
  const sessions = usePendingRatings().data?.sessions
  if (!sessions?.length) return null
  return (
    <section className="arena-pending" aria-labelledby={headingId}>
      <h2 id={headingId} className="qv-t-h3">
        {t('rating.pendingTitle')}
      </h2>
      <ul>
        {sessions.map(({ sessionId, sessionName, gameName, unrated, deadline }) => (
          <li key={sessionId}>
            <div>
              <b className="qv-truncate">{sessionName}</b>
              <span className="qv-t-caption qv-c-3">
                {t('rating.pendingMeta', { game: gameName, count: unrated, time: inTime(deadline, now) })}
              </span>
            </div>
            <Button size="sm" onClick={() => onRate(sessionId)}>
              {t('rating.rate')}
            </Button>
          </li>
        ))}
      </ul>
    </section>
  )
}
