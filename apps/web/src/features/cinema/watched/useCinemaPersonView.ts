import type { CinemaUser } from '@kelva/contract/cinema'
import type { PersonView } from '@kelva/ui/views'
import { useCallback } from 'react'
import { freshUser } from '../../../core/people/conversations'
import { useGatewayStore } from '../../../core/realtime/store'
import { selectPersonView } from '../../../core/realtime/views'

/** For components that show many people of the cinema. For one person there is `usePerson`, which follows only them. */
export function useCinemaPersonView(): (user: CinemaUser) => PersonView {
  const users = useGatewayStore((state) => state.users)
  const presences = useGatewayStore((state) => state.presences)
  return useCallback((user) => selectPersonView({ presences }, freshUser(users, user)), [users, presences])
}
