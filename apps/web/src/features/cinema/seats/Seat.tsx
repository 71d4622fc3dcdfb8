import { Tooltip } from '@kelva/ui'
import type { CinemaUser } from '../../../core/domain/cinema'
import { MemberAvatar } from '../MemberAvatar'
import './seats.css'

interface SeatProps {
  user: CinemaUser
  isHeard: boolean
}

/** A place in a row, too small for a name. */
export const Seat = ({ user, isHeard }: SeatProps) => (
  <Tooltip content={user.displayName}>
    <li className="cin-seat">
      <MemberAvatar user={user} size={32} isHeard={isHeard} />
    </li>
  </Tooltip>
)
