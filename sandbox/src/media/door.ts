/** The entrance of the media server: tokens, its address, and the server itself, loaded for the first visitor. */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { parseParticipantIdentity } from '@kelva/contract/voice'
import { WebSocketServer } from 'ws'
import { MediaFaults } from './faults'
import type { MediaHooks, MediaServer } from './server'
import { type RoomClaims, RoomTokens } from './tokens'

export const MEDIA_PATH = '/media'
const TOKEN_MS = 10 * 60_000

export class MediaDoor {
  readonly faults = new MediaFaults()
  private readonly tokens = new RoomTokens()
  private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: 1 << 20 })
  private server: Promise<MediaServer> | null = null

  constructor(
    private readonly now: () => number,
    private readonly hooks: Omit<MediaHooks, 'isSilent'>,
  ) {}

  /** Returns a function that writes tokens which all expire at the same moment. */
  issuer(claims: Omit<RoomClaims, 'identity' | 'iat' | 'exp'>) {
    const iat = this.now() / 1000
    const exp = iat + TOKEN_MS / 1000
    return {
      expiresAt: exp * 1000,
      tokenFor: (identity: string) => this.tokens.issue({ ...claims, identity, iat, exp }),
    }
  }

  /** Answers the media client's question why its socket was refused. */
  explain(path: string, query: URLSearchParams): { status: 200 | 401 | 404; text: string } {
    if (path !== `${MEDIA_PATH}/rtc/validate`) return { status: 404, text: 'not found' }
    return this.claimsOf(query) ? { status: 200, text: 'success' } : { status: 401, text: 'invalid token' }
  }

  async upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    socket.on('error', () => socket.destroy())
    const refuse = (status: string) => socket.end(`HTTP/1.1 ${status}\r\nConnection: close\r\n\r\n`)
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://local')
    // Newer clients try another address first, and take this answer for a server that is older than they are.
    if (pathname !== `${MEDIA_PATH}/rtc`) return refuse('404 Not Found')
    const claims = this.claimsOf(searchParams)
    if (!claims) return refuse('401 Unauthorized')
    const { userId } = parseParticipantIdentity(claims.identity)
    if (this.faults.hits('refused', userId)) return refuse('503 Service Unavailable')
    try {
      const server = await this.open()
      this.sockets.handleUpgrade(request, socket, head, (client) => {
        if (!this.faults.hits('silent', userId)) server.accept(client, claims, searchParams)
      })
    } catch (error) {
      console.error('The media server did not start:', error)
      refuse('503 Service Unavailable')
    }
  }

  /** Calls `act` with the media server if it has been loaded, and returns null otherwise. */
  async use<T>(act: (server: MediaServer) => T): Promise<Awaited<T> | null> {
    return this.server ? await act(await this.server) : null
  }

  async close() {
    this.faults.clear()
    const server = this.server
    this.server = null
    ;(await server)?.close()
  }

  private open(): Promise<MediaServer> {
    const isSilent = (identity: string) => this.faults.hits('silent', parseParticipantIdentity(identity).userId)
    this.server ??= import('./server').then(({ MediaServer }) => new MediaServer({ ...this.hooks, isSilent }))
    return this.server
  }

  private claimsOf(query: URLSearchParams): RoomClaims | null {
    const claims = this.tokens.read(query.get('access_token'), this.now())
    if (!claims) return null
    const goodSince = this.faults.goodSince.get(parseParticipantIdentity(claims.identity).userId) ?? 0
    return claims.iat * 1000 > goodSince ? claims : null
  }
}
