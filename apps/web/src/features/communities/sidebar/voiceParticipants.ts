/** The people that the sidebar lists under a voice channel. */
import type { VoiceParticipantEntry } from '@kelva/ui'
import { replaceEqualDeep } from '@tanstack/react-query'
import { useEffect, useRef } from 'react'
import { gateway } from '../../../core/gateway/gateway'
import { GatewayOp } from '../../../core/gateway/protocol'
import { useAfterConnect } from '../../../core/gateway/useReady'
import { type GatewayState, useGatewayStore } from '../../../core/realtime/store'
import type { Snowflake } from '../../../core/records'
import { isVoiceDeafened, isVoiceMuted, voicePeople } from '../../../core/voice/people'

const MEMBERS_A_REQUEST = 100
const NOBODY: readonly VoiceParticipantEntry[] = []

/** A selector for store hooks: in the order in which people came, the same list until something in it changes. */
export function participantsSelector(
  communityId: Snowflake,
  channelId: Snowflake,
): (state: GatewayState) => readonly VoiceParticipantEntry[] {
  let entries = NOBODY
  return (state) => {
    const states = state.voice[channelId]
    if (!states) return NOBODY
    const people = voicePeople(state, communityId, Object.keys(states))
    const next = Object.values(states).map((voice) => ({
      // Somebody who is not known yet still needs a key of their own.
      person: { ...people[voice.userId]!, id: voice.userId },
      speaking: false,
      muted: isVoiceMuted(voice),
      deafened: isVoiceDeafened(voice),
      live: voice.selfStream,
      me: voice.userId === state.me?.id,
    }))
    entries = next.length === 0 ? NOBODY : replaceEqualDeep(entries, next)
    return entries
  }
}

function unknownParticipants(state: GatewayState, communityId: Snowflake): Snowflake[] {
  const members = state.members[communityId]
  const ownId = state.me?.id
  const unknown: Snowflake[] = []
  for (const channelId in state.voice) {
    if (state.channels[channelId]?.communityId !== communityId) continue
    for (const userId in state.voice[channelId]) if (userId !== ownId && !members?.[userId]) unknown.push(userId)
  }
  return unknown
}

/** Asks for the member records of people in voice, whose nicknames the list needs. Each is asked for once a connection. */
export function useVoiceParticipantMembers(communityId: Snowflake): void {
  const requested = useRef(new Set<string>())
  const request = (state: GatewayState) => {
    const missing = unknownParticipants(state, communityId).filter(
      (id) => !requested.current.has(`${communityId}:${id}`),
    )
    for (const id of missing) requested.current.add(`${communityId}:${id}`)
    for (let start = 0; start < missing.length; start += MEMBERS_A_REQUEST) {
      const userIds = missing.slice(start, start + MEMBERS_A_REQUEST)
      gateway.send(GatewayOp.REQUEST_MEMBERS, { communityId, userIds, limit: MEMBERS_A_REQUEST })
    }
  }
  useAfterConnect(() => {
    requested.current.clear()
    request(useGatewayStore.getState())
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: `request` reads nothing else that changes.
  useEffect(() => {
    request(useGatewayStore.getState())
    return useGatewayStore.subscribe((state, previous) => {
      if (state.voice !== previous.voice || state.communities[communityId] !== previous.communities[communityId]) {
        request(state)
      }
    })
  }, [communityId])
}
