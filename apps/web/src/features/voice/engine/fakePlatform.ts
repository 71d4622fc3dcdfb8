/**
 * A voice platform for tests: a server with places, a media server with rooms, and a microphone, all in memory. Every
 * answer can be late, lost or a refusal.
 */

import type { Snowflake } from '@kelva/contract/records'
import { ConnectionQuality, ConnectionState, DisconnectReason, RoomEvent } from 'livekit-client'
import { ApiError, type ApiErrorDetails } from '../../../core/server/api'
import type { VoiceConnection, VoiceControllerDeps } from './parts'

const SELF = '1'
export const CHANNELS = ['21', '22', '23']
/** The server takes a place back if its media connection is missing for this long. */
const STALE_MS = 20_000

/** The result of a request: answered, lost on the way there or back, or refused with a status and details. */
export type Outcome = 'answered' | 'unheard' | 'unanswered' | number | { status: number; details: ApiErrorDetails }

/** Connections have numbers; a token contains the number of its connection. */
const numberOf = (token: string) => Number.parseInt(token.slice(1), 10)

/** The same numbers for the same seed, so that a failure can be repeated. */
export function dice(seed: number) {
  let state = seed * 2_654_435_761 + 1
  const roll = (sides: number) => {
    // The final shift keeps the state an unsigned 32-bit number, so the remainder is never
    // negative. Seed 0 starts at state 1, which becomes 1,218,345,140, and a first roll of 6 sides
    // gives 2.
    state = (Math.imul(state ^ (state >>> 15), 2_246_822_519) + 3_266_489_917) >>> 0
    return state % sides
  }
  // The list must have an entry: with none, the remainder is NaN and the result is undefined
  // despite its type.
  return { roll, pick: <Item>(items: readonly Item[]) => items[roll(items.length)] as Item }
}

type Dice = ReturnType<typeof dice>

const later = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** An open microphone until somebody stops it. */
export class FakeCapture extends EventTarget {
  readonly kind = 'audio'
  readonly id = crypto.randomUUID()
  readonly label = 'Microphone'
  enabled = true
  muted = false
  readyState = 'live'
  onended: (() => void) | null = null
  /**
   * As with a real track, stopping it from code fires no ended event; what changes is the state
   * that openCaptures filters by.
   */
  stop() {
    this.readyState = 'ended'
  }
  getSettings = () => ({})
  getConstraints = () => ({})
  getCapabilities = () => ({})
  applyConstraints = async () => {}
}

type Listener = (...details: never[]) => void

interface Publication {
  source: string
  track: { stop(): void; mediaStreamTrack: MediaStreamTrack }
}

/**
 * A room keeps its own connection state, while the platform decides on admission and eviction. The
 * static platform must be set before a room connects, publishes or is disposed of.
 */
export class FakeRoom {
  /** The platform that new rooms connect to. */
  static platform: FakePlatform
  state = ConnectionState.Disconnected
  canPlaybackAudio = true
  readonly remoteParticipants = new Map()
  /** The token of the place that the room belongs to. */
  token = ''
  isDisposed = false
  private listeners: [string, Listener][] = []

  readonly localParticipant = {
    identity: SELF,
    connectionQuality: ConnectionQuality.Unknown,
    trackPublications: new Map<string, Publication>(),
    getTrackPublication: () => undefined,
    getTrackPublications: () => [],
    publishData: async () => {},
    publishTrack: async (track: Publication['track'], { source }: { source: string }) => {
      await later(FakeRoom.platform.delay())
      // The state is checked after the delay, so a room that is lost while publishing rejects and
      // keeps no publication.
      if (this.state !== ConnectionState.Connected) throw new Error('not connected')
      const publication = { source, track }
      this.localParticipant.trackPublications.set(source, publication)
      return publication
    },
    unpublishTrack: async (track: Publication['track']) => {
      for (const [source, publication] of this.localParticipant.trackPublications) {
        if (publication.track === track) this.localParticipant.trackPublications.delete(source)
      }
      // The track is stopped even if it was not published, for example because the room was lost
      // first.
      track.stop()
    },
  }

  on(event: string, listener: Listener): this {
    this.listeners.push([event, listener])
    return this
  }

  removeAllListeners(): void {
    this.listeners = []
  }

  emit(event: string, ...details: unknown[]): void {
    // Iterates over a copy, so a listener added during an event is first called for the next one.
    for (const [name, listener] of [...this.listeners]) if (name === event) listener(...(details as never[]))
  }

