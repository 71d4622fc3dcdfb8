import type { User, UserPresence } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { freshUser } from '../../core/people/conversations'
import { toPersonView } from '../../core/people/relationships'
import { useGatewayStore } from '../../core/realtime/store'

/** Somebody from the page's answer, with their name, picture and presence as they are by now. */
export function useHomePerson(user: User | null | undefined, presence?: UserPresence | null): PersonView {
  const fresh = useGatewayStore((state) => user && freshUser(state.users, user))
  const live = useGatewayStore((state) => (user ? state.presences[user.id] : undefined))
  return useMemo(() => toPersonView(fresh, live ?? presence), [fresh, live, presence])
}
