/**
 * The user's one voice connection. The server gives a place in a channel, the connection; its media room comes and goes
 * with the network. The session's state is always derived from these two, and from a join that waits for its answer.
 */

import type { Snowflake } from '@kelva/contract/records'
import { DEFAULT_VOICE_PREFS } from '@kelva/contract/userSettings'
import type { VoiceGrants, VoiceServerUpdate } from '@kelva/contract/voice'
import { DisconnectReason, type Room } from 'livekit-client'
import { useSessionStore } from '../../../core/account/session'
import type { NativeVoiceState } from '../../../core/host/nativeBridge'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, isPassing } from '../../../core/server/api'
import { callPlace } from '../../../core/voice/callTarget'
import { emitVoiceNotice } from '../../../core/voice/notices'
import { useLocalMuteStore, useVoiceSelfStore } from '../../../core/voice/self'
import {
  patchVoiceSession,
  resetVoiceSession,
  useVoiceSessionStore,
  type VoiceSession,
} from '../../../core/voice/session'
import { type Companion, createCompanion, isEndedByServer } from './companion'
import { createMicrophone } from './microphone'
import type {
  Microphone,
  RemoteAudio,
  Video,
  VoiceConnection,
  VoiceController,
  VoiceControllerDeps,
  VoiceEngine,
} from './parts'
import { isUnanswered, isVoiceDown, recordingToAccept, reportJoinError } from './refusals'
import { createRemoteAudio } from './remoteAudio'
import { VoiceRequests } from './requests'
import { RoomConnection } from './roomConnection'
import { createVideo } from './video'
import { wait } from './waiting'

/** While the phone carries the voice, the page tries again in this interval to get the pictures. */
const COMPANION_RETRY_MS = 15_000
const TOKEN_RETRY_MS = 15_000
/** Tokens are renewed this long before they expire, but never sooner than the shortest wait. */
const TOKEN_RESERVE_MS = 60_000
const SHORTEST_TOKEN_WAIT_MS = 5_000
/** Longer timers than this would fire at once. */
const LONGEST_TIMER_MS = 2 ** 31 - 1
/** The gateway usually reports why the server ended a connection, but a little after the media server reports it. */
const SERVER_END_GRACE_MS = 2_000

const ENDED_BY_SERVER: readonly (DisconnectReason | undefined)[] = [
  DisconnectReason.DUPLICATE_IDENTITY,
  DisconnectReason.PARTICIPANT_REMOVED,
  DisconnectReason.ROOM_DELETED,
]

/** The session's state of a room before any of its events. */
const NOTHING_YET = {
  cameraOn: false,
  sharing: false,
  media: {},
  viewers: {},
  watching: null,
  leftStreams: {},
  cameraIssue: null,
  ping: null,
  link: null,
  quality: 'good',
  highPing: false,
  packetLoss: false,
  qualityReasons: [],
} satisfies Partial<VoiceSession>

type Timer = ReturnType<typeof setTimeout> | undefined

export class Engine implements VoiceController, VoiceEngine {
  connection: VoiceConnection | null = null

  readonly microphone: Microphone
  readonly remoteAudio: RemoteAudio
  readonly video: Video
  private readonly companion: Companion
  private readonly media: RoomConnection
  private readonly requests: VoiceRequests
  private readonly subscriptions: readonly (() => void)[]

  /** Counts attempts to connect and leaves; code that waited with an older number stops. */
  private generation = 0
  /** The attempt whose join waits for its answer. Until then only that join decides where the user goes. */
  private joining: number | null = null
  /** The connection whose room could not be reached; the user was told and can try again. */
  private gaveUpOn: string | null = null
  /** The last event about a connection that is unknown here: the answer to its join may still be on its way. */
  private earlyUpdate: VoiceServerUpdate | null = null
  private renewalTimer: Timer
  private serverEndTimer: Timer