  async connect(_url: string, token: string): Promise<void> {
    // The token must be set before admission, because the platform compares it with the current
    // place. If admission fails, the state stays Connecting, so a later dispose still emits
    // Disconnected.
    this.token = token
    this.state = ConnectionState.Connecting
    await FakeRoom.platform.admit(this)
    this.state = ConnectionState.Connected
  }

  /** The media server or the network ends the room. */
  lose(reason?: DisconnectReason): void {
    // Makes a second loss do nothing: a room that is thrown out and then disposed of before the
    // delayed loss arrives emits Disconnected once.
    if (this.state === ConnectionState.Disconnected) return
    this.state = ConnectionState.Disconnected
    // Tracks are stopped and forgotten before the event, so its listeners find no publication
    // left.
    for (const { track } of this.localParticipant.trackPublications.values()) track.stop()
    this.localParticipant.trackPublications.clear()
    this.emit(RoomEvent.Disconnected, reason)
  }

  async dispose(): Promise<void> {
    // Set first, so that an admission or a reconnection still waiting finds the room disposed of
    // and does not take it back.
    this.isDisposed = true
    FakeRoom.platform.release(this)
    this.lose(DisconnectReason.CLIENT_INITIATED)
  }

  startAudio = async () => {}
  switchActiveDevice = async () => true
  setE2EEEnabled = async () => {}
  getParticipantByIdentity = () => undefined
}

interface Place {
  channelId: Snowflake
  connectionId: string
  /** Whether the page under test has it, and not another device of the same user. */
  isOurs: boolean
}

/**
 * Two states are kept apart here: the place, which the REST side grants, and the set of admitted
 * rooms, which the media side holds. A join creates a place and a token, and a room is then
 * admitted with that token. While our place has no room, a timer runs that ends it. Rooms are told
 * of an eviction and the page of an update after separate delays, so the two can arrive in either
 * order.
 */
export class FakePlatform {
  place: Place | null = null
  /** What the others in the room see of the user. */
  seen: Record<string, unknown> = {}
  captures: FakeCapture[] = []
  /** The delay of answers, and the results of requests and of connections to the media server. */
  delay = () => 10
  outcome: (path: string) => Outcome = () => 'answered'
  mediaOutcome: () => 'open' | 'refused' | 'silent' = () => 'open'
  /** Further fields of connections, besides their place and token. */
  terms: Partial<VoiceConnection> = {}
  /** Whether the gateway delivers events. */
  isGatewayUp = true
  /**
   * Holds what reached the server, including requests it refused; those lost on the way there are
   * missing.
   */
  readonly requests: { path: string; body: Record<string, unknown> }[] = []
  onEvent: (event: string, data: unknown) => void = () => {}

  private connections = 0
  /**
   * A room leaves this set at the moment of eviction, before it hears of it itself.
   */
  private readonly rooms = new Set<FakeRoom>()
  private staleTimer: ReturnType<typeof setTimeout> | undefined

  // ── The REST interface ────────────────────────────────────────────────────────────────────────────────────────────

  readonly api = {
    post: (path: string, body: Record<string, unknown>, options?: { signal?: AbortSignal }) =>
      this.request(path, body, options?.signal),
    patch: (path: string, body: Record<string, unknown>, options?: { signal?: AbortSignal }) =>
      this.request(path, body, options?.signal),
  } as unknown as VoiceControllerDeps['api']

