import type { UserProfile } from '@kelva/contract/profiles'
import type { RelationshipType, User, UserPresence } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { type CSSProperties, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'
import { cosmeticClasses, profileAccentStyle } from '../profileLook'
import { shownCustomStatus, useKnownUser } from '../useProfileCard'
import '../../../core/people/cosmetics.css'

export interface PagePerson {
  user: User
  view: PersonView
  presence: UserPresence
  customStatus: string | null
  isSelf: boolean
  isDeactivated: boolean
  relation: RelationshipType | null
  /** The classes of the cosmetics that the person wears. */
  className: string | undefined
  style: CSSProperties | undefined
}

/** The present data of a profile page's person; the realtime state is newer than the profile. */
export function usePagePerson(profile: UserProfile): PagePerson {
  const { id } = profile.user
  const user = useKnownUser(id) ?? profile.user
  const isSelf = useGatewayStore((state) => state.me?.id === id)
  const presence = useGatewayStore((state) => state.presences[id]) ?? profile.presence
  // Once it is loaded, the realtime state knows all relationships of the reader.
  const relation = useGatewayStore(({ me, relationships }) =>
    me ? (relationships[id]?.type ?? null) : profile.relationship,
  )
  const view = useMemo(() => selectPersonView({ presences: { [id]: presence } }, user), [id, presence, user])
  return {
    user,
    view,
    presence,
    customStatus: shownCustomStatus(presence, isSelf ? user.customStatus : profile.customStatus),
    isSelf,
    isDeactivated: !isSelf && Boolean(user.deactivated || profile.user.deactivated),
    relation: isSelf ? null : relation,
    className: cosmeticClasses(profile.cosmetics),
    style: profileAccentStyle(profile.accentColor ?? user.accentColor),
  }
}