  constructor(readonly deps: VoiceControllerDeps) {
    this.requests = new VoiceRequests(deps)
    this.microphone = createMicrophone(this)
    this.remoteAudio = createRemoteAudio(this)
    this.video = createVideo(this)
    this.companion = createCompanion(this)
    this.media = new RoomConnection(this, this.companion, {
      stateChanged: () => this.onRoomChanged(),
      lost: (reason) => this.onRoomLost(reason),
    })
    this.subscriptions = [
      deps.onEvents({
        VOICE_SERVER_UPDATE: (update) => this.onServerUpdate(update),
        READY: () => this.onReady(),
        RESUMED: () => this.reportState(),
        VOICE_STATE_UPDATE: ({ userId, channelId }) => {
          if (!channelId && userId !== this.selfUserId) this.microphone.forgetSpeaker(userId)
        },
      }),
      deps.nativeVoice?.onState((state) => this.onNativeState(state)) ?? (() => {}),
      useVoiceSelfStore.subscribe((self, previous) => {
        if (self.micOff !== previous.micOff || self.deafened !== previous.deafened) this.microphone.applySelf()
      }),
      useGatewayStore.subscribe(({ settings }, { settings: previous }) => {
        if (settings?.voice === previous?.voice && settings?.keybinds === previous?.keybinds) return
        const former = previous?.voice ?? DEFAULT_VOICE_PREFS
        for (const part of [this.microphone, this.remoteAudio, this.video]) part.applySettings(former)
      }),
      useGatewayStore.subscribe(({ privateChannels }, { privateChannels: previous }) => {
        const id = this.connection?.channelId
        if (id && previous[id]?.type === 'GROUP_DM' && !privateChannels[id]) this.hangUp()
      }),
      useLocalMuteStore.subscribe(() => this.remoteAudio.applyVolumes()),
    ]
  }

  get room(): Room | null {
    return this.media.room
  }

  get usesNativeVoice(): boolean {
    return this.deps.nativeVoice !== null && this.connection?.companion !== undefined
  }

  get selfUserId(): Snowflake | null {
    return useSessionStore.getState().me?.id ?? useGatewayStore.getState().me?.id ?? null
  }

  // ── Actions of the user ─────────────────────────────────────────────────────────────────────────────────────────

  async join(channelId: Snowflake): Promise<void> {
    const session = useVoiceSessionStore.getState()
    if (session.channelId === channelId && session.status !== 'idle' && session.status !== 'failed') return
    const attempt = this.begin()
    this.joining = attempt
    // A running room stays open until the answer arrives.
    patchVoiceSession({ ...callPlace(channelId), status: 'joining', unreachable: null })
    try {
      await this.requests.inTurn(async () => {
        if (!this.isCurrent(attempt)) return
        const connection = await this.requests.join(channelId)
        if (this.isCurrent(attempt)) this.enter(connection)
      })
    } catch (error) {
      if (this.isCurrent(attempt)) this.onJoinFailed(channelId, error)
      return
    }
    await this.connect(attempt)
  }

  async leave(): Promise<void> {
    const { connection } = this
    const wasActive = connection !== null || useVoiceSessionStore.getState().status !== 'idle'
    this.begin()
    this.teardown()
    if (wasActive) this.deps.sounds.play('leave')
    await this.requests.leave(connection?.connectionId)
  }

  async retry(): Promise<void> {
    const { status, channelId } = useVoiceSessionStore.getState()
    // The notice with this button may be older than the present connection.
    if (status === 'joining' || status === 'connected') return
    if (this.connection) await this.reconnect('connecting')
    else if (channelId) await this.join(channelId)
  }

  leaveOnUnload(apiOrigin: string): void {
    if (this.connection) this.requests.leaveOnUnload(apiOrigin, this.connection.connectionId)
    // The browser may restore the page later, so older attempts must stop.
    this.begin()
    this.teardown()
  }

  setCamera: Video['setCamera'] = (on) => this.video.setCamera(on)
  setScreenShare: Video['setScreenShare'] = (on, options) => this.video.setScreenShare(on, options)
  setShareQuality: Video['setShareQuality'] = (resolution, fps) => this.video.setShareQuality(resolution, fps)
  setShareContentHint: Video['setShareContentHint'] = (hint) => this.video.setShareContentHint(hint)
  watch: Video['watch'] = (userId, left) => this.video.watch(userId, left)
  setStreamPrefs: Video['setStreamPrefs'] = (userId, prefs) => this.video.setStreamPrefs(userId, prefs)
  setStreamMuted: Video['setStreamMuted'] = (muted) => this.video.setStreamMuted(muted)
  attachVideo: Video['attach'] = (userId, source, element) => this.video.attach(userId, source, element)
  setExternalPushToTalk = (active: boolean) => this.microphone.setExternalPushToTalk(active)
  resumeAudio = () => this.remoteAudio.resume()

  destroy(): void {
    this.begin()
    this.teardown()
    for (const unsubscribe of this.subscriptions) unsubscribe()
    this.microphone.destroy()
    this.remoteAudio.destroy()
  }

  // ── For the parts of the engine ─────────────────────────────────────────────────────────────────────────────────

