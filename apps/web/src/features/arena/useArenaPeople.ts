import type { User } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useMemo } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useGatewayStore } from '../../core/realtime/store'
import { selectPersonView } from '../../core/realtime/views'

/** The people of an arena record with their newest names, pictures and presence. */
export function useArenaPeople(users: readonly User[]): PersonView[] {
  const newest = useGatewayStore(useShallow((state) => users.map((user) => state.users[user.id] ?? user)))
  const presences = useGatewayStore(useShallow((state) => users.map(({ id }) => state.presences[id])))
  return useMemo(
    () =>
      newest.map((user, index) => {
        const presence = presences[index]
        return selectPersonView({ presences: presence ? { [user.id]: presence } : {} }, user)
      }),
    [newest, presences],
  )
}
