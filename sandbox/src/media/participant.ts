/** Somebody in a media room: their signalling socket, what they publish and what they receive. */
import {
  type AddTrackRequest,
  ConnectionQuality,
  DataPacket,
  DisconnectReason,
  JoinResponse,
  LeaveRequest,
  LeaveRequest_Action,
  type ParticipantInfo,
  ReconnectResponse,
  SignalRequest,
  SignalResponse,
  SignalTarget,
  type UpdateTrackSettings,
} from '@livekit/protocol'
import type { WebSocket } from 'ws'
import { Downlink, RELIABLE_CHANNEL } from './downlink'
import { type Answer, type MediaRights, Occupant } from './occupant'
import type { PublishedTrack } from './publishedTrack'
import type { MediaRoom } from './room'
import type { RoomClaims } from './tokens'
import { Uplink } from './uplink'

const SERVER = { version: '1.9.0', protocol: 19 }
/** Shares of packets that are lost on the way here. */
const FAIR_LOSS = 0.02
const POOR_LOSS = 0.08
const PING = { pingInterval: 5, pingTimeout: 15 }

export class Participant extends Occupant {
  isResumable = true
  private readonly uplink: Uplink
  private readonly downlink: Downlink
  private lastMessage = 0
  /** Requests are answered one after another. */
  private work: Promise<unknown> = Promise.resolve()

  constructor(
    claims: RoomClaims,
    rights: MediaRights,
    room: MediaRoom,
    private socket: WebSocket,
    private readonly subscribesByItself: boolean,
  ) {
    super(claims, rights, room)
    this.uplink = new Uplink({
      offered: (name, kind) => this.nameTrack(name, kind),
      trackOf: (name) => [...this.tracks.values()].find((track) => track.offeredAs === name),
      ended: (name) => {
        for (const [sid, track] of this.tracks) if (track.offeredAs === name) this.unpublish(sid)
      },
      heard: (track, level) => {
        if (!track.info.muted) this.heard(level)
      },
      data: (label, message) => this.relay(label, message),
      isSilent: () => this.isSilent,
    })
    this.downlink = new Downlink({
      offer: (sdp) => this.send({ case: 'offer', value: { type: 'offer', sdp } }),
      ready: () => room.changed(this),
    })
    this.listen(socket)
  }

  /** Nothing is sent and nothing answered, as behind a dead network. */
  private get isSilent(): boolean {
    return this.room.isSilent(this.identity)
  }

  private get isConnected(): boolean {
    return this.socket.readyState === this.socket.OPEN
  }

  protected override get isReady(): boolean {
    return this.downlink.isReady
  }

  override takeQuality(): ConnectionQuality {
    if (!this.isConnected) return ConnectionQuality.LOST
    const loss = this.uplink.takeLoss()
    if (loss > POOR_LOSS) return ConnectionQuality.POOR
    return loss > FAIR_LOSS ? ConnectionQuality.GOOD : ConnectionQuality.EXCELLENT
  }

  // ── Signalling ──────────────────────────────────────────────────────────────────────────────────────────────────

  override greet(others: Occupant[]) {
    const { channelId } = this.claims
    this.send({
      case: 'join',
      value: new JoinResponse({
        ...PING,
        room: { sid: this.room.sid, name: channelId, creationTimeMs: BigInt(this.room.createdAt) },
        participant: this.info(),
        otherParticipants: others.map((other) => other.info()),
        subscriberPrimary: true,
        // Marks frames that the server adds to an encrypted room; clients expect this field.
        sifTrailer: this.room.trailer,
        serverVersion: SERVER.version,
        serverInfo: SERVER,
        enabledPublishCodecs: [{ mime: 'audio/opus' }, { mime: 'video/VP8' }],
      }),
    })
    this.downlink.offer()
  }

  /** Continues with a new socket, or returns false when the old connections cannot be used any more. */
  override resume(socket: WebSocket, news: ParticipantInfo[]): boolean {
    if (!this.isResumable || !this.downlink.isConnected) return false
    const old = this.socket
    this.listen(socket)
    old.close()
    this.send({
      case: 'reconnect',
      value: new ReconnectResponse({ serverInfo: SERVER, lastMessageSeq: this.lastMessage }),
    })
    this.tell(news)
    // The offer may have been lost with the old socket.
    this.downlink.repeatOffer()
    for (const track of this.tracks.values()) track.repeatDemand()
    return true
  }

  override send(message: Answer) {
    if (this.isSilent || !this.isConnected) return
    this.socket.send(new SignalResponse({ message }).toBinary())
  }

  /** Ends the connection and says why. */
  override async dismiss(reason: DisconnectReason) {
    const { DISCONNECT } = LeaveRequest_Action
    this.send({ case: 'leave', value: new LeaveRequest({ reason, action: DISCONNECT }) })
    await this.close()
  }

  override async close() {
    await super.close()
    this.socket.close(1000)
    await Promise.all([this.uplink.close(), this.downlink.close()])
  }

  dropSocket() {
    this.socket.terminate()
  }

  private listen(socket: WebSocket) {
    this.socket = socket
    socket.binaryType = 'nodebuffer'
    socket.on('message', (bytes: Buffer) => {
      if (this.isSilent || socket !== this.socket) return
      this.work = this.work
        .then(() => this.handle(SignalRequest.fromBinary(bytes).message))
        .catch((error) => console.error('A media request failed:', error))
    })
    socket.on('error', () => socket.terminate())
    socket.on('close', () => {
      if (socket === this.socket) this.room.lostSocket(this)
    })
  }

