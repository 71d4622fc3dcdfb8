import { FeedRow, SectionTitle } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { samplePerson } from '../sample/people'
import { SAMPLE_FEED } from '../screens/fixtures'

export function FeedRowStory() {
  return (
    <div className="story-sidebar" style={{ width: 300 }}>
      <div style={{ padding: '0 8px 8px' }}>
        <SectionTitle title="Arkadaş etkinliği" />
      </div>
      {SAMPLE_FEED.map(({ id, ...entry }) => (
        <FeedRow key={id} person={samplePerson(id)} {...entry} onClick={doNothing} />
      ))}
    </div>
  )
}
