/** The engine's calls to the server, and what it last heard of its own place there. */

import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../../core/account/session'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError } from '../../../core/server/api'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { isRecordingAcknowledged } from '../../../core/voice/session'
import type { OwnVoiceState, VoiceConnection, VoiceControllerDeps } from './parts'
import { isUnanswered } from './refusals'

/** A call that hangs would keep every later one waiting. */
const ANSWER_LIMIT_MS = 15_000

const ownVoiceState = () => {
  const { micOff, deafened } = useVoiceSelfStore.getState()
  return { selfMute: micOff || deafened, selfDeaf: deafened }
}

export class VoiceRequests {
  /** The connection that the server made last, until it is left or the server ends it. */
  place: Pick<VoiceConnection, 'connectionId' | 'channelId'> | null = null
  private joinsInFlight = 0
  private isPlaceUnknown = false
  private lastCall: Promise<unknown> = Promise.resolve()
  private unreported: OwnVoiceState = {}
  private isReporting = false

  constructor(private readonly deps: VoiceControllerDeps) {}

  /** Whether a join of this page may just now be taking the user out of the connection they had. */
  get isUnsettled(): boolean {
    return this.joinsInFlight > 0 || this.isPlaceUnknown
  }

  /** Joins and leaves follow one another: a leave names the connection that the join before it has made. */
  inTurn<Answer>(run: () => Promise<Answer>): Promise<Answer> {
    const answer = this.lastCall.then(run)
    this.lastCall = answer.catch(() => {})
    return answer
  }

  async join(channelId: Snowflake): Promise<VoiceConnection> {
    const recording = useGatewayStore.getState().recordings[channelId]
    const own = ownVoiceState()
    this.joinsInFlight += 1
    try {
      const answer = await this.post<VoiceConnection>('/voice/join', {
        channelId,
        ...own,
        recordingAck: recording && isRecordingAcknowledged(recording.id) ? recording.id : undefined,
        companion: this.deps.nativeVoice ? true : undefined,
      })
      this.place = { connectionId: answer.connectionId, channelId: answer.channelId }
      const now = ownVoiceState()
      if (now.selfMute !== own.selfMute || now.selfDeaf !== own.selfDeaf) this.report(now)
      this.isPlaceUnknown = false
      return answer
    } catch (error) {
      this.isPlaceUnknown = isUnanswered(error)
      throw error
    } finally {
      this.joinsInFlight -= 1
    }
  }

  async renew(channelId: Snowflake): Promise<VoiceConnection> {
    const answer = await this.post<VoiceConnection>('/voice/token', { channelId })
    this.isPlaceUnknown = false
    return answer
  }

  /** Leaves what the calls before this one have made, or else the given connection. */
  leave(connectionId: string | undefined): Promise<void> {
    this.unreported = {}
    return this.inTurn(async () => {
      const left = this.place?.connectionId ?? connectionId
      this.place = null
      // Without an answer the server still sees that the media connection has gone.
      if (left) await this.post('/voice/leave', { connectionId: left }).catch(() => {})
    })
  }

  /** A request that outlives the page. */
  leaveOnUnload(apiOrigin: string, connectionId: string): void {
    const { accessToken } = useSessionStore.getState()
    if (!accessToken) return
    fetch(`${apiOrigin}/api/v1/voice/leave`, {
      method: 'POST',
      keepalive: true,
      credentials: 'include',
      headers: { authorization: `Bearer ${accessToken}`, 'content-type': 'application/json' },
      body: JSON.stringify({ connectionId }),
    }).catch(() => {})
  }

  /** One report at a time, so that a quick change back and forth cannot arrive the wrong way round. */
  report(state: OwnVoiceState): void {
    this.unreported = { ...this.unreported, ...state }
    if (!this.isReporting) void this.sendReports()
  }

  private async sendReports(): Promise<void> {
    this.isReporting = true
    while (Object.keys(this.unreported).length > 0) {
      const state = this.unreported
      this.unreported = {}
      await this.limited((signal) => this.deps.api.patch('/voice/state', state, { signal })).catch(() => {})
    }
    this.isReporting = false
  }

  private post<Answer>(path: string, body: object): Promise<Answer> {
    return this.limited((signal) => this.deps.api.post<Answer>(path, body, { signal }))
  }

  private async limited<Answer>(send: (signal: AbortSignal) => Promise<Answer>): Promise<Answer> {
    const abort = new AbortController()
    const timer = setTimeout(() => abort.abort(), ANSWER_LIMIT_MS)
    try {
      return await send(abort.signal)
    } catch (error) {
      throw abort.signal.aborted ? new ApiError(0, 'NETWORK', '') : error
    } finally {
      clearTimeout(timer)
    }
  }
}