  private async handle(request: SignalRequest['message']) {
    switch (request.case) {
      case 'offer': {
        const { sdp, id } = request.value
        this.send({ case: 'answer', value: { type: 'answer', sdp: await this.uplink.answer(sdp), id } })
        break
      }
      case 'answer':
        await this.downlink.answered(request.value.sdp)
        break
      case 'trickle': {
        const candidate = JSON.parse(request.value.candidateInit)
        // Browsers send addresses that only the local network resolves; the connection works without them.
        if (candidate.candidate?.includes('.local')) break
        const link = request.value.target === SignalTarget.PUBLISHER ? this.uplink : this.downlink
        await link.addCandidate(candidate)
        break
      }
      case 'addTrack':
        this.addTrack(request.value)
        break
      case 'mute':
        this.setMuted(request.value.sid, request.value.muted)
        break
      case 'subscription': {
        const { trackSids, participantTracks, subscribe } = request.value
        const sids = [...trackSids, ...participantTracks.flatMap((one) => one.trackSids)]
        for (const sid of sids) this.setSubscribed(sid, subscribe)
        break
      }
      case 'trackSetting':
        this.applySettings(request.value)
        break
      case 'updateMetadata': {
        const { requestId } = request.value
        this.send({ case: 'requestResponse', value: { requestId, reason: 2, message: 'not allowed' } })
        break
      }
      case 'ping':
        this.send({ case: 'pong', value: BigInt(Date.now()) })
        break
      case 'pingReq': {
        const lastPingTimestamp = request.value.timestamp
        this.send({ case: 'pongResp', value: { lastPingTimestamp, timestamp: BigInt(Date.now()) } })
        break
      }
      case 'leave':
        this.room.remove(this, DisconnectReason.CLIENT_INITIATED)
        break
    }
  }

  // ── Sending ─────────────────────────────────────────────────────────────────────────────────────────────────────

  private addTrack(request: AddTrackRequest) {
    if (!this.sources.includes(request.source)) return
    const track = this.publish(request)
    const { sid: trackSid } = track.info
    track.onDemand = (wanted) => {
      const qualities = track.info.layers.map(({ quality }) => ({ quality, enabled: wanted.includes(quality) }))
      const subscribedCodecs = [{ codec: 'vp8', qualities }]
      this.send({
        case: 'subscribedQualityUpdate',
        value: { trackSid, subscribedQualities: qualities, subscribedCodecs },
      })
    }
    this.send({ case: 'trackPublished', value: { cid: request.cid, track: track.info } })
    this.room.changed(this)
    this.room.offerTrack(this, track)
  }

  /**
   * Finds out which track is offered. Chromium offers it under the name by which it was announced, Firefox under another:
   * there it is the first of its kind that was announced and not offered yet.
   */
  private nameTrack(name: string, kind: string) {
    const announced = [...this.tracks.values()].filter((track) => !track.offeredAs)
    const track = announced.find(({ cid }) => cid === name) ?? announced.find((one) => one.kind === kind)
    if (track) track.offeredAs = name
  }

  private setMuted(sid: string, muted: boolean) {
    const track = this.tracks.get(sid)
    if (!track) return
    track.info.muted = muted
    this.room.changed(this)
  }

  private relay(label: string, message: Buffer) {
    if (this.isSilent) return
    const packet = readPacket(message)
    if (!packet) return
    // The sender's identity comes from the room, never from the packet.
    packet.participantIdentity = this.identity
    packet.participantSid = this.sid
    if (packet.value.case === 'user') {
      packet.value.value.participantIdentity = this.identity
      packet.value.value.participantSid = this.sid
    }
    if (label === RELIABLE_CHANNEL) this.lastMessage = packet.sequence
    this.room.relay(this, label, packet)
  }

  // ── Receiving ───────────────────────────────────────────────────────────────────────────────────────────────────

  override receive(label: string, bytes: Uint8Array) {
    this.downlink.send(label, bytes)
  }

  override offered(publisher: Occupant, track: PublishedTrack) {
    if (this.subscribesByItself) this.subscribe(publisher, track)
  }

  override withdrawn(sid: string) {
    this.downlink.unsubscribe(sid)
  }

  override chooseSizes() {
    for (const subscription of this.downlink.subscriptions.values()) subscription.chooseSize()
  }

  private subscribe(publisher: Occupant, track: PublishedTrack) {
    const isAllowed = () => !this.isSilent && !(track.isSound && this.rights.isDeafened)
    this.downlink.subscribe(publisher.sid, track, isAllowed)
  }

  private setSubscribed(sid: string, subscribe: boolean) {
    const publisher = this.room.publisherOf(sid)
    const track = publisher?.tracks.get(sid)
    if (!subscribe) this.downlink.unsubscribe(sid)
    else if (publisher && track) this.subscribe(publisher, track)
  }

  private applySettings({ trackSids, disabled, quality, width, height }: UpdateTrackSettings) {
    for (const sid of trackSids) {
      const subscription = this.downlink.subscriptions.get(sid)
      if (!subscription) continue
      const size = width > 0 ? subscription.track.qualityFor(width, height) : quality
      subscription.want(disabled ? null : size)
    }
  }
}

function readPacket(message: Buffer): DataPacket | null {
  try {
    return DataPacket.fromBinary(message)
  } catch {
    return null
  }
}
