/**
 * The phone's native voice connection. Where there is one, it carries the voice under the user's own identity, and the
 * page joins the same room only to show pictures.
 */

import type { Snowflake } from '@kelva/contract/records'
import { ConnectionState } from 'livekit-client'
import { MICROPHONE_DENIED_MARKER, type NativeVoiceState } from '../../../core/host/nativeBridge'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { useVoiceSelfStore } from '../../../core/voice/self'
import type { VoiceConnection, VoiceEngine } from './parts'
import { withTimeLimit } from './waiting'

/** One connection of the native side, from the call that opens it until it is told to hang up. */
interface NativeConnection {
  /** A rejoin creates a new connection record, but the room stays. */
  readonly channelId: Snowflake
  stands: boolean
}

export interface Companion {
  standsFor(connection: VoiceConnection | null): boolean
  /** Connects the native side, or fails within the time limit and leaves nothing open. */
  connect(connection: VoiceConnection, limitMs: number): Promise<void>
  /** Hangs up, also while the native side is still connecting. */
  disconnect(): void
  /** Sends changes of microphone, deafening and volumes to the native side. */
  sync(): void
  /** Called when the native side reports that its connection has ended. */
  forget(): void
}

export function createCompanion(engine: VoiceEngine): Companion {
  const native = engine.deps.nativeVoice
  let current: NativeConnection | null = null
  let sent: { microphone?: boolean; deafened?: boolean; volumes?: string } = {}
  let lastCall: Promise<unknown> = Promise.resolve()

  /** Connecting and hanging up run one after another, so that the end of a cancelled attempt cannot end a newer one. */
  function inTurn<Answer>(run: () => Promise<Answer>): Promise<Answer> {
    const answer = lastCall.then(run)
    lastCall = answer.catch(() => {})
    return answer
  }

  function forget(): void {
    current = null
    sent = {}
  }

  function disconnect(): void {
    if (!native || !current) return
    forget()
    void inTurn(() => native.disconnect())
  }

  async function setMicrophone(enabled: boolean): Promise<void> {
    sent.microphone = enabled
    try {
      await native?.setMicrophone(enabled)
    } catch (error) {
      // The state is unknown now, so the next change sends it again.
      sent.microphone = undefined
      if (!enabled || !String((error as Error | null)?.message).includes(MICROPHONE_DENIED_MARKER)) return
      useVoiceSelfStore.getState().setMicOff(true)
      emitVoiceNotice({ kind: 'mic-denied' })
    }
  }

  function sync(): void {
    if (!native || !current?.stands) return
    const { transmitting } = engine.microphone
    if (sent.microphone !== transmitting) void setMicrophone(transmitting)

    const { deafened } = useVoiceSelfStore.getState()
    if (sent.deafened !== deafened) {
      sent.deafened = deafened
      native.setDeafened(deafened).catch(() => {})
    }

    // Without its own room the page knows no participants, and people muted by the user would be heard again.
    if (engine.room?.state !== ConnectionState.Connected) return
    const gains = engine.remoteAudio.gains()
    const volumes = JSON.stringify(gains)
    if (sent.volumes !== volumes) {
      sent.volumes = volumes
      native.setVolumes(gains).catch(() => {})
    }
  }

  return {
    standsFor: (connection) => current?.stands === true && current.channelId === connection?.channelId,

    async connect(connection, limitMs) {
      if (!native) return
      disconnect()
      const attempt: NativeConnection = { channelId: connection.channelId, stands: false }
      current = attempt
      const { url, token, e2ee, grants } = connection
      const connecting = inTurn(async () => {
        // A newer attempt began while this one waited.
        if (current !== attempt) return
        const microphone = engine.microphone.transmitting
        const { deafened } = useVoiceSelfStore.getState()
        sent = { microphone, deafened }
        const e2eeKey = e2ee.enabled ? (e2ee.key ?? null) : null
        await native.connect({ url, token, e2eeKey, publish: grants.canSpeak, microphone, deafened })
      })
      try {
        await withTimeLimit(connecting, limitMs)
      } catch (error) {
        if (current === attempt) disconnect()
        throw error
      }
      if (current !== attempt) return
      attempt.stands = true
      // The user may have muted meanwhile.
      sync()
    },

    disconnect,
    sync,
    forget,
  }
}

/** Whether the server has ended the native connection, and not a network failure. */
export const isEndedByServer = ({ reason }: NativeVoiceState): boolean =>
  reason === 'removed' || reason === 'duplicate' || reason === 'roomDeleted'
