/**
 * The one realtime connection of a browser. Tabs elect a leader through a Web Lock; the leader holds the socket and
 * relays what arrives, the others follow and send through it.
 */

import {
  GatewayCloseCode,
  type GatewayConnectionState,
  type GatewayFrame,
  GatewayOp,
  type GatewayTabMessage,
  type IdentifyPayload,
  type ResumePayload,
} from '@kelva/contract/protocol'
import type { ReadyPayload, Snowflake } from '@kelva/contract/records'
import { CLIENT_PLATFORM, GATEWAY_URL } from '../host/config'
import { refreshFailureReason, refreshSession } from '../server/api'
import { readJson } from '../server/readJson'
import { retryPause } from '../server/retryPause'

const CHANNEL_NAME = 'kelva-gateway'
const LEADER_LOCK = 'kelva-gateway-leader'
const CLIENT_VERSION = '0.1.0'
const DEFAULT_HEARTBEAT_MS = 41_250
/** Browsers wait for minutes for a server that accepts a connection and says nothing. */
const GREETING_MS = 15_000
/** Retries that still count as a short interruption. */
const QUIET_RETRIES = 2
const INVALID_SESSION_DELAY_MS = { min: 300, max: 1000 }

export interface GatewayHooks {
  getToken(): string | null
  /** The signed-in user, so that a tab takes nothing from a leader that is still signed in as somebody else. */
  getUserId?(): Snowflake | null
  onSessionExpired(): void
  /** The local state as a READY payload for a new tab, or null. */
  snapshot(): ReadyPayload | null
  onState(state: GatewayConnectionState): void
  /** Frames that are no dispatches, among them the answers to heartbeats. */
  onRaw?(op: number, data: unknown): void
  onDispatch(event: string, data: unknown): void
}

type Timer = ReturnType<typeof setTimeout>

export class GatewayClient {
  private readonly h: GatewayHooks
  private ws: WebSocket | null = null
  /** The server has greeted the socket and waits for the client to identify itself. */
  private greeted = false
  /** The last sequence number seen in any frame. */
  private seq = 0
  private sessionId: string | null = null
  private heartbeatTimer: Timer | null = null
  private awaitingAck = false
  /** Reconnections since the last success. */
  private attempts = 0
  private reconnectTimer: Timer | null = null
  private stopped = true
  private state: GatewayConnectionState = 'idle'
  /** The state when the network was lost, for a connection that survives the loss. */
  private stateBeforeOffline: GatewayConnectionState = 'idle'
  private leader = false
  private bc: BroadcastChannel | null = null
  private releaseLock: (() => void) | null = null
  private lastReady: ReadyPayload | null = null
  /** Counts the starts: a lock or a refresh that an earlier start asked for must not act on a later one. */
  private run = 0
  /** Whether this tab, as a follower, has the state that the leader's events build on. */
  private following = false
  /** A `hello` of this tab waits for its answer; snapshots for other tabs are none of our business. */
  private awaitingSnapshot = false

  /** How many tabs show the members of each community; the server knows one subscription for all of them. */
  private readonly memberViews = new Map<Snowflake, number>()

  private readonly onOnline = () => this.handleOnline()
  private readonly onOffline = () => this.setState('offline')

  constructor(hooks: GatewayHooks) {
    this.h = hooks
  }

  /** Whether this tab holds the connection. */
  get isLeader(): boolean {
    return this.leader
  }

  start(): void {
    if (!this.stopped) return
    this.stopped = false
    const run = ++this.run
    addEventListener('online', this.onOnline)
    addEventListener('offline', this.onOffline)
    if (typeof BroadcastChannel === 'undefined' || !navigator.locks) {
      this.becomeLeader()
      return
    }

    this.bc = new BroadcastChannel(CHANNEL_NAME)
    this.bc.onmessage = (event: MessageEvent<GatewayTabMessage>) => this.onTabMessage(event.data)
    this.greet()
    // The lock may come late, and the handshake takes time, so the socket opens early; a needless one is closed again.
    if (navigator.onLine) this.open()
    const isCurrent = () => !this.stopped && this.run === run
    navigator.locks
      .request(LEADER_LOCK, () => {
        if (!isCurrent()) return
        const released = new Promise<void>((resolve) => {
          this.releaseLock = resolve
        })
        this.becomeLeader()
        return released
      })
      // Browsers that refuse locks in this context leave every tab to itself.
      .catch((error) => {
        if (this.leader) throw error
        if (isCurrent()) this.becomeLeader()
      })
  }

