/** Entering voice rooms, and starting, accepting and declining calls in conversations. */

import type { Snowflake } from '@kelva/contract/records'
import { loadFeatureService } from '../frame/featureServices'
import { useGatewayStore } from '../realtime/store'
import { ApiError, api, path } from '../server/api'
import { emitVoiceNotice } from '../voice/notices'
import { openDm } from './conversations'

/** Enters a voice room, or says why it cannot be entered. */
export function joinVoiceChannel(channelId: Snowflake): void {
  loadFeatureService('voice').then(
    ({ joinVoice }) => joinVoice(channelId),
    (error) => emitVoiceNotice({ kind: 'join-error', channelId, error }),
  )
}

/** Rings a conversation, or joins the call that runs there; reports its failures itself. */
export async function startCall(channelId: Snowflake, options: { video?: boolean } = {}): Promise<void> {
  const voice = await loadFeatureService('voice')
  await voice.startCall(channelId, options)
}

/** Calls a person and resolves with the conversation in which it rings. */
export async function callUser(userId: Snowflake, options: { video?: boolean } = {}): Promise<Snowflake> {
  const { id } = await openDm(userId)
  const voice = await loadFeatureService('voice')
  // The conversation opens while it rings; a call that fails tells so itself.
  void voice.startCall(id, options)
  return id
}

/** Informs the server that the user accepts the call; false when it is already over. */
export async function answerCall(channelId: Snowflake): Promise<boolean> {
  try {
    await api.post(path`/channels/${channelId}/call/accept`)
    return true
  } catch (error) {
    // Joining the room answers the call as well, so any other refusal need not keep the user out.
    return error instanceof ApiError && error.status !== 404
  }
}

/** Joins a ringing call, after `onAnswered`; false when it is already over. */
export async function acceptCall(channelId: Snowflake, onAnswered = () => {}): Promise<boolean> {
  const { beginWish, joinVoice } = await loadFeatureService('voice')
  const isWanted = beginWish()
  if (!(await answerCall(channelId))) return false
  if (isWanted()) {
    onAnswered()
    await joinVoice(channelId)
  } else declineIfAwaited(channelId)
  return true
}

/**
 * For a call that was accepted or started but is not joined: somebody who has called only this person would wait on, and
 * those who are called would be rung by nobody.
 */
export function declineIfAwaited(channelId: Snowflake): void {
  const { calls, me, privateChannels } = useGatewayStore.getState()
  const call = calls[channelId]
  if (!call || call.answeredAt) return
  const isOwn = call.startedBy === me?.id
  if (isOwn ? call.voiceStates.length === 0 : privateChannels[channelId]?.type === 'DM') void declineCall(channelId)
}

export async function declineCall(channelId: Snowflake): Promise<void> {
  try {
    await api.post(path`/channels/${channelId}/call/decline`)
  } catch {
    // The ringing ends by itself.
  }
}
