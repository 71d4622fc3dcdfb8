/*
 * Shows avatars in three rows: one person in rising sizes followed by two special cases, then a
 * status per person, then avatars for people without a picture. The data sits in constants, and
 * the component only maps over them, so it has no state.
 */
import { Avatar } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { people } from '../sample/people'
import { stageLabel } from '../sample/stageLabel'

/**
 * The status is dropped below 24, so 16 gets none, while 24 itself and the larger sizes show
 * online.
 */
const SIZES = [16, 24, 32, 40, 56, 80]
/** Below this size a status badge would hide the face. */
const FIRST_WITH_STATUS = 24

/**
 * The status doubles as the React key of its row, so it may appear only once here.
 */
const STATUSES: [PersonView, string][] = [
  [people.lavo, 'online'],
  [people.tiko, 'idle'],
  [people.ferin, 'dnd'],
  [people.kefo, 'offline'],
  [people.dagen, 'streaming'],
]

/**
 * These carry only an id, a name and a status. All three get dimOffline, though just the last one,
 * Kaan Tuna, is offline.
 */
const WITHOUT_ART: PersonView[] = [
  { id: 'u-4411', name: 'Selin Aral', status: 'online' },
  { id: 'u-9032', name: 'Morova', status: 'dnd' },
  { id: 'u-1207', name: 'Kaan Tuna', status: 'offline' },
]

export function AvatarStory() {
  return (
    <div className="qv-stage col">
      <div className="story-row">
        {SIZES.map((size) => (
          <Avatar
            key={size}
            person={people.nuve}
            size={size}
            status={size < FIRST_WITH_STATUS ? undefined : 'online'}
          />
        ))}
        <Avatar person={people.pirel} size={56} speaking pulse />
        <Avatar initials="DK" size={56} status="idle" />
      </div>
      <div className="story-row">
        {STATUSES.map(([person, status]) => (
          <Avatar key={status} person={person} status={status} />
        ))}
      </div>
      {stageLabel('Yükleme, baş harfler ve mobil')}
      <div className="story-row">
        <Avatar name="Deniz Yol" status="mobile" />
        {WITHOUT_ART.map((person) => (
          <Avatar key={person.id} person={person} status={person.status} dimOffline />
        ))}
      </div>
    </div>
  )
}