  /** Asks the leading tab for its state. A tab that does not know its person yet cannot tell whose state that is. */
  greet(): void {
    const userId = this.h.getUserId?.()
    if (this.stopped || this.leader || this.following || userId === null) return
    this.awaitingSnapshot = true
    this.post({ kind: 'hello', userId })
  }

  stop(): void {
    this.stopped = true
    removeEventListener('online', this.onOnline)
    removeEventListener('offline', this.onOffline)
    this.clearTimers()
    this.closeSocket(GatewayCloseCode.NORMAL, 'logout')
    this.sessionId = null
    this.seq = 0
    this.attempts = 0
    // Otherwise the next user's tabs would be greeted with this user's data.
    this.lastReady = null
    this.following = false
    this.awaitingSnapshot = false
    this.bc?.close()
    this.bc = null
    this.releaseLock?.()
    this.releaseLock = null
    this.leader = false
    this.setState('idle')
  }

  /** Sends an operation if the connection is open. Nothing is kept for later: send again after READY or RESUMED. */
  send(op: number, d: unknown): void {
    if (this.leader) this.perform(op, d)
    else if (this.following) this.post({ kind: 'op', op, d })
  }

  /** Connects again without waiting for the next attempt; a tab that follows has the leader do it. */
  retry(): void {
    if (!this.leader) {
      this.post({ kind: 'retry' })
      return
    }
    this.attempts = 0
    if (this.ws) this.drop('manual retry')
    else this.connect()
  }

  private becomeLeader(): void {
    this.leader = true
    this.following = false
    this.awaitingSnapshot = false
    this.connect()
  }

  private connect(): void {
    if (this.stopped) return
    if (!navigator.onLine) {
      // A socket from before the lock was granted must not outlive the loss.
      this.closeSocket(GatewayCloseCode.RECONNECT, 'offline')
      this.clearTimers()
      this.setState('offline')
      return
    }
    this.setState(this.sessionId ? 'reconnecting' : 'connecting')
    if (!this.ws) this.open()
    else if (this.greeted) void this.authenticate()
  }

  private open(): void {
    this.clearTimers()
    this.greeted = false
    const ws = new WebSocket(`${GATEWAY_URL}?v=1&encoding=json`)
    this.ws = ws
    // A socket that was given up may still speak; only the current one is heard.
    ws.onmessage = ({ data }) => {
      if (this.ws === ws) void this.onFrame(parseFrame(data))
    }
    ws.onclose = ({ code }) => {
      if (this.ws === ws) void this.onClose(code)
    }
    // The heartbeat that follows the greeting takes its place.
    this.heartbeatTimer = setTimeout(() => this.drop('no greeting'), GREETING_MS)
  }

  private async onFrame(frame: GatewayFrame | null): Promise<void> {
    if (!frame) return
    if (typeof frame.s === 'number') this.seq = frame.s
    switch (frame.op) {
      case GatewayOp.HELLO:
        this.startHeartbeat(
          (frame.d as { heartbeatInterval?: number } | null)?.heartbeatInterval ?? DEFAULT_HEARTBEAT_MS,
        )
        this.greeted = true
        return this.leader ? this.authenticate() : undefined
      case GatewayOp.HEARTBEAT_ACK:
        this.awaitingAck = false
        return this.onRaw(frame)
      case GatewayOp.HEARTBEAT:
        return this.write(GatewayOp.HEARTBEAT, this.seq)
      case GatewayOp.RECONNECT:
        return this.drop('server requested reconnect')
      case GatewayOp.INVALID_SESSION:
        return this.dropInvalidSession()
      case GatewayOp.CINEMA:
        return this.onRaw(frame)
      case GatewayOp.DISPATCH:
        return this.onDispatch(frame.t ?? '', frame.d)
    }
  }

