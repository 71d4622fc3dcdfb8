/*
 * Shows the community card in three forms: a full one, a full one held in its hover look, and a
 * column of compact ones. The two full cards share one list of joined ids, so their join buttons
 * work on the page.
 */
import { CommunityCard } from '@kelva/ui'
import type { CommunityView } from '@kelva/ui/views'
import { useState } from 'react'
import { Columns } from '../Columns'
import { SAMPLE_DESCRIPTION, sampleCommunity, withNews } from '../sample/communities'
import { doNothing } from '../sample/doNothing'

/**
 * Looked up once when the module loads, as these samples do not change between renders.
 */
const COMPACT = ['game-lab', 'gece-ekibi', 'film-kulubu'].map(sampleCommunity)

export function CommunityCardStory() {
  const [joined, setJoined] = useState(['kelva-creators'])
  // Adds or removes the id: from kelva-creators alone, joining pixel-world gives both, and a
  // second press takes it out again.
  const toggle = ({ id }: CommunityView) =>
    setJoined((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]))
  return (
    <Columns count={3}>
      <CommunityCard
        community={sampleCommunity('pixel-world')}
        description={SAMPLE_DESCRIPTION}
        tags={['Oyun', 'Teknoloji']}
        joined={joined.includes('pixel-world')}
        onJoin={toggle}
        onOpen={doNothing}
      />
      <CommunityCard
        community={sampleCommunity('kelva-creators')}
        description="Yaratıcılar için ipuçları, iş birlikleri ve haftalık canlı yayınlar."
        tags={['Üretici']}
        hover
        joined={joined.includes('kelva-creators')}
        onJoin={toggle}
        onOpen={doNothing}
      />
      <div className="story-list">
        {COMPACT.map((community) => (
          <CommunityCard key={community.id} compact {...withNews(community)} onOpen={doNothing} />
        ))}
      </div>
    </Columns>
  )
}
