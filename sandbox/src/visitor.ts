/** Somebody who is signed in without a browser: for tests of what the platform answers and tells. */

import type { GatewayEventName } from '@kelva/contract/gatewayEvents'
import { GatewayOp } from '@kelva/contract/protocol'
import type { ReadyPayload } from '@kelva/contract/records'
import { vi } from 'vitest'
import { WebSocket } from 'ws'
import { SAMPLE_CODE, SAMPLE_PASSWORD } from './world'

interface Frame {
  op: number
  t?: string
  s?: number
  // biome-ignore lint/suspicious/noExplicitAny: tests read events of every shape
  d: any
}

/** One signed-in browser: its requests, and the events that reach it. */
export class Visitor {
  readonly frames: Frame[] = []
  socket!: WebSocket
  ready!: ReadyPayload

  private static readonly sockets: WebSocket[] = []

  private constructor(
    private readonly url: string,
    private readonly token: string,
  ) {}

  /** Closes the connections of everybody who has signed in. */
  static leaveAll() {
    for (const socket of Visitor.sockets.splice(0)) socket.terminate()
  }

  static async signIn(url: string, login: string): Promise<Visitor> {
    const post = async (path: string, body: object) => {
      const answer = await fetch(`${url}/api/v1/auth${path}`, { method: 'POST', body: JSON.stringify(body) })
      return (await answer.json()) as { accessToken: string; kind?: string; ticket?: string }
    }
    const answer = await post('/login', { login, password: SAMPLE_PASSWORD })
    const { accessToken } =
      answer.kind === 'mfa' ? await post('/mfa/totp', { ticket: answer.ticket, code: SAMPLE_CODE }) : answer
    const visitor = new Visitor(url, accessToken)
    await visitor.connect({ op: GatewayOp.IDENTIFY, d: { token: visitor.token } }, 'READY')
    visitor.ready = visitor.frames.find((frame) => frame.t === 'READY')?.d
    return visitor
  }

  async connect(greeting: { op: number; d: object }, until: string) {
    this.socket = new WebSocket(`${this.url.replace('http', 'ws')}/gateway?v=1&encoding=json`)
    Visitor.sockets.push(this.socket)
    await new Promise<void>((resolve) => {
      this.socket.on('message', (raw) => {
        const frame = JSON.parse(String(raw)) as Frame
        this.frames.push(frame)
        if (frame.op === GatewayOp.HELLO) this.socket.send(JSON.stringify(greeting))
        if (frame.t === until) resolve()
      })
    })
  }

  resume() {
    const seq = Math.max(...this.frames.map((frame) => frame.s ?? 0))
    const d = { token: this.token, sessionId: this.ready.sessionId, seq }
    return this.connect({ op: GatewayOp.RESUME, d }, 'RESUMED')
  }

  async call<T = Record<string, unknown>>(
    method: string,
    path: string,
    body?: unknown,
    headers: Record<string, string> = {},
  ) {
    const response = await fetch(`${this.url}/api/v1${path}`, {
      method,
      headers: { ...headers, authorization: `Bearer ${this.token}` },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    const text = await response.text()
    return { status: response.status, body: (text ? JSON.parse(text) : null) as T }
  }

  events(t: GatewayEventName) {
    return this.frames.filter((frame) => frame.t === t).map((frame) => frame.d)
  }

  /** Waits until everything sent so far has arrived, which a heartbeat's answer proves. */
  async settle() {
    const before = this.frames.filter((frame) => frame.op === GatewayOp.HEARTBEAT_ACK).length
    this.socket.send(JSON.stringify({ op: GatewayOp.HEARTBEAT, d: 0 }))
    await vi.waitUntil(() => this.frames.filter((frame) => frame.op === GatewayOp.HEARTBEAT_ACK).length > before)
  }
}
