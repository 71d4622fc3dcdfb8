import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { useGatewayStore } from '../../core/realtime/store'
import { selectPersonView } from '../../core/realtime/views'
import type { User } from '../../core/records'

/** How the people of an arena record are drawn now: with their newest names, pictures and presence. */
export function useArenaPeople(users: readonly User[]): PersonView[] {
  const known = useGatewayStore((state) => state.users)
  const presences = useGatewayStore((state) => state.presences)
  return useMemo(
    () => users.map((user) => selectPersonView({ presences }, known[user.id] ?? user)),
    [users, known, presences],
  )
}
