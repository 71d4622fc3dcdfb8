/** Somebody in a media room: who they are, what they may do there and what they publish. */
import {
  type AddTrackRequest,
  ConnectionQuality,
  type DisconnectReason,
  ParticipantInfo,
  ParticipantInfo_State,
  type SignalResponse,
  TrackSource,
} from '@livekit/protocol'
import type { WebSocket } from 'ws'
import { newSid, PublishedTrack } from './publishedTrack'
import type { MediaRoom } from './room'
import type { RoomClaims } from './tokens'

export interface MediaRights {
  canSpeak: boolean
  canVideo: boolean
  canStream: boolean
  /** Deafened by a moderator: receives no sound. */
  isDeafened: boolean
}

const SOURCES = {
  canSpeak: [TrackSource.MICROPHONE],
  canVideo: [TrackSource.CAMERA],
  canStream: [TrackSource.SCREEN_SHARE, TrackSource.SCREEN_SHARE_AUDIO],
} as const

/** A message to a media client, as its fields. */
export type Answer = NonNullable<NonNullable<ConstructorParameters<typeof SignalResponse>[0]>['message']>

export abstract class Occupant {
  readonly sid = newSid('PA')
  readonly tracks = new Map<string, PublishedTrack>()
  readonly joinedAt = Date.now()
  private version = 0

  constructor(
    public claims: RoomClaims,
    protected rights: MediaRights,
    protected readonly room: MediaRoom,
  ) {}

  get identity(): string {
    return this.claims.identity
  }

  /** The sources that they may publish. */
  get sources(): TrackSource[] {
    const granted = (Object.keys(SOURCES) as (keyof typeof SOURCES)[]).filter((right) => this.rights[right])
    return granted.flatMap((right) => SOURCES[right])
  }

  /** Whether messages reach them. */
  protected get isReady(): boolean {
    return true
  }

  info(state = this.isReady ? ParticipantInfo_State.ACTIVE : ParticipantInfo_State.JOINED): ParticipantInfo {
    const canPublishSources = this.sources
    this.version += 1
    return new ParticipantInfo({
      sid: this.sid,
      identity: this.identity,
      name: this.claims.name,
      state,
      tracks: [...this.tracks.values()].map((track) => track.info),
      joinedAt: BigInt(Math.floor(this.joinedAt / 1000)),
      joinedAtMs: BigInt(this.joinedAt),
      version: this.version,
      isPublisher: this.tracks.size > 0,
      permission: {
        canSubscribe: true,
        canPublishData: true,
        // An empty list of sources would allow them all.
        canPublish: canPublishSources.length > 0,
        canPublishSources,
      },
    })
  }

  /** How good their connection has been since the last call. */
  takeQuality(): ConnectionQuality {
    return ConnectionQuality.EXCELLENT
  }

  // ── What they publish ───────────────────────────────────────────────────────────────────────────────────────────

  protected publish(request: AddTrackRequest): PublishedTrack {
    const track = new PublishedTrack(request)
    this.tracks.set(track.info.sid, track)
    return track
  }

  protected unpublish(sid: string) {
    const track = this.tracks.get(sid)
    if (!track) return
    this.tracks.delete(sid)
    this.room.withdrawTrack(track)
    this.room.changed(this)
  }

  protected heard(level: number) {
    if (this.rights.canSpeak) this.room.speakers.heard(this.sid, level)
  }

  /** Stops sources that are no longer allowed. */
  applyRights(rights: MediaRights) {
    this.rights = rights
    for (const [sid, track] of this.tracks) {
      if (this.sources.includes(track.info.source)) continue
      this.unpublish(sid)
      this.send({ case: 'trackUnpublished', value: { trackSid: sid } })
    }
    this.room.changed(this)
  }

  async close(): Promise<void> {
    for (const track of this.tracks.values()) this.room.withdrawTrack(track)
    this.tracks.clear()
  }

  // ── What the room tells them; who has no client needs none of it ────────────────────────────────────────────────

  greet(_others: Occupant[]) {}

  resume(_socket: WebSocket, _news: ParticipantInfo[]): boolean {
    return false
  }

  send(_message: Answer) {}

  tell(participants: ParticipantInfo[]) {
    if (participants.length) this.send({ case: 'update', value: { participants } })
  }

  /** Somebody published a track. */
  offered(_publisher: Occupant, _track: PublishedTrack) {}

  withdrawn(_sid: string) {}

  receive(_label: string, _bytes: Uint8Array) {}

  chooseSizes() {}

  async dismiss(_reason: DisconnectReason) {
    await this.close()
  }
}
