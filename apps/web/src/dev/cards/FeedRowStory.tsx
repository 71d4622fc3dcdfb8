/*
 * Draws the friend activity list in a 300 px sidebar, taking the id out of each sample entry to
 * look up its person and spreading the rest.
 */
import { FeedRow, SectionTitle } from '@kelva/ui'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_FEED } from '../sample/feed'
import { samplePerson } from '../sample/people'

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
