import { Tooltip } from '@kelva/ui'
import { memo } from 'react'
import type { CinemaUser } from '../../../core/domain/cinema'
import { MemberAvatar } from '../MemberAvatar'
import './seats.css'

interface SeatProps {
  user: CinemaUser
  isHeard: boolean
}

/** A place in a row, too small for a name. Those of a showing stay as they are while others come and go. */
export const Seat = memo(function Seat({ user, isHeard }: SeatProps) {
  return (
    <Tooltip content={user.displayName}>
      <li className="cin-seat">
        <MemberAvatar user={user} size={32} isHeard={isHeard} />
      </li>
    </Tooltip>
  )
})
