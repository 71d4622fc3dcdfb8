import type { CinemaUser } from '@kelva/contract/cinema'
import { Tooltip } from '@kelva/ui'
import { memo } from 'react'
import { MemberAvatar } from '../MemberAvatar'
import './seats.css'

interface SeatProps {
  user: CinemaUser
  isHeard: boolean
  /** Also shows the name beside the avatar. */
  isNamed?: boolean
}

/** A place in a row. Memoised, since hundreds of people may come and go at a showing. */
export const Seat = memo(function Seat({ user, isHeard, isNamed = false }: SeatProps) {
  if (isNamed) {
    return (
      <li className="cin-seat is-named">
        <MemberAvatar user={user} size={32} isHeard={isHeard} decorative />
        <span className="qv-truncate">{user.displayName}</span>
      </li>
    )
  }
  return (
    <Tooltip content={user.displayName}>
      <li className="cin-seat">
        <MemberAvatar user={user} size={32} isHeard={isHeard} />
      </li>
    </Tooltip>
  )
})
