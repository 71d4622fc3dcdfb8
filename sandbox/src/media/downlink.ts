/** The connection on which a participant receives: offers them the tracks of the others and carries messages to them. */
import { MediaStream, type RTCIceCandidateInit, type RTCPeerConnection } from 'werift'
import { createPeer, openDescription } from './peer'
import type { PublishedTrack } from './publishedTrack'
import { Subscription } from './subscription'

export const RELIABLE_CHANNEL = '_reliable'
const LOSSY_CHANNEL = '_lossy'

export interface DownlinkHooks {
  offer(sdp: string): void
  /** From now on messages reach the participant. */
  ready(): void
}

export class Downlink {
  readonly subscriptions = new Map<string, Subscription>()
  private readonly peer: RTCPeerConnection = createPeer()
  private readonly channels = [
    this.peer.createDataChannel(RELIABLE_CHANNEL, { ordered: true }),
    this.peer.createDataChannel(LOSSY_CHANNEL, { ordered: false, maxRetransmits: 0 }),
  ]
  private readonly stops = new Map<string, () => void>()
  private isOffered = false
  private isStale = false
  private isClosed = false

  constructor(private readonly hooks: DownlinkHooks) {
    const [reliable] = this.channels
    reliable?.stateChanged.subscribe((state) => {
      if (state === 'open') hooks.ready()
    })
  }

  /** Whether messages reach the participant. */
  get isReady(): boolean {
    return this.channels[0]?.readyState === 'open'
  }

  get isConnected(): boolean {
    return this.peer.connectionState === 'connected'
  }

  subscribe(publisherSid: string, track: PublishedTrack, isAllowed: () => boolean) {
    const { sid } = track.info
    if (this.subscriptions.has(sid)) return
    // The client reads from the stream's name whose track it is.
    const stream = new MediaStream({ id: `${publisherSid}|${sid}` })
    const { sender } = this.peer.addTransceiver(track.kind, { direction: 'sendonly', streams: [stream] })
    this.subscriptions.set(sid, new Subscription(track, sender, isAllowed))
    this.stops.set(sid, () => this.peer.removeTrack(sender))
    this.offer()
  }

  unsubscribe(sid: string) {
    this.subscriptions.get(sid)?.end()
    if (!this.subscriptions.delete(sid)) return
    this.stops.get(sid)?.()
    this.stops.delete(sid)
    this.offer()
  }

  /** Offers what has changed; one offer at a time, and what changes meanwhile goes into the next. */
  offer() {
    this.isStale = true
    if (this.isOffered || this.isClosed) return
    this.isOffered = true
    this.makeOffer().catch((error) => {
      if (!this.isClosed) console.error('No offer to a participant:', error)
    })
  }

  /** Sends an offer again that nobody has answered. */
  repeatOffer() {
    if (this.isOffered) this.hooks.offer(openDescription(this.peer))
  }

  async answered(sdp: string) {
    await this.peer.setRemoteDescription({ type: 'answer', sdp })
    this.isOffered = false
    if (this.isStale) this.offer()
  }

  async addCandidate(candidate: RTCIceCandidateInit) {
    await this.peer.addIceCandidate(candidate)
  }

  send(label: string, message: Uint8Array) {
    const channel = this.channels.find((one) => one.label === label)
    if (channel?.readyState === 'open') channel.send(Buffer.from(message))
  }

  async close() {
    this.isClosed = true
    for (const subscription of this.subscriptions.values()) subscription.end()
    this.subscriptions.clear()
    await this.peer.close()
  }

  private async makeOffer() {
    // Everything that changes in one go belongs into one offer.
    await Promise.resolve()
    this.isStale = false
    await this.peer.setLocalDescription(await this.peer.createOffer())
    this.hooks.offer(openDescription(this.peer))
  }
}
