import type { CinemaUser } from '@kelva/contract/cinema'
import { Avatar } from '@kelva/ui'
import { usePerson } from '../../core/people/usePerson'
import { selectSpeaking, useVoiceSessionStore } from '../../core/voice/session'

interface MemberAvatarProps {
  user: CinemaUser
  size: number
  /** Shows a ring around people who speak, for a viewer who hears them. */
  isHeard?: boolean
  /** The name is shown beside it. */
  decorative?: boolean
}

/** A member of the salon. Subscribes only to their own presence and voice, since a showing has hundreds of members. */
export function MemberAvatar({ user, size, isHeard = false, decorative }: MemberAvatarProps) {
  const person = usePerson(user)
  const isSpeaking = useVoiceSessionStore(selectSpeaking(isHeard ? user.id : null))
  return <Avatar person={person} size={size} status={person.status} speaking={isSpeaking} decorative={decorative} />
}
