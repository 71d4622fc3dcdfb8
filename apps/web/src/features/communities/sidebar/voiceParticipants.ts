/** The people that the sidebar lists under a voice channel. */

import type { Snowflake } from '@kelva/contract/records'
import type { VoiceParticipantEntry } from '@kelva/ui'
import { replaceEqualDeep } from '@tanstack/react-query'
import type { GatewayState } from '../../../core/realtime/store'
import { isVoiceDeafened, isVoiceMuted, voicePeople } from '../../../core/voice/people'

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
