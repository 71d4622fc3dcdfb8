import type { Member } from '@kelva/contract/records'
import { Avatar } from '@kelva/ui'
import type { ReactNode } from 'react'
import { toBasicPersonView } from '../../../core/realtime/views'
import { memberDisplayName } from './useMemberRun'
import '../lists.css'

interface MemberNameProps {
  member: Member
  /** The size of the picture. */
  size: number
  /** Shown below the name. */
  children?: ReactNode
}

export const MemberName = ({ member, size, children }: MemberNameProps) => (
  <>
    <Avatar person={toBasicPersonView(member.user, member.nickname)} size={size} decorative />
    <span className="adm-row-text">
      <span>
        <span className="qv-t-label">{memberDisplayName(member)}</span>{' '}
        <span className="qv-t-sm qv-c-3">@{member.user.username}</span>
      </span>
      {children}
    </span>
  </>
)