  reportState(): void {
    if (this.connection) void this.requests.report()
  }

  syncNative(): void {
    this.companion.sync()
  }

  // ── Attempts ──────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Starts an attempt or an end; everything that waits for an older one stops. */
  private begin(): number {
    this.generation += 1
    return this.generation
  }

  private isCurrent(attempt: number): boolean {
    return attempt === this.generation
  }

  private get isJoining(): boolean {
    return this.joining === this.generation
  }

  /** Whether the phone's own connection carries the voice at the moment. */
  private get nativeStands(): boolean {
    return this.companion.standsFor(this.connection)
  }

  /** The state of the connection, whatever a join shows meanwhile. */
  private get status(): VoiceSession['status'] {
    if (this.gaveUpOn && this.isOurs(this.gaveUpOn)) return 'failed'
    const isHeard = this.usesNativeVoice ? this.nativeStands : this.media.isConnected
    return isHeard ? 'connected' : 'reconnecting'
  }

  private showStatus(status = this.status): void {
    if (!this.isJoining) patchVoiceSession({ status })
  }

  // ── Joining ───────────────────────────────────────────────────────────────────────────────────────────────────────

  private enter(connection: VoiceConnection): void {
    this.closeRoom()
    this.joining = null
    this.connection = connection
    patchVoiceSession({
      ...callPlace(connection.channelId, connection.communityId),
      status: 'connecting',
      connectionId: connection.connectionId,
      e2ee: connection.e2ee.enabled,
      grants: grantsOf(connection),
      available: true,
      ...NOTHING_YET,
    })
    this.reportState()
    this.renewLater()
    this.microphone.syncPushToTalk()
    if (this.earlyUpdate) this.onServerUpdate(this.earlyUpdate)
  }

  private onJoinFailed(channelId: Snowflake, error: unknown): void {
    this.joining = null
    if (this.connection) this.returnTo(this.connection, error)
    else this.teardown()
    reportJoinError(channelId, error)
  }

  /** A join has failed: the user stays in the earlier room, or returns to it. */
  private returnTo(connection: VoiceConnection, error: unknown): void {
    patchVoiceSession({ ...callPlace(connection.channelId, connection.communityId), status: this.status })
    const { place } = this.requests
    if (place?.connectionId !== connection.connectionId) {
      // An interrupted join has removed the user from the room.
      if (place) this.closeRoom()
      this.showStatus()
      void this.rejoin()
    } else if (this.status !== 'failed' && !(this.media.isUp && this.nativeStands === this.usesNativeVoice)) {
      void (this.nativeStands ? this.recover() : this.reconnect())
    } else if (isUnanswered(error)) {
      // The server may have moved the user although its answer was lost; it then refuses the token.
      void this.refreshToken()
    }
  }

  // ── The media room ────────────────────────────────────────────────────────────────────────────────────────────────

  /** With `pageOnly` the phone's connection still carries the voice, and only the pictures are missing. */
  private async connect(attempt: number, pageOnly = false): Promise<void> {
    const outcome = await this.media.connect(() => this.isCurrent(attempt))
    if (outcome === 'unencrypted') this.giveUp('e2ee-error')
    if (outcome !== 'unreachable') return
    const isHeard = () => pageOnly && this.isCurrent(attempt) && this.nativeStands
    if (!isHeard()) {
      this.giveUp('connect-failed')
      return
    }
    await wait(COMPANION_RETRY_MS)
    if (isHeard() && !this.room) await this.connect(attempt, true)
  }

  private giveUp(kind: 'connect-failed' | 'e2ee-error' | 'unreachable'): void {
    this.closeRoom()
    this.gaveUpOn = this.connection?.connectionId ?? null
    this.showStatus()
    emitVoiceNotice({ kind, channelId: this.connection?.channelId ?? null })
  }

  private onRoomChanged(): void {
    this.showStatus()
    // If the server has taken the place away, the room would try to reconnect without success.
    if (this.media.isAway && !this.isJoining) void this.refreshToken()
  }

  private onRoomLost(reason: DisconnectReason | undefined): void {
    const isEnded =
      ENDED_BY_SERVER.includes(reason) &&
      this.media.connectionId === this.connection?.connectionId &&
      !this.requests.isUnsettled
    this.endRoom()
    // The answer to the join handles the rest.
    if (!this.connection || this.isJoining) return
    this.showStatus()
    if (isEnded) this.awaitServerEnd(() => this.room !== null)
    else void this.recover()
  }

