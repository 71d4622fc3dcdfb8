import type { User } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { useGatewayStore } from '../realtime/store'
import { selectPersonView } from '../realtime/views'
import { freshUser } from './conversations'

/** A person in the form of lists and headers, updated by the realtime state. */
export function usePerson(user: User | null | undefined): PersonView {
  // For the signed-in user the session has the newest record.
  const fresh = useGatewayStore((state) => user && (user.id === state.me?.id ? user : freshUser(state.users, user)))
  const presence = useGatewayStore((state) => (user ? state.presences[user.id] : undefined))
  return useMemo(
    () => selectPersonView({ presences: presence ? { [presence.userId]: presence } : {} }, fresh),
    [fresh, presence],
  )
}
