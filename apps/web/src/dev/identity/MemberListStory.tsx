import { type MemberGroup, MemberList } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useCallback, useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

const plain = (...members: PersonView[]) => members.map((person) => ({ person }))

/** The counts are those of whole groups, of which a list shows some. */
const GROUPS: MemberGroup[] = [
  {
    id: 'admin',
    label: 'Yönetici',
    count: 2,
    members: [{ person: people.lavo, crown: true }, { person: people.nuve }],
  },
  { id: 'mod', label: 'Moderatör', count: 3, members: plain(people.pirel, people.tiko, people.ferin) },
  {
    id: 'online',
    label: 'Çevrimiçi',
    count: 128,
    members: plain(people.obel, people.lirya, people.suvo, people.dagen),
  },
  { id: 'offline', label: 'Çevrimdışı', count: 8200, members: plain(people.kefo, people.ruvi) },
]

export function MemberListStory() {
  const [selected, setSelected] = useState<string | null>(null)
  const select = useCallback((person: PersonView) => setSelected(person.id), [])
  return (
    <div className="story-sidebar" style={{ width: 280 }}>
      <MemberList groups={GROUPS} selectedId={selected} onMemberClick={select} onMessage={doNothing} />
    </div>
  )
}
