import type { DmChannel } from '@kelva/contract/records'
import { Avatar } from '@kelva/ui/index'
import { freshUser } from '../../core/people/conversations'
import { useGatewayStore } from '../../core/realtime/store'
import { toBasicPersonView } from '../../core/realtime/views'
import './GroupDmIcon.css'

interface GroupDmIconProps {
  dm: Pick<DmChannel, 'iconUrl' | 'recipients'>
  size?: number
  className?: string
}

/** The picture of a group conversation: its own, else two of its people. */
export function GroupDmIcon({ dm, size = 32, className = '' }: GroupDmIconProps) {
  const users = useGatewayStore((state) => state.users)
  if (dm.iconUrl) {
    return <img className={`dm-group-icon ${className}`} src={dm.iconUrl} alt="" width={size} height={size} />
  }
  const face = (index: number) => {
    const user = dm.recipients[index]
    const person = user && toBasicPersonView(freshUser(users, user))
    return <Avatar person={person} initials={person ? undefined : ''} size={Math.round(size * 0.7)} decorative />
  }
  return (
    <span className={`dm-group-stack ${className}`} style={{ width: size, height: size }} aria-hidden="true">
      {face(0)}
      {face(1)}
    </span>
  )
}
