/**
 * Writes a media room into one film: the voice of the loudest person and, with pictures, the shared screen or else a
 * camera.
 */

import type { RecordingMode } from '@kelva/contract/records'
import { TrackSource, VideoQuality } from '@livekit/protocol'
import { MediaStreamTrack, type RtpPacket as Packet, RtpHeader, RtpPacket } from 'werift'
import { MediaRecorder } from 'werift/nonstandard'
import type { PublishedTrack, Viewer } from './publishedTrack'
import type { MediaRoom } from './room'
import { intoPictureParts, readFrames } from './samples'
import { startsWholePicture } from './vp8'

/** Nobody takes over the film's sound during pauses shorter than this. */
const VOICE_PAUSE_MS = 400
const PICTURE_ORDER = [TrackSource.SCREEN_SHARE, TrackSource.CAMERA]
/** How far a sender's time may differ from this machine's clock. */
const MAX_DRIFT_MS = 150
/** Twenty milliseconds without a sound. */
const SILENCE = Buffer.from([0xf8, 0xff, 0xfe])
const SIZE = { width: 1280, height: 720 }

/** Puts packets of changing senders on one time line. */
class Line {
  readonly track: MediaStreamTrack
  private sequenceNumber = 0
  /** The time of the present picture or piece of sound in the film, in whole milliseconds. */
  private at = 0
  /** The same by the sender's clock. */
  private sourceTime: number | null = null

  constructor(
    kind: 'audio' | 'video',
    codec: string,
    private readonly ticksPerMs: number,
    private readonly startedAt: number,
  ) {
    this.track = new MediaStreamTrack({ kind, remote: true })
    const payloadType = kind === 'audio' ? 96 : 97
    Object.assign(this.track, { ssrc: payloadType, codec: { payloadType, name: codec, mimeType: `${kind}/${codec}` } })
  }

  /** All packets of one picture have the same time. */
  write({ header, payload }: Packet) {
    if (header.timestamp !== this.sourceTime) this.begin(header.timestamp)
    this.add(payload, header.marker)
  }

  writeFrame(parts: Buffer[]) {
    this.begin(null)
    parts.forEach((part, index) => {
      this.add(part, index === parts.length - 1)
    })
  }

  /** Follows the sender's even pace; after a pause or with another sender it starts again from this machine's clock. */
  private begin(sourceTime: number | null) {
    const passed = Date.now() - this.startedAt
    const paced =
      sourceTime === null || this.sourceTime === null
        ? Number.NaN
        : this.at + Math.round((sourceTime - this.sourceTime) / this.ticksPerMs)
    this.at = Math.abs(paced - passed) < MAX_DRIFT_MS ? paced : Math.max(this.at + 1, passed)
    this.sourceTime = sourceTime
  }

  private add(payload: Buffer, marker: boolean) {
    this.sequenceNumber = (this.sequenceNumber + 1) & 0xffff
    const { sequenceNumber } = this
    const timestamp = this.at * this.ticksPerMs
    const payloadType = this.track.codec?.payloadType ?? 0
    this.track.onReceiveRtp.execute(
      new RtpPacket(new RtpHeader({ marker, payloadType, timestamp, sequenceNumber, ssrc: payloadType }), payload),
    )
  }
}

export class RoomRecorder {
  private readonly startedAt = Date.now()
  private readonly voice = new Line('audio', 'opus', 48, this.startedAt)
  private readonly picture: Line | null
  private readonly viewers = new Map<PublishedTrack, Viewer>()
  private readonly recorder: MediaRecorder
  private speaker: { track: PublishedTrack; at: number } | null = null
  private shown: PublishedTrack | null = null

  constructor(
    private readonly room: MediaRoom,
    mode: RecordingMode,
    path: string,
  ) {
    this.picture = mode === 'video' ? new Line('video', 'VP8', 90, this.startedAt) : null
    const numOfTracks = this.picture ? 2 : 1
    this.recorder = new MediaRecorder({ path, numOfTracks, ...SIZE, disableNtp: true, disableLipSync: true })
  }

  async start() {
    for (const line of [this.voice, this.picture]) if (line) await this.recorder.addTrack(line.track)
    // Sound and picture are in step when both begin at once.
    this.voice.writeFrame([SILENCE])
    this.showNothing()
    this.room.recorder = this
    for (const participant of this.room.participants.values()) {
      for (const track of participant.tracks.values()) this.add(track)
    }
  }

  add(track: PublishedTrack) {
    const { picture } = this
    const viewer: Viewer = track.isSound
      ? { wanted: VideoQuality.HIGH, take: (packet) => this.hear(track, packet) }
      : { wanted: picture && VideoQuality.HIGH, take: (packet, quality) => this.see(track, packet, quality) }
    this.viewers.set(track, viewer)
    track.addViewer(viewer)
  }

  remove(track: PublishedTrack) {
    const viewer = this.viewers.get(track)
    if (viewer) track.removeViewer(viewer)
    this.viewers.delete(track)
    if (this.shown !== track) return
    this.shown = null
    this.showNothing()
  }

  async stop() {
    this.room.recorder = null
    for (const [track, viewer] of this.viewers) track.removeViewer(viewer)
    // The length of the film is read from the last piece of sound.
    this.voice.writeFrame([SILENCE])
    await this.recorder.stop()
  }

  /** Black until somebody shows something: a film needs a first picture. */
  private showNothing() {
    this.picture?.writeFrame(intoPictureParts(readFrames('black.vp8')[0]!))
  }

  private hear(track: PublishedTrack, packet: Packet) {
    const now = Date.now()
    const isFree = !this.speaker || this.speaker.track === track || now - this.speaker.at > VOICE_PAUSE_MS
    if (!isFree && !this.room.isLoudest(track)) return
    this.speaker = { track, at: now }
    this.voice.write(packet)
  }

  private see(track: PublishedTrack, packet: Packet, quality: VideoQuality) {
    if (!this.picture || quality !== track.bestQuality(VideoQuality.HIGH)) return
    if (this.shown !== track) {
      const rank = (one: PublishedTrack) => PICTURE_ORDER.indexOf(one.info.source)
      if (this.shown && rank(this.shown) <= rank(track)) return
      if (!startsWholePicture(packet.payload)) return track.requestPicture(quality)
      this.shown = track
    }
    this.picture.write(packet)
  }
}
