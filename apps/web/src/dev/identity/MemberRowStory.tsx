/*
 * Shows five member rows where a click moves the selection, which starts at nuve.
 */
import { MemberRow } from '@kelva/ui'
import { useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { people } from '../sample/people'

/**
 * Crown and hover are decided by comparing objects, so the entries have to be the very objects
 * from people; a copy would lose both marks. The selection compares ids.
 */
const MEMBERS = [people.lavo, people.pirel, people.nuve, people.dagen, people.kefo]

export function MemberRowStory() {
  const [selected, setSelected] = useState(people.nuve.id)
  return (
    <div className="story-sidebar" style={{ width: 300 }}>
      {MEMBERS.map((person) => (
        <MemberRow
          key={person.id}
          person={person}
          crown={person === people.lavo}
          hover={person === people.pirel}
          selected={person.id === selected}
          onClick={({ id }) => setSelected(id)}
          onMessage={doNothing}
        />
      ))}
    </div>
  )
}
