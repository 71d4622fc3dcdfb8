import type { ArenaCatalog, ArenaSession } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { useCallback, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useGatewayStore } from '../../../core/realtime/store'
import { useArenaCatalog } from '../api'
import { useArenaText } from '../arenaText'
import { useArenaPeople } from '../useArenaPeople'

interface TeamPeople {
  people: Record<Snowflake, PersonView>
  /** The name with what the person is in this team. */
  labels: Record<Snowflake, string>
}

export function useTeamPeople({ gameId, members }: Pick<ArenaSession, 'gameId' | 'members'>): TeamPeople {
  const { t, roleName } = useArenaText()
  const { t: voiceText } = useTranslation('voice')
  const meId = useGatewayStore((state) => state.me?.id)
  const selectRoles = useCallback(({ games }: ArenaCatalog) => games.find(({ id }) => id === gameId)?.roles, [gameId])
  const { data: roles } = useArenaCatalog(selectRoles)
  const users = useMemo(() => members.map(({ user }) => user), [members])
  const views = useArenaPeople(users)
  return useMemo(() => {
    const team: TeamPeople = { people: {}, labels: {} }
    members.forEach(({ user: { id }, guest, left, roleId }, index) => {
      const person = views[index]!
      const name = id === meId ? voiceText('room.you', { name: person.name }) : person.name
      const part = guest ? t('session.guest') : left ? t('session.left') : roleName(roles && { roles }, roleId)
      team.people[id] = person
      team.labels[id] = part ? `${name} · ${part}` : name
    })
    return team
  }, [members, views, meId, roles, roleName, t, voiceText])
}
