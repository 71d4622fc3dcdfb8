/*
 * Renders people in groups, each group a list labelled by its heading. NearRows receives the
 * members of a group and draws them as rows; a shared allowance of opening rows is spent from the
 * top group downwards. The context around the groups makes the rows list items, and each row is
 * told its place and the length of its list. Callbacks go to the rows unwrapped, which lets
 * memoised rows skip a rendering.
 */
import { type MouseEvent, useId } from 'react'
import { useFormatCount } from '../../counts'
import { joinClassNames } from '../../joinClassNames'
import { useUiText } from '../../locale'
import type { PersonView } from '../../views'
import { NearRows } from '../NearRows/NearRows'
import { MemberListContext, MemberRow, type PersonEvent } from './MemberRow'
import './MemberList.css'

export interface MemberEntry {
  person: PersonView
  /** Owns the community. */
  crown?: boolean
  bot?: boolean
}

export interface MemberGroup {
  /**
   * Serves as React key and as part of the heading's element id, so it must be unique within the
   * list.
   */
  id: string
  label: string
  /** May exceed the members that are listed. */
  count: number
  members: readonly MemberEntry[]
}

export interface MemberListProps {
  groups: readonly MemberGroup[]
  selectedId?: string | null
  /** These three must keep their identity between renderings, or every row is rendered again. */
  onMemberClick?: (person: PersonView, event: PersonEvent) => void
  onMemberContextMenu?: (person: PersonView, event: MouseEvent<HTMLElement>) => void
  onMessage?: (person: PersonView) => void
  /** The reader, who has no messages for themselves. */
  ownId?: string
  className?: string
}

/** Enough rows to fill the highest window. */
const OPENING_ROWS = 50

/**
 * Defined outside the component, so it is the same function in each rendering.
 */
const personId = ({ person }: MemberEntry) => person.id

/** People in groups, each under its heading. */
export function MemberList({
  groups,
  selectedId,
  onMemberClick,
  onMemberContextMenu,
  onMessage,
  ownId,
  className,
}: MemberListProps) {
  const text = useUiText()
  const formatCount = useFormatCount()
  // Keeps the heading ids apart when two lists on a page have groups with equal ids.
  const listId = useId()
  // Counts the members of the groups already passed, starting from 0 in each rendering.
  let above = 0
  return (
    <div className={joinClassNames('qv-memberlist', className)}>
      <MemberListContext value={true}>
        {groups.map(({ id, label, count, members }) => {
          const headingId = `${listId}-${id}`
          // With groups of 30, 15 and 40 members, the first gets 50, the second 20, the third 5,
          // and a fourth would get 0.
          const opening = Math.max(0, OPENING_ROWS - above)
          above += members.length
          return (
            <div key={id}>
              <h2 id={headingId} className="qv-group-head">
                {text('identity.member.group', { label, count: formatCount(count) })}
              </h2>
              <div className="qv-member-group" role="list" aria-labelledby={headingId}>
                <NearRows
                  items={members}
                  itemKey={personId}
                  opening={opening}
                  renderItem={({ person, crown, bot }, index) => (
                    <MemberRow
                      key={person.id}
                      person={person}
                      crown={crown}
                      bot={bot}
                      selected={person.id === selectedId}
                      position={index + 1}
                      listSize={members.length}
                      onClick={onMemberClick}
                      onContextMenu={onMemberContextMenu}
                      onMessage={person.id === ownId ? undefined : onMessage}
                    />
                  )}
                />
              </div>
            </div>
          )
        })}
      </MemberListContext>
    </div>
  )
}
