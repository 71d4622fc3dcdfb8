/** The meaning of the server's refusals for a voice connection. */

import type { LiveRecording, Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { patchVoiceSession } from '../../../core/voice/session'

/** There was no answer, so it is unknown whether the server has carried out the request. */
export const isUnanswered = (error: unknown): boolean => error instanceof ApiError && error.code === 'NETWORK'

export const isVoiceDown = (error: unknown): boolean => error instanceof ApiError && error.status === 503

/** The recording that the user has to accept before they can join. */
export function recordingToAccept(error: unknown): LiveRecording | null {
  if (!(error instanceof ApiError) || error.status !== 409 || error.details?.reason !== 'recording_notice') return null
  return (error.details.recording as LiveRecording | undefined) ?? null
}

/** Tells the user why they could not join a room, or asks what has to be settled first. */
export function reportJoinError(channelId: Snowflake, error: unknown): void {
  const recording = recordingToAccept(error)
  if (recording) {
    const { communityId } = recording
    useGatewayStore
      .getState()
      .apply('VOICE_RECORDING_UPDATE', { communityId, channelId: recording.channelId, recording })
    patchVoiceSession({ recordingNotice: { channelId, recording } })
  } else if (isVoiceDown(error)) {
    patchVoiceSession({ unreachable: channelId, available: false })
    emitVoiceNotice({ kind: 'unreachable', channelId })
  } else if (isUnanswered(error)) {
    patchVoiceSession({ unreachable: channelId })
    emitVoiceNotice({ kind: 'unreachable', channelId })
  } else {
    const { message, code: reason } = error instanceof ApiError ? error : {}
    emitVoiceNotice({ kind: 'join-error', channelId, message, reason, error })
  }
}