  /** Waits a moment for the gateway to report why the server ended the connection. */
  private awaitServerEnd(isBack: () => boolean): void {
    const ended = this.connection?.connectionId
    clearTimeout(this.serverEndTimer)
    this.serverEndTimer = setTimeout(() => {
      this.serverEndTimer = undefined
      if (ended && this.isOurs(ended) && !isBack()) this.drop('left')
    }, SERVER_END_GRACE_MS)
  }

  private async reconnect(status: 'connecting' | 'reconnecting' = 'reconnecting'): Promise<void> {
    this.closeRoom()
    this.gaveUpOn = null
    patchVoiceSession({ status })
    await this.recover()
  }

  /** Opens a lost room again. If the phone still carries the voice, only the pictures are missing. */
  private async recover(): Promise<void> {
    const attempt = this.begin()
    const pageOnly = this.nativeStands
    if ((await this.refreshToken(true)) && this.isCurrent(attempt)) await this.connect(attempt, pageOnly)
  }

  // ── The connection on the server ────────────────────────────────────────────────────────────────────────────────

  private renewLater(delayMs?: number): void {
    if (!this.connection) return
    const untilDue = this.media.isAway ? 0 : Date.parse(this.connection.expiresAt) - Date.now() - TOKEN_RESERVE_MS
    const delay = delayMs ?? Math.min(LONGEST_TIMER_MS, Math.max(SHORTEST_TOKEN_WAIT_MS, untilDue || 0))
    this.schedule(() => this.refreshToken(), delay)
  }

  private schedule(run: () => Promise<unknown>, delayMs: number): void {
    clearTimeout(this.renewalTimer)
    this.renewalTimer = setTimeout(() => void run(), delayMs)
  }

  /** Returns whether a reconnection may continue; the caller still has to check that its attempt is current. */
  private async refreshToken(isReconnecting = false): Promise<boolean> {
    const { connection } = this
    if (!connection) return false
    try {
      const answer = await this.requests.renew(connection.channelId)
      if (this.isOurs(connection.connectionId)) this.renew(answer)
      return this.connection !== null
    } catch (error) {
      if (!this.isOurs(connection.connectionId)) return this.connection !== null
      const status = error instanceof ApiError ? error.status : 0
      if (status === 409) await this.rejoin()
      else if (status === 403 || status === 404) this.drop('permissions')
      else {
        this.renewLater(TOKEN_RETRY_MS)
        return isReconnecting
      }
      return false
    }
  }

  /** The server has lost the user's place: requests it again and keeps a running room. */
  private async rejoin(): Promise<void> {
    const { connection } = this
    // The media server has already reported the end of the connection.
    if (!connection || this.serverEndTimer) return
    if (this.isTakenElsewhere) {
      this.drop('replaced')
      return
    }
    let isRenewed = false
    try {
      await this.requests.inTurn(async () => {
        if (!this.isOurs(connection.connectionId)) return
        const answer = await this.requests.join(connection.channelId)
        isRenewed = this.isOurs(connection.connectionId)
        if (isRenewed) this.renew(answer)
      })
    } catch (error) {
      if (this.isOurs(connection.connectionId)) this.onRejoinFailed(connection, error)
      return
    }
    if (!isRenewed || this.isJoining || (this.room && !this.media.isAway)) return
    const attempt = this.begin()
    this.closeRoom()
    patchVoiceSession({ status: 'connecting' })
    await this.connect(attempt)
  }

  private onRejoinFailed({ channelId }: VoiceConnection, error: unknown): void {
    if (this.isJoining) {
      // If the user comes back from there, the place is requested again.
      this.requests.place = null
    } else if (isVoiceDown(error)) {
      this.giveUp('unreachable')
    } else if (isPassing(error)) {
      this.schedule(() => this.rejoin(), TOKEN_RETRY_MS)
    } else if (recordingToAccept(error)) {
      this.end()
      reportJoinError(channelId, error)
    } else {
      this.drop('permissions')
    }
  }

  /** Whether another device has joined another room for the user, and this page missed the event. */
  private get isTakenElsewhere(): boolean {
    const { selfUserId, requests } = this
    if (!selfUserId || requests.isUnsettled) return false
    const own = [this.connection?.channelId, requests.place?.channelId]
    const { voice } = useGatewayStore.getState()
    const channelId = Object.keys(voice).find((id) => voice[id]?.[selfUserId])
    return channelId !== undefined && !own.includes(channelId)
  }

