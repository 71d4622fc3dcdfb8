/** The engine's requests to the server, and the last known state of the user's place there. */

import type { Snowflake } from '@kelva/contract/records'
import { useSessionStore } from '../../../core/account/session'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, isPassing } from '../../../core/server/api'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { isRecordingAcknowledged, useVoiceSessionStore } from '../../../core/voice/session'
import type { OwnVoiceState, VoiceConnection, VoiceControllerDeps } from './parts'
import { isUnanswered } from './refusals'

/** A request that hangs would block every later one. */
const ANSWER_LIMIT_MS = 15_000
/** Others see a wrong state until the report arrives, so a dead connection is given up sooner. */
const REPORT_LIMIT_MS = 5_000
const REPORT_RETRY_MS = 3_000
/** The fields of each request: a refused picture must not prevent the report about the microphone. */
const REPORTS = [['selfMute', 'selfDeaf'], ['selfVideo'], ['selfStream']] as const
const NOTHING_ON: OwnVoiceState = { selfMute: false, selfDeaf: false, selfVideo: false, selfStream: false }

/** The state of the user that the others in the room see. */
function ownVoiceState(): OwnVoiceState {
  const { micOff, deafened } = useVoiceSelfStore.getState()
  const { cameraOn, sharing } = useVoiceSessionStore.getState()
  return { selfMute: micOff || deafened, selfDeaf: deafened, selfVideo: cameraOn, selfStream: sharing }
}

export class VoiceRequests {
  /** The connection that the server created last, until the user leaves it or the server ends it. */
  place: Pick<VoiceConnection, 'connectionId' | 'channelId'> | null = null
  private joinsInFlight = 0
  private isPlaceUnknown = false
  private lastCall: Promise<unknown> = Promise.resolve()
  /** The voice state that the server has received; fields of which that is uncertain are missing. */
  private reported: Partial<OwnVoiceState> = NOTHING_ON
  private isReporting = false
  private reportTimer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly deps: VoiceControllerDeps) {}

  /** Whether a running join of this page may already have ended the user's earlier connection. */
  get isUnsettled(): boolean {
    return this.joinsInFlight > 0 || this.isPlaceUnknown
  }

  /** Joins and leaves run one after another: a leave needs the id of the connection that the join before it created. */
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
      // A report that is still on its way may arrive after the join, so its fields remain uncertain.
      const joined = Object.entries({ ...NOTHING_ON, selfMute, selfDeaf })
      this.reported = Object.fromEntries(joined.filter(([field]) => field in this.reported))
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

  /** Leaves the connection that earlier requests have created, or else the given one. */
  leave(connectionId: string | undefined): Promise<void> {
    return this.inTurn(async () => {
      const left = this.place?.connectionId ?? connectionId
      this.place = null
      // Without an answer the server still notices the end of the media connection.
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
   * Reports changes of the user's voice state to the server. One report runs at a time, so that a quick change back and
   * forth arrives in the right order; a failed one is repeated.
   */
  async report(): Promise<void> {
    if (this.isReporting) return
    clearTimeout(this.reportTimer)
    this.isReporting = true
    for (let news = this.news(); news; news = this.news()) {
      // A join meanwhile replaces this record: the others then see the state that the join has sent.
      const { reported } = this
      for (const [field] of news) delete reported[field]
      const state = Object.fromEntries(news)
      try {
        await this.limited((signal) => this.deps.api.patch('/voice/state', state, { signal }), REPORT_LIMIT_MS)
      } catch (error) {
        if (isPassing(error)) {
          this.reportTimer = setTimeout(() => this.report(), REPORT_RETRY_MS)
          break
        }
        // A refused report is not repeated, and the others are sent all the same.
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

  private async limited<Answer>(
    send: (signal: AbortSignal) => Promise<Answer>,
    limitMs = ANSWER_LIMIT_MS,
  ): Promise<Answer> {
    const abort = new AbortController()
    const timer = setTimeout(() => abort.abort(), limitMs)
    try {
      return await send(abort.signal)
    } catch (error) {
      throw abort.signal.aborted ? new ApiError(0, 'NETWORK', '') : error
    } finally {
      clearTimeout(timer)
    }
  }
}
