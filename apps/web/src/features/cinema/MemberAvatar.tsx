import type { CinemaUser } from '@kelva/contract/cinema'
import { Avatar } from '@kelva/ui'
import { usePerson } from '../../core/people/usePerson'
import { selectSpeaking, useVoiceSessionStore } from '../../core/voice/session'

interface MemberAvatarProps {
  user: CinemaUser
  size: number
  /** Draws the ring of those who speak, for a viewer who hears them. */
  isHeard?: boolean
  /** The name stands beside it. */
  decorative?: boolean
}

/** A member of the salon, who follows only their own presence and voice: a showing has hundreds. */
export function MemberAvatar({ user, size, isHeard = false, decorative }: MemberAvatarProps) {
  const person = usePerson(user)
  const isSpeaking = useVoiceSessionStore(selectSpeaking(isHeard ? user.id : null))
  return <Avatar person={person} size={size} status={person.status} speaking={isSpeaking} decorative={decorative} />
}
