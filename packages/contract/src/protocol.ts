/** What client, server and the tabs of one browser say to each other over the realtime gateway. */
import type { ReadyPayload, Snowflake } from './records'

export const GatewayOp = {
  DISPATCH: 0,
  HEARTBEAT: 1,
  IDENTIFY: 2,
  PRESENCE_UPDATE: 3,
  /** Reserved: voice state travels over REST. */
  VOICE_STATE_UPDATE: 4,
  RESUME: 6,
  RECONNECT: 7,
  REQUEST_MEMBERS: 8,
  INVALID_SESSION: 9,
  HELLO: 10,
  HEARTBEAT_ACK: 11,
  TYPING_START: 12,
  SUBSCRIBE_CHANNEL_VIEW: 13,
  ACTIVITY_HEARTBEAT: 14,
  CINEMA: 15,
} as const

export const GatewayCloseCode = {
  NORMAL: 1000,
  /** Closed by the client in order to connect again. */
  RECONNECT: 4000,
  /** The access token was refused. */
  AUTHENTICATION_FAILED: 4004,
  /** The session is gone, and the client has to identify again. */
  SESSION_LOST: 4007,
  /** The session timed out on this socket and can be resumed. */
  SESSION_TIMEOUT: 4009,
} as const

export interface GatewayFrame {
  op: number
  d?: unknown
  /** Sequence number, on server frames. */
  s?: number | null
  /** Event name, on dispatches. */
  t?: string | null
}

export type GatewayConnectionState = 'idle' | 'connecting' | 'reconnecting' | 'connected' | 'disconnected' | 'offline'

export interface IdentifyPayload {
  token: string
  properties: { platform: string; client_version: string }
  presence: { idle: boolean; status?: string }
}

export interface ResumePayload {
  token: string
  sessionId: string
  seq: number
}

export interface RequestMembersPayload {
  communityId: Snowflake
  limit: number
  userIds?: Snowflake[]
  query?: string
}

/** Messages between the tabs of one browser: one leader holds the socket, the others follow. */
export type GatewayTabMessage =
  | { kind: 'hello'; userId?: Snowflake | null }
  | { kind: 'op'; op: number; d: unknown }
  | { kind: 'retry' }
  | { kind: 'snapshot'; ready: ReadyPayload; state: GatewayConnectionState }
  | { kind: 'dispatch'; t: string; d: unknown }
  | { kind: 'state'; state: GatewayConnectionState }
  | { kind: 'raw'; op: number; d: unknown }
