/** The people of a voice room or call, the same in every list that shows them. */

import type { PrivateCall, Snowflake, VoiceState } from '@kelva/contract/records'
import type { PersonView } from '@kelva/ui/views'
import { replaceEqualDeep } from '@tanstack/react-query'
import { useMemo, useState } from 'react'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { selectPersonView, selectRoleColor } from '../realtime/views'
import { useVoiceSelfStore, type VoiceSelfState } from './self'
import { useVoiceSessionStore } from './session'

export const isVoiceMuted = ({ selfMute, serverMute }: VoiceState): boolean => selfMute || serverMute
export const isVoiceDeafened = ({ selfDeaf, serverDeaf }: VoiceState): boolean => selfDeaf || serverDeaf

/** The user's own microphone and headphones, where this page is in the room; null for other rooms and other people. */
export function useOwnSound(channelId: Snowflake, isOwn = true): VoiceSelfState | null {
  const isHere = useVoiceSessionStore(
    (session) => isOwn && session.channelId === channelId && session.connectionId !== null,
  )
  return useVoiceSelfStore((self) => (isHere ? self : null))
}

/** A voice state as it is now: the server may not know yet what the user has just switched. */
export const withOwnSound = (state: VoiceState, own: VoiceSelfState | null): VoiceState =>
  own ? { ...state, selfMute: own.micOff, selfDeaf: own.deafened } : state

const compareTexts = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

/** The voice states of a channel, in the order in which people came. */
export function orderVoiceStates(states: Readonly<Record<Snowflake, VoiceState>> | undefined): VoiceState[] {
  return Object.values(states ?? {}).sort(
    (a, b) => compareTexts(a.joinedAt, b.joinedAt) || compareTexts(a.userId, b.userId),
  )
}

export function useVoiceParticipants(channelId: Snowflake | null): VoiceState[] {
  const states = useGatewayStore((state) => (channelId ? state.voice[channelId] : undefined))
  return useMemo(() => orderVoiceStates(states), [states])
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

/** The same people, kept up to date. Unchanged people keep the same record. */
export function useVoicePeople(
  communityId: Snowflake | null,
  userIds: readonly Snowflake[],
): Record<Snowflake, PersonView> {
  const [select] = useState(peopleSelector)
  const ids = userIds.join(',')
  return useGatewayStore((state) => select(state, communityId, ids))
}

function peopleSelector() {
  let seen: readonly unknown[] = []
  let people: Record<Snowflake, PersonView> = {}
  return (state: GatewayState, communityId: Snowflake | null, ids: string) => {
    const { users, presences, roles } = state
    const members = communityId && state.members[communityId]
    const own = communityId && state.communities[communityId]?.member
    const sources = [communityId, ids, users, presences, roles, members, own]
    if (sources.some((source, index) => source !== seen[index])) {
      seen = sources
      people = replaceEqualDeep(people, voicePeople(state, communityId, ids ? ids.split(',') : []))
    }
    return people
  }
}

/** Whether there is something to see in a call: it was started with video, or somebody's camera is on. */
export function callHasVideo(call: Pick<PrivateCall, 'video'>, states: Readonly<Record<Snowflake, VoiceState>> = {}) {
  return Boolean(call.video) || Object.values(states).some(({ selfVideo }) => selfVideo)
}

/** Since when somebody shares the screen, in ms. */
export function streamStartTime(state: VoiceState | undefined, fallback?: number): number | null {
  const startedAt = state?.selfStream && state.streamStartedAt ? Date.parse(state.streamStartedAt) : Number.NaN
  return Number.isNaN(startedAt) ? (fallback ?? null) : startedAt
}
