/*
 * Shows a member list with shortened groups and keeps the id of the person clicked last, null
 * until then.
 */
import { MemberList } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useCallback, useState } from 'react'
import { doNothing } from '../sample/doNothing'
import { SAMPLE_MEMBER_GROUPS } from '../sample/members'

const MOST_OF_A_GROUP = 4
/**
 * Slicing copies the array, so the shared sample groups stay whole. Built once outside of the
 * component, GROUPS keeps its identity between renders, as select does through useCallback.
 */
const GROUPS = SAMPLE_MEMBER_GROUPS.map((group) => ({ ...group, members: group.members.slice(0, MOST_OF_A_GROUP) }))

export function MemberListStory() {
  const [selected, setSelected] = useState<string | null>(null)
  const select = useCallback((person: PersonView) => setSelected(person.id), [])
  return (
    <div className="story-sidebar" style={{ width: 280 }}>
      <MemberList groups={GROUPS} selectedId={selected} onMemberClick={select} onMessage={doNothing} />
    </div>
  )
}