  private onRaw({ op, d }: GatewayFrame): void {
    this.post({ kind: 'raw', op, d })
    this.h.onRaw?.(op, d)
  }

  private async authenticate(): Promise<void> {
    const { ws } = this
    let token = this.h.getToken()
    if (!token) {
      token = (await refreshSession())?.accessToken ?? null
      if (this.ws !== ws) return
    }
    if (token) {
      if (this.sessionId) {
        const resume: ResumePayload = { token, sessionId: this.sessionId, seq: this.seq }
        return this.write(GatewayOp.RESUME, resume)
      }
      const identify: IdentifyPayload = {
        token,
        properties: { platform: CLIENT_PLATFORM, client_version: CLIENT_VERSION },
        presence: { idle: false },
      }
      return this.write(GatewayOp.IDENTIFY, identify)
    }
    if (refreshFailureReason === 'unauthorized') this.expire()
    else this.drop('no token')
  }

  private onDispatch(event: string, data: unknown): void {
    if (event === 'READY') {
      this.lastReady = data as ReadyPayload
      this.sessionId = this.lastReady.sessionId
    }
    if (event === 'READY' || event === 'RESUMED') {
      this.attempts = 0
      // Components that show members request them again now.
      this.memberViews.clear()
      this.setState('connected')
    }
    // The other tabs first: an error in one of our listeners must not cost them the event.
    this.post({ kind: 'dispatch', t: event, d: data })
    this.h.onDispatch(event, data)
  }

  private dropInvalidSession(): void {
    const { ws } = this
    const { min, max } = INVALID_SESSION_DELAY_MS
    this.forgetSession()
    setTimeout(
      () => {
        if (this.ws === ws && ws) this.drop('invalid session')
      },
      min + Math.random() * (max - min),
    )
  }

  /**
   * The server is there, but has forgotten the session: the pauses that grew while it was away begin anew. Only once, so
   * that a server that refuses new sessions too is asked ever more rarely.
   */
  private forgetSession(): void {
    if (this.sessionId) this.attempts = 0
    this.sessionId = null
    this.seq = 0
  }

  private startHeartbeat(interval: number): void {
    const beat = () => {
      if (this.awaitingAck) return this.drop('heartbeat timeout')
      this.awaitingAck = true
      this.write(GatewayOp.HEARTBEAT, this.seq)
      this.heartbeatTimer = setTimeout(beat, interval)
    }
    this.awaitingAck = false
    if (this.heartbeatTimer) clearTimeout(this.heartbeatTimer)
    // At a random moment, so that the clients of a restarted server do not beat in step.
    this.heartbeatTimer = setTimeout(beat, interval * Math.random())
  }

  /** Closes the socket and connects again. On a dead network its own close event may take minutes. */
  private drop(reason: string): void {
    this.closeSocket(GatewayCloseCode.RECONNECT, reason)
    void this.onClose(GatewayCloseCode.RECONNECT)
  }

  private closeSocket(code: number, reason: string): void {
    const { ws } = this
    this.ws = null
    ws?.close(code, reason)
  }

  private async onClose(code: number): Promise<void> {
    this.ws = null
    this.clearTimers()
    if (this.stopped || !this.leader) return
    if (code === GatewayCloseCode.AUTHENTICATION_FAILED || code === GatewayCloseCode.SESSION_LOST) this.forgetSession()
    if (code === GatewayCloseCode.AUTHENTICATION_FAILED) {
      const { run } = this
      const session = await refreshSession()
      if (this.stopped || this.run !== run) return
      if (!session && refreshFailureReason === 'unauthorized') return this.expire()
    }
    this.scheduleReconnect()
  }

  private scheduleReconnect(): void {
    if (this.stopped || this.ws) return
    if (!navigator.onLine) {
      this.setState('offline')
      return
    }
    this.attempts += 1
    this.setState(this.attempts <= QUIET_RETRIES ? 'reconnecting' : 'disconnected')
    if (this.reconnectTimer) clearTimeout(this.reconnectTimer)
    this.reconnectTimer = setTimeout(() => this.connect(), retryPause(this.attempts))
  }

