/*
 * The gallery's entries for the group Voice. Each pairs an id and a title with a render function,
 * so building the list renders no story by itself. Most entries hand over to a component of their
 * own; the room card needs no state here, so its samples are written in place.
 */
import { VoiceRoomCard } from '@kelva/ui'
import { Columns } from '../Columns'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'
import type { GalleryStory } from '../story'
import { CallDockStory } from './CallDockStory'
import { LevelMeterStory } from './LevelMeterStory'
import { MiniStreamStory } from './MiniStreamStory'
import { StageBarStory } from './StageBarStory'
import { VoiceTileStory } from './VoiceTileStory'

const { nuve, pirel, tiko, lirya, suvo, zefa, ilvo, umlo, yelo } = people

/** Rooms, streams and what steers them. */
export const VOICE_STORIES: readonly GalleryStory[] = [
  { id: 'LevelMeter', group: 'Voice', title: 'LevelMeter', render: () => <LevelMeterStory /> },
  { id: 'VoiceTile', group: 'Voice', title: 'VoiceTile', render: () => <VoiceTileStory /> },
  { id: 'CallDock', group: 'Voice', title: 'CallDock', render: () => <CallDockStory /> },
  {
    id: 'VoiceRoomCard',
    group: 'Voice',
    title: 'VoiceRoomCard',
    // The two cards differ in more than their names: the first is live with three people, the
    // second has six and leaves the flag out.
    render: () => (
      <Columns count={2}>
        <VoiceRoomCard name="Oyun Odası" community="Pixel World" people={[pirel, nuve, tiko]} live onJoin={doNothing} />
        <VoiceRoomCard
          name="Sohbet"
          community="Pixel World"
          people={[suvo, lirya, ilvo, yelo, umlo, zefa]}
          onJoin={doNothing}
        />
      </Columns>
    ),
  },
  { id: 'MiniStream', group: 'Voice', title: 'MiniStream', render: () => <MiniStreamStory /> },
  { id: 'StageBar', group: 'Voice', title: 'StageBar', render: () => <StageBarStory /> },
]
