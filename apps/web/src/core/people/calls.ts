/** Starting, accepting and declining calls in conversations. */

import { loadFeatureService } from '../frame/featureServices'
import type { Snowflake } from '../records'
import { ApiError, api, path } from '../server/api'
import { openDm } from './conversations'

/** Calls a person and resolves with the conversation in which it rings. */
export async function callUser(userId: Snowflake, options: { video?: boolean } = {}): Promise<Snowflake> {
  const { id } = await openDm(userId)
  const { startCall } = await loadFeatureService('voice')
  // The conversation opens while it rings; a call that fails tells so itself.
  void startCall(id, options)
  return id
}

/** Joins a ringing call; false when it is already over. */
export async function acceptCall(channelId: Snowflake): Promise<boolean> {
  try {
    await api.post(path`/channels/${channelId}/call/accept`)
  } catch (error) {
    if (error instanceof ApiError && error.status === 404) return false
    // Joining the room answers the call as well, so any other failure need not keep the user out.
  }
  const { joinVoice } = await loadFeatureService('voice')
  await joinVoice(channelId)
  return true
}

export async function declineCall(channelId: Snowflake): Promise<void> {
  try {
    await api.post(path`/channels/${channelId}/call/decline`)
  } catch {
    // The ringing ends by itself.
  }
}
