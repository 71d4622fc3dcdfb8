/** One track for one viewer: picks the size that suits them and keeps the numbering without gaps. */
import { VideoQuality } from '@livekit/protocol'
import { type RTCRtpSender, RtpHeader, RtpPacket } from 'werift'
import type { PublishedTrack, Viewer } from './publishedTrack'
import { startsWholePicture } from './vp8'

const VIDEO_CLOCK_PER_MS = 90
const SEQUENCE_MASK = 0xffff

export class Subscription implements Viewer {
  /** Invisible pictures are not sent. */
  wanted: VideoQuality | null = VideoQuality.HIGH
  private current: VideoQuality | undefined
  private sequenceOffset = 0
  private timestampOffset = 0
  private last: { sequence: number; timestamp: number; at: number } | null = null

  constructor(
    readonly track: PublishedTrack,
    private readonly sender: RTCRtpSender,
    /** False while this viewer may not hear or see the track. */
    private readonly isAllowed: () => boolean,
  ) {
    track.addViewer(this)
    sender.onPictureLossIndication.subscribe(() => {
      if (this.current !== undefined) track.requestPicture(this.current)
    })
    this.chooseSize()
  }

  want(quality: VideoQuality | null) {
    if (this.wanted === null) this.current = undefined
    this.wanted = quality
    this.track.demandChanged()
    this.chooseSize()
  }

  /** Asks for a key frame of a better size if there is one; the size changes when that frame arrives. */
  chooseSize() {
    if (this.track.isSound || this.wanted === null) return
    const best = this.track.bestQuality(this.wanted)
    if (best !== undefined && best !== this.current) this.track.requestPicture(best)
  }

  end() {
    this.track.removeViewer(this)
  }

  take(packet: RtpPacket, quality: VideoQuality) {
    if (this.wanted === null || !this.isAllowed()) return
    if (!this.track.isSound && quality !== this.current) {
      const isWanted = this.current === undefined || quality === this.track.bestQuality(this.wanted)
      if (!isWanted || !startsWholePicture(packet.payload)) return
      this.current = quality
      this.continueFrom(packet.header)
    }
    const sequenceNumber = (packet.header.sequenceNumber + this.sequenceOffset) & SEQUENCE_MASK
    const timestamp = (packet.header.timestamp + this.timestampOffset) >>> 0
    this.last = { sequence: sequenceNumber, timestamp, at: Date.now() }
    const { marker } = packet.header
    const header = new RtpHeader({ marker, sequenceNumber, timestamp })
    // A failed send can be ignored: viewers ask again for lost packets, unless they have left.
    this.sender.sendRtp(new RtpPacket(header, packet.payload)).catch(() => {})
  }

  private continueFrom({ sequenceNumber, timestamp }: RtpHeader) {
    if (!this.last) return
    const passed = Math.max(1, Date.now() - this.last.at) * VIDEO_CLOCK_PER_MS
    this.sequenceOffset = this.last.sequence + 1 - sequenceNumber
    this.timestampOffset = this.last.timestamp + passed - timestamp
  }
}
