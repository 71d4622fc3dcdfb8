/** The data that the page of a room reads from the stores. */

import { hasPermission, PERMISSION_FLAGS } from '@kelva/contract/permissions'
import type { Channel, LiveRecording, Snowflake, VoiceState } from '@kelva/contract/records'
import { useMemo } from 'react'
import { selectChannelPermissions } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { usePlatformConfig } from '../../../core/server/platformConfig'
import { useVoiceParticipants } from '../../../core/voice/people'
import { selectMedia, useVoiceSessionStore } from '../../../core/voice/session'
import { featuredStream } from '../streamRules'
import { inRoomOrder, showsStreams } from './tileList'

const {
  CONNECT,
  CREATE_INVITE,
  HOST_CINEMA,
  MANAGE_CHANNELS,
  MOVE_MEMBERS,
  MUTE_MEMBERS,
  RECORD_VOICE,
  REQUEST_TO_SPEAK,
} = PERMISSION_FLAGS

type RoomPermissions = ReturnType<typeof useRoomPermissions>

/** The user's permissions in the room. */
export function useRoomPermissions(channelId: Snowflake) {
  const mask = useGatewayStore((state) => selectChannelPermissions(state, channelId))
  // After joining, the server's own grants count.
  const isStageModerator = useVoiceSessionStore((session) =>
    session.channelId === channelId ? session.grants?.stageModerator : undefined,
  )
  const may = (...flags: bigint[]) => flags.every((flag) => hasPermission(mask, flag))
  return {
    connect: may(CONNECT),
    invite: may(CREATE_INVITE),
    hostCinema: may(HOST_CINEMA),
    manage: may(MANAGE_CHANNELS),
    moveMembers: may(MOVE_MEMBERS),
    record: may(RECORD_VOICE),
    requestToSpeak: may(REQUEST_TO_SPEAK),
    moderateStage: isStageModerator ?? (may(MANAGE_CHANNELS) || may(MUTE_MEMBERS, MOVE_MEMBERS)),
  }
}

/** The user's rights over recordings of the room. A running one can be stopped even if new ones are not allowed. */
export function useRecordingRights(may: RoomPermissions, recording: LiveRecording | undefined) {
  const isOffered = usePlatformConfig(({ features }) => features.recording)
  const isOwn = useGatewayStore(({ me }) => recording?.startedBy != null && recording.startedBy.id === me?.id)
  return {
    canRecord: isOffered && may.record,
    canList: isOffered && (may.record || may.manage),
    canStop: isOwn || may.record || may.manage,
  }
}

/**
 * The people in the room, in the order in which they came. `states` includes the user even before the server has
 * reported their join, so that their tile appears right after the click.
 */
export function useRoomStates({ id: channelId, communityId, type }: Channel, here: boolean) {
  const participants = useVoiceParticipants(channelId)
  const meId = useGatewayStore((state) => state.me?.id)
  const isComing = useVoiceSessionStore(({ status }) => here && (status === 'joining' || status === 'connecting'))
  const states = useMemo<readonly VoiceState[]>(() => {
    if (!meId || !isComing || type === 'STAGE' || participants.some(({ userId }) => userId === meId))
      return participants
    const silent = { selfMute: false, serverMute: false, selfDeaf: false, serverDeaf: false }
    const own = { ...silent, userId: meId, channelId, communityId, selfVideo: false, selfStream: false, joinedAt: '' }
    return [...participants, own]
  }, [participants, meId, isComing, type, channelId, communityId])
  return { participants, states }
}

/** The person whose stream has the bar below the room. */
export function useFeaturedStream(
  states: readonly VoiceState[],
  meId: Snowflake | null,
  here: boolean,
): Snowflake | null {
  return useVoiceSessionStore((session) => {
    if (!here || !showsStreams(session)) return null
    const sharers = states.filter(({ userId }) => selectMedia(userId)(session).screen)
    return featuredStream(
      inRoomOrder(sharers, meId).map(({ userId }) => userId),
      session.watching,
    )
  })
}
