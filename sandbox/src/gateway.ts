/** The realtime side: one session a browser, numbered frames, and a memory of them for sessions that resume. */
import { randomUUID } from 'node:crypto'
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import { GatewayCloseCode, type GatewayFrame, GatewayOp } from '@kelva/contract/protocol'
import type { ReadyPayload, Snowflake } from '@kelva/contract/records'
import type { WebSocket } from 'ws'

/** How long a session without a socket waits for its client to come back. */
const RESUME_WINDOW_MS = 120_000
/** A reload must not look like leaving: people stay online this long after their last socket was closed. */
const OFFLINE_AFTER_MS = 1500
const REMEMBERED_FRAMES = 1000

/** The data of an event, the same for everybody or made for each person; a person without data gets no event. */
export type EventData<Name extends GatewayEventName> =
  GatewayEvents[Name] | ((userId: Snowflake) => GatewayEvents[Name] | undefined)

export interface GatewaySession {
  id: string
  userId: Snowflake
  signInId: string
  seq: number
  sent: GatewayFrame[]
  socket: WebSocket | null
  idle: boolean
  /** Neither sends nor answers, as behind a dead network. */
  silent: boolean
  /** Runs for a short time after its last socket has closed. */
  leaving?: ReturnType<typeof setTimeout>
  forget?: ReturnType<typeof setTimeout>
}

export interface GatewayHooks {
  /** The person and sign-in behind an access token, or null. */
  authenticate(token: unknown): { userId: Snowflake; signInId: string } | null
  ready(session: GatewaySession): ReadyPayload
  /** An operation that is neither a heartbeat nor part of connecting. */
  operation(session: GatewaySession, op: number, data: unknown): void
  presenceChanged(userId: Snowflake): void
  received(session: GatewaySession | null, op: number, data: unknown): void
}

export class Gateway {
  readonly sessions = new Map<string, GatewaySession>()
  private readonly sockets = new Set<WebSocket>()
  private readonly timers = new Set<ReturnType<typeof setTimeout>>()

  constructor(
    private readonly hooks: GatewayHooks,
    private readonly heartbeatInterval: number,
  ) {}

  /** Stays true during a reload, just as others are not told of it. */
  isConnected(userId: Snowflake): boolean {
    return this.sessionsOf(userId).some((session) => session.socket || session.leaving)
  }

  sessionsOf(userId: Snowflake): GatewaySession[] {
    return [...this.sessions.values()].filter((session) => session.userId === userId)
  }

  /** Sends an event to every session of these people. */
  send<Name extends GatewayEventName>(userIds: Iterable<Snowflake>, t: Name, data: EventData<Name>) {
    for (const userId of new Set(userIds)) {
      const sessions = this.sessionsOf(userId)
      if (!sessions.length) continue
      const d = typeof data === 'function' ? data(userId) : data
      if (d !== undefined) for (const session of sessions) this.dispatch(session, t, d)
    }
  }

  accept(socket: WebSocket) {
    let session: GatewaySession | null = null
    this.sockets.add(socket)
    write(socket, { op: GatewayOp.HELLO, d: { heartbeatInterval: this.heartbeatInterval } })

    socket.on('message', (raw) => {
      const frame = parseFrame(String(raw))
      if (!frame) return socket.close(4002, 'unreadable frame')
      this.hooks.received(
        session,
        frame.op,
        frame.op === GatewayOp.IDENTIFY || frame.op === GatewayOp.RESUME ? null : frame.d,
      )
      // A session that has ended, or continues through another socket, ignores this one.
      if (session && (session.silent || session.socket !== socket)) return
      if (frame.op === GatewayOp.HEARTBEAT) write(socket, { op: GatewayOp.HEARTBEAT_ACK, d: null })
      else if (frame.op === GatewayOp.IDENTIFY) session = this.identify(socket, frame.d as { token?: unknown })
      else if (frame.op === GatewayOp.RESUME) session = this.resume(socket, frame.d as ResumeData)
      else if (session) this.hooks.operation(session, frame.op, frame.d)
      else socket.close(4003, 'not identified')
    })
    socket.on('close', () => {
      this.sockets.delete(socket)
      if (session?.socket === socket) this.detach(session)
    })
    socket.on('error', () => socket.terminate())
  }

