/** The connection on which a participant sends: answers their offers and hands each packet to its track. */
import {
  PictureLossIndication,
  ReceiverEstimatedMaxBitrate,
  type RTCIceCandidateInit,
  type RTCPeerConnection,
  RTP_EXTENSION_URI,
  RtcpPayloadSpecificFeedback,
  type RtpPacket,
  rtpHeaderExtensionsParser,
} from 'werift'
import { createPeer, openDescription, readOffer } from './peer'
import type { PublishedTrack } from './publishedTrack'

/** The bandwidth that senders may use, as mantissa and exponent of bits a second: plenty, on a single machine. */
const BANDWIDTH = { brMantissa: 200_000, brExp: 6 }
const BANDWIDTH_MS = 1000

export interface UplinkHooks {
  /** The browser is about to send a track under this name. */
  offered(name: string, kind: string): void
  trackOf(name: string): PublishedTrack | undefined
  /** Called when the browser does not send the track any more. */
  ended(name: string): void
  /** How loud a voice is: 0 is the loudest, 127 silence. */
  heard(track: PublishedTrack, level: number): void
  data(label: string, message: Buffer): void
  /** A test keeps this participant's network dead. */
  isSilent(): boolean
}

interface Source {
  take: (packet: RtpPacket) => void
  lastNumber: number
  expected: number
  received: number
}

export class Uplink {
  private readonly peer: RTCPeerConnection = createPeer()
  /** Where the packets of each source go; browsers name track and size only in the first of them. */
  private readonly sources = new Map<number, Source>()
  private isRouted = false
  /** The tracks that the browser offers, by name, with their kind. */
  private offered = new Map<string, string>()
  private readonly bandwidth = setInterval(() => this.tellBandwidth(), BANDWIDTH_MS)

  constructor(private readonly hooks: UplinkHooks) {
    this.peer.onDataChannel.subscribe((channel) => {
      channel.onMessage.subscribe((message) => hooks.data(channel.label, Buffer.from(message)))
    })
  }

  async answer(offered: string): Promise<string> {
    const sdp = readOffer(offered)
    const mids = new Set(Array.from(sdp.matchAll(/^a=mid:(\S+)/gm), ([, mid]) => mid))
    for (const transceiver of this.peer.getTransceivers()) {
      // A line that rests keeps its receiver, which the library would otherwise give to the next new line.
      transceiver.usedForSender = true
      // Browsers reuse the place of a closed line for the next new one.
      if (!mids.has(transceiver.mid ?? '')) transceiver.mLineIndex = undefined
    }
    await this.peer.setRemoteDescription({ type: 'offer', sdp })
    const [transport] = this.peer.dtlsTransports
    if (transport && !this.isRouted) {
      this.isRouted = true
      transport.onRtp.subscribe((packet) => this.receive(packet))
    }
    await this.peer.setLocalDescription(await this.peer.createAnswer())
    // After a lost socket browsers choose a network path again; the library has to be told to do so, too.
    if (transport?.state === 'connected' && !transport.iceTransport.connection.nominated) {
      transport.iceTransport.start().catch(() => {})
    }
    this.compareOffered()
    return openDescription(this.peer, sdp)
  }

  async addCandidate(candidate: RTCIceCandidateInit) {
    await this.peer.addIceCandidate(candidate)
  }

  async close() {
    clearInterval(this.bandwidth)
    await this.peer.close()
  }

  private compareOffered() {
    const before = this.offered
    this.offered = new Map()
    for (const { offerDirection, receiver, kind } of this.peer.getTransceivers()) {
      if (offerDirection === 'recvonly' && receiver.remoteTrackId) this.offered.set(receiver.remoteTrackId, kind)
    }
    for (const name of before.keys()) if (!this.offered.has(name)) this.hooks.ended(name)
    for (const [name, kind] of this.offered) if (!before.has(name)) this.hooks.offered(name, kind)
  }

  private receive(packet: RtpPacket) {
    if (this.hooks.isSilent()) return
    const { ssrc, sequenceNumber } = packet.header
    let source = this.sources.get(ssrc)
    if (!source) {
      const take = this.findRoute(packet)
      if (!take) return
      source = { take, lastNumber: sequenceNumber - 1, expected: 0, received: 0 }
      this.sources.set(ssrc, source)
      this.tellBandwidth()
    }
    const step = (sequenceNumber - source.lastNumber) & 0xffff
    if (step < 0x8000) {
      source.expected += step
      source.lastNumber = sequenceNumber
    }
    source.received += 1
    source.take(packet)
  }

  /** The share of packets that did not arrive since the last call. */
  takeLoss(): number {
    let [expected, received] = [0, 0]
    for (const source of this.sources.values()) {
      expected += source.expected
      received += source.received
      source.expected = source.received = 0
    }
    return expected ? Math.max(0, 1 - received / expected) : 0
  }

  private findRoute(packet: RtpPacket): ((packet: RtpPacket) => void) | undefined {
    const { ssrc } = packet.header
    const names = this.extensionsOf(packet)
    const mid = names[RTP_EXTENSION_URI.sdesMid]
    const transceiver = this.peer
      .getTransceivers()
      .find(({ mid: own, receiver }) => (mid ? own === mid : receiver.trackBySSRC[ssrc]))
    const track = transceiver && this.hooks.trackOf(transceiver.receiver.remoteTrackId ?? '')
    if (!track) return
    const take = track.addLayer(names[RTP_EXTENSION_URI.sdesRTPStreamID], () => this.requestPicture(ssrc))
    if (!track.isVoice) return take
    return (voice) => {
      const level = this.extensionsOf(voice)[RTP_EXTENSION_URI.audioLevelIndication]?.level
      if (level !== undefined) this.hooks.heard(track, level)
      take(voice)
    }
  }

  private extensionsOf(packet: RtpPacket) {
    return rtpHeaderExtensionsParser(packet.header.extensions, this.peer.extIdUriMap)
  }

  private requestPicture(mediaSsrc: number) {
    this.sendFeedback(new PictureLossIndication({ senderSsrc: 1, mediaSsrc }))
  }

  private tellBandwidth() {
    const ssrcFeedbacks = [...this.sources.keys()]
    const ssrcNum = ssrcFeedbacks.length
    if (ssrcNum)
      this.sendFeedback(new ReceiverEstimatedMaxBitrate({ senderSsrc: 1, ...BANDWIDTH, ssrcNum, ssrcFeedbacks }))
  }

  private sendFeedback(feedback: RtcpPayloadSpecificFeedback['feedback']) {
    // A failed send can be ignored: the same feedback is sent again soon.
    this.peer.dtlsTransports[0]?.sendRtcp([new RtcpPayloadSpecificFeedback({ feedback })]).catch(() => {})
  }
}
