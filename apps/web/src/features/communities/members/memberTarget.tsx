/** The member that a dialog is about. */

import type { CommunityMember } from '@kelva/contract/communities'
import type { Snowflake, User } from '@kelva/contract/records'
import { Avatar } from '@kelva/ui'
import type { PersonView } from '@kelva/ui/views'
import { useMemo, useRef } from 'react'
import { useCommunityMember } from '../../../core/communities/communities'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'
import './members.css'

export interface MemberTarget {
  /** Undefined until the record has been loaded. */
  member: CommunityMember | undefined
  user: User | undefined
  /** Three dots until the person is known. */
  name: string
  person: PersonView | null
}

/**
 * The person stays known while the dialog is open: when a member is removed, they may leave the store before the
 * request is answered.
 */
export function useMemberTarget(communityId: Snowflake, userId: Snowflake): MemberTarget {
  const stored = useGatewayStore((state) => state.members[communityId]?.[userId])
  const storedUser = useGatewayStore((state) => state.users[userId])
  const last = useRef<{ member?: CommunityMember; user?: User }>({})
  const { data: fetched } = useCommunityMember(communityId, userId, !stored && !last.current.member)
  const member = stored ?? fetched ?? last.current.member
  const user = storedUser ?? member?.user ?? last.current.user
  last.current = { member, user }

  const nickname = member?.nickname
  const person = useMemo(
    () => (user ? selectPersonView(useGatewayStore.getState(), user, { nickname }) : null),
    [user, nickname],
  )
  return { member, user, name: person?.name ?? '…', person }
}

export function MemberTargetHeader({ person, user }: Pick<MemberTarget, 'person' | 'user'>) {
  if (!person) return null
  return (
    <div className="member-target">
      <Avatar person={person} size={36} decorative />
      <div>
        <div className="qv-t-label qv-truncate">{person.name}</div>
        {user && <div className="qv-t-caption qv-c-3 qv-truncate">@{user.username}</div>}
      </div>
    </div>
  )
}
