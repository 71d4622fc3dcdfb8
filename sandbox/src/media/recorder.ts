/**
 * Writes what happens in a media room into one film: the voice of whoever speaks loudest and, when pictures are wanted,
 * the shared screen or else a camera.
 */
import { TrackSource, VideoQuality } from '@livekit/protocol'
import { MediaStreamTrack, type RtpPacket as Packet, RtpHeader, RtpPacket } from 'werift'
import { MediaRecorder } from 'werift/nonstandard'
import type { RecordingMode } from '../../../apps/web/src/core/records'
import type { PublishedTrack, Viewer } from './publishedTrack'
import type { MediaRoom } from './room'
import { startsWholePicture } from './vp8'

/** Nobody takes the microphone from a speaker within a shorter pause. */
const VOICE_PAUSE_MS = 400
const PICTURE_ORDER = [TrackSource.SCREEN_SHARE, TrackSource.CAMERA]
const SIZE = { width: 1280, height: 720 }

/** Puts packets of changing senders on one time line. */
class Line {
  readonly track: MediaStreamTrack
  private sequenceNumber = 0
  private timestamp = 0
  private source = -1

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

  write({ header, payload }: Packet) {
    // All packets of one picture bear the same time.
    if (header.timestamp !== this.source) {
      this.source = header.timestamp
      this.timestamp = Math.max(this.timestamp + 1, Math.round((Date.now() - this.startedAt) * this.ticksPerMs))
    }
    this.sequenceNumber = (this.sequenceNumber + 1) & 0xffff
    const { timestamp, sequenceNumber } = this
    const { marker } = header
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
    const tracks = [this.voice.track, ...(this.picture ? [this.picture.track] : [])]
    this.recorder = new MediaRecorder({ path, tracks, ...SIZE, disableNtp: true, disableLipSync: true })
    for (const participant of room.participants.values()) {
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
    if (this.shown === track) this.shown = null
  }

  async stop() {
    for (const track of [...this.viewers.keys()]) this.remove(track)
    this.room.recorder = null
    await this.recorder.stop()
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
