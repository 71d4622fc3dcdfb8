/** The people of a voice room or call, the same in every list that shows them. */
import type { PersonView } from '@kelva/ui/views'
import type { GatewayState } from '../realtime/store'
import { selectPersonView, selectRoleColor } from '../realtime/views'
import type { Snowflake, VoiceState } from '../records'

export const isVoiceMuted = ({ selfMute, serverMute }: VoiceState): boolean => selfMute || serverMute
export const isVoiceDeafened = ({ selfDeaf, serverDeaf }: VoiceState): boolean => selfDeaf || serverDeaf

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The voice states of a channel, whoever came first standing first. */
export function orderVoiceStates(states: Readonly<Record<Snowflake, VoiceState>> | undefined): VoiceState[] {
  return Object.values(states ?? {}).sort(
    (a, b) => compareTexts(a.joinedAt, b.joinedAt) || compareTexts(a.userId, b.userId),
  )
}

/** The people behind voice states by identifier, with the name, picture and colour that they have in the community. */
export function voicePeople(
  state: Pick<GatewayState, 'members' | 'communities' | 'users' | 'presences' | 'roles'>,
  communityId: Snowflake | null,
  userIds: readonly Snowflake[],
): Record<Snowflake, PersonView> {
  const members = communityId ? state.members[communityId] : undefined
  const own = communityId ? state.communities[communityId]?.member : undefined
  const people: Record<Snowflake, PersonView> = {}
  for (const id of userIds) {
    const member = members?.[id] ?? (own?.user.id === id ? own : undefined)
    const person = selectPersonView(state, state.users[id] ?? member?.user, {
      nickname: member?.nickname,
      roleColor: communityId && member ? selectRoleColor(state, communityId, member.roleIds) : null,
    })
    people[id] = member?.avatarUrl
      ? { ...person, avatar: { src: member.avatarUrl, art: person.avatar?.art ?? null } }
      : person
  }
  return people
}
