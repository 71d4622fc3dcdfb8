/** The people that the sidebar lists under a voice channel. */

import type { Snowflake } from '@kelva/contract/records'
import type { VoiceParticipantEntry } from '@kelva/ui'
import { replaceEqualDeep } from '@tanstack/react-query'
import type { GatewayState } from '../../../core/realtime/store'
import { isVoiceDeafened, isVoiceMuted, voicePeople, withOwnSound } from '../../../core/voice/people'
import type { VoiceSelfState } from '../../../core/voice/self'

const NOBODY: readonly VoiceParticipantEntry[] = []

/** A selector for store hooks: the people in the order in which they came. The same list until it changes. */
export function participantsSelector(
  communityId: Snowflake,
  channelId: Snowflake,
  ownSound: VoiceSelfState | null,
): (state: GatewayState) => readonly VoiceParticipantEntry[] {
  let entries = NOBODY
  return (state) => {
    const states = state.voice[channelId]
    if (!states) return NOBODY
    const people = voicePeople(state, communityId, Object.keys(states))
    const next = Object.values(states).map((voice) => {
      const { userId, selfStream: live } = voice
      const me = userId === state.me?.id
      const heard = withOwnSound(voice, me ? ownSound : null)
      return {
        // An unknown person still needs a key of their own.
        person: { ...people[userId]!, id: userId },
        speaking: false,
        muted: isVoiceMuted(heard),
        deafened: isVoiceDeafened(heard),
        live,
        me,
      }
    })
    entries = next.length === 0 ? NOBODY : replaceEqualDeep(entries, next)
    return entries
  }
}