  private isOurs(connectionId: string): boolean {
    return this.connection?.connectionId === connectionId
  }

  /** Takes a newer record of the user's present connection. */
  private renew(connection: VoiceConnection): void {
    const previous = this.connection
    // Only a join requests the companion's token; a renewed connection keeps the old one.
    this.connection = { ...connection, companion: connection.companion ?? previous?.companion }
    const grants = grantsOf(connection)
    const { connectionId, e2ee } = connection
    patchVoiceSession({ connectionId, grants, e2ee: e2ee.enabled })
    this.reportState()
    this.renewLater()
    if (this.media.isUp && (e2ee.enabled !== previous?.e2ee.enabled || e2ee.key !== previous.e2ee.key)) {
      // A running room would keep its old key, and nobody could hear each other.
      if (this.isJoining) this.closeRoom()
      else void this.reconnect()
      return
    }
    if (!grants.canSpeak) this.microphone.unpublish()
    else if (!previous?.grants.canSpeak && this.media.isUp) void this.microphone.publish()
    this.video.applyGrants()
    this.microphone.updateGate()
    this.microphone.syncPushToTalk()
  }

  private onServerUpdate(update: VoiceServerUpdate): void {
    const isOurs = this.isOurs(update.connectionId)
    this.earlyUpdate = isOurs ? null : update
    if (update.kind === 'refresh') {
      if (isOurs) void this.refreshToken(true)
    } else if (update.kind === 'move') {
      if (!isOurs) return
      emitVoiceNotice({ kind: 'moved', channelId: update.channelId, by: update.by?.name })
      void this.join(update.channelId)
      if (!this.isJoining) return
      // Whatever the result of the join: the user cannot return to a room that they were removed from.
      this.connection = null
      this.closeRoom()
    } else {
      // This page's own join has replaced the connection.
      if (this.requests.isUnsettled && (update.reason === 'moved' || update.reason === 'replaced')) return
      if (this.requests.place?.connectionId === update.connectionId) this.requests.place = null
      if (isOurs) this.drop(update.reason)
    }
  }

  private onReady(): void {
    const { connection, selfUserId } = this
    if (!connection || !selfUserId) return
    if (useGatewayStore.getState().voice[connection.channelId]?.[selfUserId]) this.reportState()
    else void this.rejoin()
  }

  // ── The phone's own connection ────────────────────────────────────────────────────────────────────────────────────

  private onNativeState(state: NativeVoiceState): void {
    if (!this.nativeStands) return
    if (state.state === 'reconnecting') this.showStatus('reconnecting')
    else if (state.state === 'connected') {
      if (this.media.isUp) this.showStatus('connected')
    } else if (state.state === 'disconnected') {
      this.companion.forget()
      if (this.isJoining) return
      patchVoiceSession({ status: 'reconnecting' })
      if (isEndedByServer(state)) this.awaitServerEnd(() => this.nativeStands)
      else void this.reconnect()
    }
  }

  // ── Ending ────────────────────────────────────────────────────────────────────────────────────────────────────────

  /** Gives up the connection, because the server has ended it. */
  private drop(reason: string): void {
    const channelId = this.connection?.channelId ?? null
    if (this.end()) emitVoiceNotice({ kind: 'disconnected', reason, channelId })
  }

  /** Leaves the call of a group that the user has left, whether or not the server has ended the connection. */
  private hangUp(): void {
    if (this.isJoining) this.end()
    else void this.leave()
  }

  /** Returns whether the user was in the connection; while they join another one, its end does not matter. */
  private end(): boolean {
    const { connection, requests } = this
    if (connection && requests.place?.connectionId === connection.connectionId) requests.place = null
    if (this.isJoining) {
      this.connection = null
      this.closeRoom()
      return false
    }
    this.begin()
    this.teardown()
    this.deps.sounds.play('leave')
    return true
  }

  private teardown(): void {
    this.connection = null
    this.joining = null
    clearTimeout(this.renewalTimer)
    this.closeRoom()
    this.microphone.syncPushToTalk()
    resetVoiceSession()
  }

  /** Ends all sound and pictures; the connection record stays. */
  private closeRoom(): void {
    this.companion.disconnect()
    this.endRoom()
  }

  private endRoom(): void {
    clearTimeout(this.serverEndTimer)
    this.serverEndTimer = undefined
    this.media.close()
  }
}

/** Rooms allow voice activity unless they say otherwise. */
const grantsOf = ({ grants }: VoiceConnection): VoiceGrants => ({ voiceActivity: true, ...grants })