  /** Ends sessions for good, so that their clients must identify again. */
  end(sessions: Iterable<GatewaySession>, code: number = GatewayCloseCode.SESSION_LOST, reason = 'session ended') {
    for (const session of [...sessions]) {
      const { socket } = session
      this.sessions.delete(session.id)
      clearTimeout(session.forget)
      session.socket = null
      socket?.close(code, reason)
      this.hooks.presenceChanged(session.userId)
    }
  }

  close() {
    for (const timer of this.timers) clearTimeout(timer)
    for (const session of this.sessions.values()) clearTimeout(session.forget)
    for (const socket of this.sockets) socket.terminate()
    this.sessions.clear()
  }

  private identify(socket: WebSocket, data: { token?: unknown }): GatewaySession | null {
    const who = this.hooks.authenticate(data?.token)
    if (!who) {
      socket.close(GatewayCloseCode.AUTHENTICATION_FAILED, 'authentication failed')
      return null
    }
    const session = { ...who, id: randomUUID(), seq: 0, sent: [], socket, idle: false, silent: false }
    const wasOnline = this.isConnected(who.userId)
    this.sessions.set(session.id, session)
    this.dispatch(session, 'READY', this.hooks.ready(session))
    if (!wasOnline) this.hooks.presenceChanged(who.userId)
    return session
  }

  private resume(socket: WebSocket, data: ResumeData): GatewaySession | null {
    const who = this.hooks.authenticate(data?.token)
    if (!who) {
      socket.close(GatewayCloseCode.AUTHENTICATION_FAILED, 'authentication failed')
      return null
    }
    const session = this.sessions.get(String(data.sessionId))
    const missed = session?.sent.filter((frame) => (frame.s ?? 0) > Number(data.seq)) ?? []
    const complete = session && missed.length === session.seq - Number(data.seq)
    if (!session || session.userId !== who.userId || !complete) {
      write(socket, { op: GatewayOp.INVALID_SESSION, d: null })
      return null
    }
    clearTimeout(session.forget)
    const replaced = session.socket
    session.socket = socket
    replaced?.close(1000, 'resumed elsewhere')
    for (const frame of missed) write(socket, frame)
    this.dispatch(session, 'RESUMED', {})
    this.hooks.presenceChanged(session.userId)
    return session
  }

  private detach(session: GatewaySession) {
    session.socket = null
    session.silent = false
    session.forget = setTimeout(() => this.sessions.delete(session.id), RESUME_WINDOW_MS)
    session.forget.unref()
    const timer = setTimeout(() => {
      this.timers.delete(timer)
      if (session.leaving === timer) session.leaving = undefined
      if (!this.isConnected(session.userId)) this.hooks.presenceChanged(session.userId)
    }, OFFLINE_AFTER_MS)
    timer.unref()
    session.leaving = timer
    this.timers.add(timer)
  }

  /** Sends a frame that is no event: it has no number, and is not sent again to clients that missed it. */
  sendPlain({ socket, silent }: GatewaySession, op: number, d: unknown) {
    if (socket && !silent) write(socket, { op, d })
  }

  /** Sends an event to one session only. */
  dispatch<Name extends GatewayEventName>(session: GatewaySession, t: Name, d: GatewayEvents[Name]) {
    session.seq += 1
    const frame = { op: GatewayOp.DISPATCH, t, d: structuredClone(d), s: session.seq }
    session.sent.push(frame)
    if (session.sent.length > REMEMBERED_FRAMES) session.sent.shift()
    if (session.socket && !session.silent) write(session.socket, frame)
  }
}

interface ResumeData {
  token?: unknown
  sessionId?: unknown
  seq?: unknown
}

function write(socket: WebSocket, frame: GatewayFrame) {
  if (socket.readyState === socket.OPEN) socket.send(JSON.stringify(frame))
}

function parseFrame(text: string): GatewayFrame | null {
  try {
    const frame = JSON.parse(text)
    return typeof frame?.op === 'number' ? frame : null
  } catch {
    return null
  }
}