  private async request(path: string, body: Record<string, unknown>, signal?: AbortSignal): Promise<unknown> {
    // Drawn once at the start, so a change of weather while the request is under way does not
    // alter its result.
    const outcome = this.outcome(path)
    const aborted = new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(new DOMException('', 'AbortError')))
    })
    // An abort during this first wait means that the server never acts. The race also handles the
    // rejection of an abort that comes after the request has ended.
    await Promise.race([later(this.delay()), aborted])
    if (outcome === 'unheard') throw new ApiError(0, 'NETWORK', '')
    this.requests.push({ path, body })
    if (typeof outcome === 'number') throw new ApiError(outcome, 'REFUSED', '')
    if (typeof outcome === 'object') throw new ApiError(outcome.status, 'REFUSED', '', outcome.details)
    // The server acts before the second wait. An unanswered or aborted join can therefore have
    // created a place that the caller knows nothing of.
    const answer = this.answer(path, body)
    await Promise.race([later(this.delay()), aborted])
    if (outcome === 'unanswered') throw new ApiError(0, 'NETWORK', '')
    return answer
  }

  private answer(path: string, body: Record<string, unknown>): VoiceConnection | undefined {
    const { channelId, connectionId, selfMute, selfDeaf } = body
    if (path === '/voice/join') {
      this.seen = { selfMute, selfDeaf, selfVideo: false, selfStream: false }
      return this.join(channelId as Snowflake)
    }
    if (path === '/voice/state') {
      if (!this.place?.isOurs) throw new ApiError(409, 'NOT_IN_VOICE', '')
      Object.assign(this.seen, body)
    }
    if (path === '/voice/leave') {
      // The numbers must match, so that a late leave for c1 does not end the place c2 of a newer
      // join.
      if (this.place?.connectionId === connectionId) this.vacate()
      return undefined
    }
    if (path !== '/voice/token') return undefined
    // After a move the place has the new channel, so a request that still names the old one is
    // refused. The token returned is that of the existing connection; no new number is drawn.
    if (!this.place?.isOurs || this.place.channelId !== channelId) throw new ApiError(409, 'NOT_IN_VOICE', '')
    return this.connectionOf(this.place)
  }

  private join(channelId: Snowflake, isOurs = true): VoiceConnection {
    const previous = this.place
    this.connections += 1
    const place = { channelId, connectionId: `c${this.connections}`, isOurs }
    this.place = place
    // Joining the same channel again from the same side evicts nobody yet; the old room stays
    // until the new one is admitted.
    if (previous && (previous.channelId !== channelId || previous.isOurs !== isOurs)) {
      this.throwOut(
        previous.isOurs === isOurs ? DisconnectReason.PARTICIPANT_REMOVED : DisconnectReason.DUPLICATE_IDENTITY,
      )
      this.tell({ kind: 'disconnect', connectionId: previous.connectionId, reason: 'replaced' })
    }
    // From here the page has 20 seconds to get a room admitted before the place is taken back.
    this.watchForStale()
    return this.connectionOf(place)
  }

  private connectionOf({ channelId, connectionId }: Place): VoiceConnection {
    // The token is the connection's own id, which is what admission checks. The terms come last,
    // so a test can override any field, even these.
    return {
      connectionId,
      channelId,
      communityId: '9',
      url: 'ws://media',
      token: connectionId,
      expiresAt: new Date(Date.now() + 300_000).toISOString(),
      e2ee: { enabled: false },
      grants: { canSpeak: true, canVideo: true, canStream: true, stageModerator: false },
      ...this.terms,
    }
  }

  private vacate(reason?: DisconnectReason): void {
    this.place = null
    this.throwOut(reason ?? DisconnectReason.PARTICIPANT_REMOVED)
  }

  private tell(update: Record<string, unknown>): void {
    // Checked when the update is sent: while the gateway is down it is dropped, not queued.
    if (!this.isGatewayUp) return
    setTimeout(() => this.onEvent('VOICE_SERVER_UPDATE', update), this.delay())
  }

  // ── The media server ──────────────────────────────────────────────────────────────────────────────────────────────

  async admit(room: FakeRoom): Promise<void> {
    const outcome = this.mediaOutcome()
    // This promise never settles, so the room hangs in Connecting and the caller needs a time
    // limit of its own.
    if (outcome === 'silent') await new Promise(() => {})
    await later(this.delay())
    // Checked after the wait, because the place may have ended or the room been disposed of in the
    // meantime.
    if (outcome === 'refused' || !this.isKnown(room) || room.isDisposed) throw new Error('refused')
    // Must come before the room is added, or the newcomer would be thrown out as well.
    this.throwOut(DisconnectReason.DUPLICATE_IDENTITY)
    this.rooms.add(room)
    clearTimeout(this.staleTimer)
  }

  private isKnown({ token }: FakeRoom): boolean {
    // Tokens of earlier connections stay valid while the user has a place here: with place c3, a
    // room with c2 is admitted, one with c4 is not.
    return Boolean(this.place?.isOurs && numberOf(token) <= numberOf(this.place.connectionId))
  }

  release(room: FakeRoom): void {
    // A room that was already thrown out is no longer in the set, so disposing of it does not
    // restart the countdown.
    if (this.rooms.delete(room)) this.watchForStale()
  }

  get openRooms(): FakeRoom[] {
    return [...this.rooms]
  }

  private throwOut(reason: DisconnectReason): void {
    for (const room of this.rooms) {
      this.rooms.delete(room)
      setTimeout(() => room.lose(reason), this.delay())
    }
  }

  private watchForStale(): void {
    clearTimeout(this.staleTimer)
    this.staleTimer = setTimeout(() => {
      // Decided when the timer fires: a place on another device does not go stale, and a room that
      // came back in time keeps ours.
      if (!this.place?.isOurs || this.rooms.size > 0) return
      const { connectionId } = this.place
      this.place = null
      this.tell({ kind: 'disconnect', connectionId, reason: 'stale' })
    }, STALE_MS)
  }

  // ── Actions of others ───────────────────────────────────────────────────────────────────────────────────────────

  /** The same user joins on another device. */
  joinElsewhere(channelId: Snowflake): void {
    this.join(channelId, false)
  }

  disconnectUser(reason: string): void {
    // Kept before vacating, which clears the place whose connection the update has to name.
    const { place } = this
    if (!place) return
    this.vacate()
    this.tell({ kind: 'disconnect', connectionId: place.connectionId, reason })
  }

  /** The server keeps the user's place in the new channel until their page comes. */
  moveUser(channelId: Snowflake): void {
    const { place } = this
    if (!place || place.channelId === channelId) return
    // The connection keeps its number, so its token still admits a room after the move.
    this.place = { ...place, channelId }
    this.throwOut(DisconnectReason.PARTICIPANT_REMOVED)
    this.tell({ kind: 'move', connectionId: place.connectionId, channelId, by: { name: 'Deniz' } })
    // Eviction does not start the countdown by itself, so it is started here for the page that has
    // to follow.
    this.watchForStale()
  }

  dropRooms(): void {
    for (const room of this.openRooms) {
      // Losing a room does not take it out of the set, so it is released first. The place remains,
      // and the page can return within 20 seconds.
      this.release(room)
      room.lose()
    }
  }

  /** The media client loses its connection and tries to reconnect. */
  async shakeRooms(awayMs: number): Promise<void> {
    const rooms = this.openRooms
    for (const room of rooms) {
      // Starts the countdown: after 5,000 ms away the room reconnects, but after 25,000 ms the
      // place has been gone since 20,000 and the room is lost.
      this.release(room)
      room.state = ConnectionState.Reconnecting
      room.emit(RoomEvent.Reconnecting)
    }
    await later(awayMs)
    for (const room of rooms.filter(({ isDisposed }) => !isDisposed)) {
      if (this.isKnown(room)) {
        // The countdown goes on, but finds the room in the set and leaves the place alone.
        this.rooms.add(room)
        room.state = ConnectionState.Connected
        room.emit(RoomEvent.Reconnected)
      } else {
        room.lose()
      }
    }
  }

  /** The gateway begins a new session: undelivered events are lost, and the snapshot contains the present state. */
  restartGateway(): void {
    this.isGatewayUp = true
    this.onEvent('READY', null)
  }

  /** Random changes of the platform's answers during a run. */
  weather({ roll, pick }: Dice): Record<string, () => void> {
    return {
      slow: () => {
        // Drawn anew for each wait, from 0 to 8,999 ms. A request waits twice, so its answer can
        // take almost 18 seconds.
        this.delay = () => roll(9_000)
      },
      quick: () => {
        this.delay = () => roll(50)
      },
      unreliable: () => {
        // Repeated entries give weight: two of the eight are answers, four are refusals by status.
        this.outcome = () => pick(['answered', 'answered', 'unheard', 'unanswered', 403, 429, 500, 503])
        this.mediaOutcome = () => pick(['open', 'open', 'refused', 'silent'])
      },
      reliable: () => {
        this.outcome = () => 'answered'
        this.mediaOutcome = () => 'open'
      },
    }
  }

  /**
   * Resets delays and results for later calls; the place, the rooms and the gateway stay as they
   * are, and requests under way keep the result they drew.
   */
  clearUp(): void {
    this.delay = () => 10
    this.outcome = () => 'answered'
    this.mediaOutcome = () => 'open'
  }

  // ── The microphone ────────────────────────────────────────────────────────────────────────────────────────────────

  async openMicrophone(): Promise<MediaStream> {
    await later(this.delay())
    const capture = new FakeCapture()
    // Stopped captures stay in the list too, so a microphone that was never stopped can be found
    // among them at the end.
    this.captures.push(capture)
    const tracks = [capture as unknown as MediaStreamTrack]
    return { getTracks: () => tracks, getAudioTracks: () => tracks, getVideoTracks: () => [] } as unknown as MediaStream
  }

  get openCaptures(): FakeCapture[] {
    return this.captures.filter(({ readyState }) => readyState === 'live')
  }
}
