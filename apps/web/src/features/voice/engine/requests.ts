/** The engine's calls to the server, and what it last heard of its own place there. */

import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../../core/account/session'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, isPassing } from '../../../core/server/api'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { isRecordingAcknowledged, useVoiceSessionStore } from '../../../core/voice/session'
import type { OwnVoiceState, VoiceConnection, VoiceControllerDeps } from './parts'
import { isUnanswered } from './refusals'

/** A call that hangs would keep every later one waiting. */
const ANSWER_LIMIT_MS = 15_000
const REPORT_RETRY_MS = 3_000
/** What is told in one request: a refused picture must not take the word about the microphone with it. */
const REPORTS = [['selfMute', 'selfDeaf'], ['selfVideo'], ['selfStream']] as const

/** What the others in the room are to see of the user. */
function ownVoiceState(): OwnVoiceState {
  const { micOff, deafened } = useVoiceSelfStore.getState()
  const { cameraOn, sharing } = useVoiceSessionStore.getState()
  return { selfMute: micOff || deafened, selfDeaf: deafened, selfVideo: cameraOn, selfStream: sharing }
}

export class VoiceRequests {
  /** The connection that the server made last, until it is left or the server ends it. */
  place: Pick<VoiceConnection, 'connectionId' | 'channelId'> | null = null
  private joinsInFlight = 0
  private isPlaceUnknown = false
  private lastCall: Promise<unknown> = Promise.resolve()
  /** What the server knows of the own voice state; what it may or may not have heard is missing. */
  private reported: Partial<OwnVoiceState> = {}
  private isReporting = false
  private reportTimer: ReturnType<typeof setTimeout> | undefined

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
    const { selfMute, selfDeaf } = ownVoiceState()
    this.joinsInFlight += 1
    try {
      const answer = await this.post<VoiceConnection>('/voice/join', {
        channelId,
        selfMute,
        selfDeaf,
        recordingAck: recording && isRecordingAcknowledged(recording.id) ? recording.id : undefined,
        companion: this.deps.nativeVoice ? true : undefined,
      })
      this.place = { connectionId: answer.connectionId, channelId: answer.channelId }
      this.reported = { selfMute, selfDeaf, selfVideo: false, selfStream: false }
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

  /**
   * Tells the server what it does not know yet of the own voice state. One report at a time, so that a quick change back
   * and forth cannot arrive the wrong way round; one that fails is made up for.
   */
  async report(): Promise<void> {
    if (this.isReporting) return
    clearTimeout(this.reportTimer)
    this.isReporting = true
    for (let news = this.news(); news; news = this.news()) {
      // A join in between begins another record: what the others see then is what the join has said.
      const { reported } = this
      for (const [field] of news) delete reported[field]
      const state = Object.fromEntries(news)
      try {
        await this.limited((signal) => this.deps.api.patch('/voice/state', state, { signal }))
      } catch (error) {
        // What is refused now may be asked again at the next occasion.
        if (isPassing(error)) this.reportTimer = setTimeout(() => this.report(), REPORT_RETRY_MS)
        break
      }
      Object.assign(reported, state)
    }
    this.isReporting = false
  }

  private news() {
    if (!this.place) return undefined
    const own = ownVoiceState()
    const isNews = (fields: (typeof REPORTS)[number]) => fields.some((field) => own[field] !== this.reported[field])
    return REPORTS.find(isNews)?.map((field) => [field, own[field]] as const)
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
