/*
 * Puts the arena's trust and rating pieces on one page, with two badges given fixed values.
 */
import { useState } from 'react'
import { RatingModal } from './rating/lazyRatingModal'
import { PendingRatings } from './rating/PendingRatings'
import { ArenaZelWeek, TrustBadge, TrustCard } from './trust'

export function TryPage() {
  // The session being rated, null while no dialog is open. PendingRatings sets it, and closing the
  // dialog clears it.
  const [id, setId] = useState<string | null>(null)
  return (
    <main className="qv-panel qv-panel--content qv-main" style={{ padding: 24, gap: 16, overflow: 'auto' }}>
      <div style={{ maxWidth: 360, display: 'grid', gap: 16 }}>
        <div>
          <TrustBadge score={87} band="very_good" /> <TrustBadge score={null} band="new" />
        </div>
        <PendingRatings onRate={setId} />
        <TrustCard framed />
        <ArenaZelWeek />
      </div>
      {id && <RatingModal sessionId={id} onClose={() => setId(null)} />}
    </main>
  )
}