  /** The session cannot be renewed: signing out follows, which stops the client. */
  private expire(): void {
    this.closeSocket(GatewayCloseCode.NORMAL, 'session expired')
    this.clearTimers()
    this.setState('disconnected')
    this.h.onSessionExpired()
  }

  private handleOnline(): void {
    if (this.leader && !this.ws) {
      this.attempts = 0
      this.connect()
    } else if (this.state === 'offline') {
      // The socket outlived the loss; nothing else would ever end this state.
      this.setState(this.stateBeforeOffline)
    }
  }

  private clearTimers(): void {
    if (this.heartbeatTimer) clearTimeout(this.heartbeatTimer)
    if (this.reconnectTimer) clearTimeout(this.reconnectTimer)
    this.heartbeatTimer = null
    this.reconnectTimer = null
  }

  private setState(state: GatewayConnectionState): void {
    if (state === this.state) return
    this.setStateFollower(state)
    if (this.leader) this.post({ kind: 'state', state })
  }

  private setStateFollower(state: GatewayConnectionState): void {
    if (state === 'offline' && this.state !== 'offline') this.stateBeforeOffline = this.state
    this.state = state
    this.h.onState(state)
  }

  private onTabMessage(message: GatewayTabMessage): void {
    if (this.leader) {
      if (message.kind === 'op') this.perform(message.op, message.d)
      if (message.kind === 'retry') this.retry()
      if (message.kind === 'hello') {
        // Somebody else has signed in there. The browser now holds their session, and renewing finds that out.
        if (message.userId && message.userId !== this.h.getUserId?.()) return void refreshSession()
        const ready = this.h.snapshot() ?? this.lastReady
        if (ready) this.post({ kind: 'snapshot', ready, state: this.state })
      }
      return
    }
    switch (message.kind) {
      case 'snapshot':
        if (this.awaitingSnapshot && this.follow(message.ready)) this.setStateFollower(message.state)
        return
      case 'dispatch':
        if (message.t === 'READY') this.follow(message.d as ReadyPayload)
        // Whatever happened before this tab's first state is part of that state.
        else if (this.following) this.h.onDispatch(message.t, message.d)
        return
      case 'state':
        this.setStateFollower(message.state)
        return
      case 'raw':
        if (this.following) this.h.onRaw?.(message.op, message.d)
    }
  }

  /** Takes the complete state from the leading tab, unless it belongs to another account. */
  private follow(ready: ReadyPayload): boolean {
    this.closeSocket(GatewayCloseCode.NORMAL, 'another tab leads')
    this.clearTimers()
    this.following = !this.h.getUserId || this.h.getUserId() === ready.user.id
    if (!this.following) return false
    this.awaitingSnapshot = false
    this.h.onDispatch('READY', ready)
    return true
  }

  /** Writes an operation of any tab, but ends a subscription only when no other tab needs it. */
  private perform(op: number, d: unknown): void {
    if (op === GatewayOp.SUBSCRIBE_CHANNEL_VIEW) {
      const { communityId, memberList } = d as { communityId: Snowflake; memberList: boolean }
      const views = (this.memberViews.get(communityId) ?? 0) + (memberList ? 1 : -1)
      this.memberViews.set(communityId, Math.max(0, views))
      if (!memberList && views > 0) return
    }
    this.write(op, op === GatewayOp.HEARTBEAT ? this.seq : d)
  }

  private write(op: number, d: unknown): void {
    if (this.ws?.readyState === WebSocket.OPEN) this.ws.send(JSON.stringify({ op, d }))
  }

  private post(message: GatewayTabMessage): void {
    this.bc?.postMessage(message)
  }
}

/** A frame that cannot be read is skipped: closing the connection for it would bring the same frame again. */
function parseFrame(text: unknown): GatewayFrame | null {
  try {
    return readJson(String(text))
  } catch {
    return null
  }
}
