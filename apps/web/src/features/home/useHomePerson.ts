/*
 * Joins a person from the page's data with what the gateway store knows, and renders again when
 * either changes.
 */
import type { User, UserPresence } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { freshUser } from '../../core/people/conversations'
import { toPersonView } from '../../core/people/relationships'
import { useGatewayStore } from '../../core/realtime/store'

/** A person from the page's data, with their current name, picture and presence. */
export function useHomePerson(user: User | null | undefined, presence?: UserPresence | null): PersonView {
  const fresh = useGatewayStore((state) => user && freshUser(state.users, user))
  const live = useGatewayStore((state) => (user ? state.presences[user.id] : undefined))
  // The live presence wins; the one passed in serves only while the store has none for this
  // person.
  return useMemo(() => toPersonView(fresh, live ?? presence), [fresh, live, presence])
}
