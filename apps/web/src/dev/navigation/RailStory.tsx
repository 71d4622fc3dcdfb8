/*
 * Shows the whole rail with working selection and reordering. The order is kept as ids and turned
 * back into communities on each render.
 */
import { Rail } from '@kelva/ui'
import { useState } from 'react'
import { SAMPLE_COMMUNITIES, sampleCommunity, withNews } from '../sample/communities'
import { doNothing } from '../sample/doNothing'

/**
 * Holds either a home entry or a community, so choosing one clears the other. After a click on
 * messages it is { home: 'dm' }, which makes the active community null.
 */
type Place = { home: 'home' | 'dm' | 'discover' } | { community: string }

export function RailStory() {
  // The initial order is computed on the first render only. Afterwards onReorder replaces it, and
  // the new list has to contain ids that sampleCommunity knows.
  const [order, setOrder] = useState(() => SAMPLE_COMMUNITIES.map((community) => community.id))
  const [place, setPlace] = useState<Place>({ community: 'pixel-world' })
  return (
    <div className="qv-stage on-base" style={{ height: 700, boxSizing: 'border-box' }}>
      <Rail
        communities={order.map(sampleCommunity).map((community) => ({
          ...withNews(community),
          inVoice: community.id === 'pixel-world',
        }))}
        activeCommunityId={'community' in place ? place.community : null}
        home={'home' in place ? place.home : null}
        messagesMentions={3}
        previewOn="game-lab"
        onSelectHome={() => setPlace({ home: 'home' })}
        onSelectMessages={() => setPlace({ home: 'dm' })}
        onDiscover={() => setPlace({ home: 'discover' })}
        onSelectCommunity={(community) => setPlace({ community })}
        onReorder={setOrder}
        onAddCommunity={doNothing}
      />
    </div>
  )
}
