/** A published track: its description for others, the sizes in which it arrives, and its receivers. */
import { randomBytes } from 'node:crypto'
import {
  type AddTrackRequest,
  TrackInfo,
  TrackSource,
  TrackType,
  type VideoLayer,
  VideoQuality,
} from '@livekit/protocol'
import type { RtpPacket } from 'werift'

/** A size without data for this long counts as switched off by its sender. */
const LAYER_SILENT_MS = 1500
/** One key frame serves everybody who asks for one within this time. */
const PICTURE_REQUEST_MS = 400

/** The names that browsers give to the sizes of one picture. */
const QUALITY_OF_RID: Record<string, VideoQuality> = {
  q: VideoQuality.LOW,
  h: VideoQuality.MEDIUM,
  f: VideoQuality.HIGH,
}

interface Layer {
  lastPacketAt: number
  pictureAskedAt: number
  askForPicture: () => void
}

/** A receiver of a track. */
export interface Viewer {
  /** The size that suits them; null while they need none. */
  readonly wanted: VideoQuality | null
  take(packet: RtpPacket, quality: VideoQuality): void
}

export const newSid = (prefix: 'PA' | 'TR' | 'RM') => `${prefix}_${randomBytes(9).toString('base64url')}`

export class PublishedTrack {
  readonly info: TrackInfo
  /** The name that the browser used to announce the track. */
  readonly cid: string
  /** The name that it uses to send the track. */
  offeredAs?: string
  /** Tells the sender which sizes are needed. */
  onDemand: (qualities: VideoQuality[]) => void = () => {}
  private readonly viewers = new Set<Viewer>()
  private readonly layers = new Map<VideoQuality, Layer>()
  /** The sizes that the sender has to send by the last request; at first all of them. */
  private demand = 'all'

  constructor(request: AddTrackRequest) {
    const { cid, type, name, muted, width, height, source, layers, encryption, stream, audioFeatures, disableDtx } =
      request
    const mimeType = type === TrackType.AUDIO ? 'audio/opus' : 'video/VP8'
    this.cid = cid
    this.info = new TrackInfo({
      ...{ type, name, muted, width, height, source, layers, encryption, stream, audioFeatures, disableDtx, mimeType },
      sid: newSid('TR'),
      simulcast: layers.length > 1,
      codecs: [{ mimeType, cid, layers }],
    })
  }

  get kind(): 'audio' | 'video' {
    return this.info.type === TrackType.AUDIO ? 'audio' : 'video'
  }

  get isSound(): boolean {
    return this.kind === 'audio'
  }

  get isVoice(): boolean {
    return this.info.source === TrackSource.MICROPHONE
  }

  /** Registers a size that begins to arrive; returns what takes its packets. */
  addLayer(rid: string | undefined, askForPicture: () => void): (packet: RtpPacket) => void {
    const quality = rid ? (QUALITY_OF_RID[rid] ?? VideoQuality.LOW) : VideoQuality.HIGH
    const layer = { lastPacketAt: 0, pictureAskedAt: 0, askForPicture }
    this.layers.set(quality, layer)
    this.demandChanged()
    return (packet) => {
      layer.lastPacketAt = Date.now()
      for (const viewer of this.viewers) viewer.take(packet, quality)
    }
  }

  addViewer(viewer: Viewer) {
    this.viewers.add(viewer)
    this.demandChanged()
  }

  removeViewer(viewer: Viewer) {
    this.viewers.delete(viewer)
    this.demandChanged()
  }

  /** A size that nobody wants need not be made. */
  demandChanged() {
    // Browsers reject this request for a track that has not arrived yet.
    if (!this.info.simulcast || !this.layers.size) return
    const offered = this.info.layers.map((layer) => layer.quality)
    const wanted = [...this.viewers].map((viewer) => viewer.wanted !== null && bestOf(offered, viewer.wanted))
    const qualities = offered.filter((quality) => wanted.includes(quality))
    const demand = qualities.join()
    if (demand === this.demand) return
    this.demand = demand
    this.onDemand(qualities)
  }

  /** Tells the sender again. */
  repeatDemand() {
    this.demand = 'unknown'
    this.demandChanged()
  }

  /** The size that fits best of those that arrive now. */
  bestQuality(wanted: VideoQuality): VideoQuality | undefined {
    const alive = [...this.layers].filter(([, layer]) => Date.now() - layer.lastPacketAt < LAYER_SILENT_MS)
    return bestOf(
      alive.map(([quality]) => quality),
      wanted,
    )
  }

  /** The smallest size that fills a picture of these dimensions. */
  qualityFor(width: number, height: number): VideoQuality {
    const fills = (layer: VideoLayer) => layer.width >= width && layer.height >= height
    const sizes = [...this.info.layers].sort((a, b) => a.quality - b.quality)
    return sizes.find(fills)?.quality ?? VideoQuality.HIGH
  }

  requestPicture(quality: VideoQuality) {
    const layer = this.layers.get(quality)
    if (!layer || Date.now() - layer.pictureAskedAt < PICTURE_REQUEST_MS) return
    layer.pictureAskedAt = Date.now()
    layer.askForPicture()
  }
}

/** The largest size up to the wanted one, else the smallest. */
function bestOf(qualities: VideoQuality[], wanted: VideoQuality): VideoQuality | undefined {
  const largestFirst = [...qualities].sort((a, b) => b - a)
  return largestFirst.find((quality) => quality <= wanted) ?? largestFirst.at(-1)
}
