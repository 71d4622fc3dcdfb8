/**
 * People without a browser: they really sit in their media room and, when asked to, hum into their microphone or show a
 * short film that goes round. Sample people and tests are made of them.
 */
import { randomUUID } from 'node:crypto'
import { AddTrackRequest, TrackSource, TrackType, VideoQuality } from '@livekit/protocol'
import { RtpHeader, RtpPacket } from 'werift'
import { type MediaRights, Occupant } from './occupant'
import type { PublishedTrack } from './publishedTrack'
import { intoPictureParts, readFrames } from './samples'

export interface Performance {
  /** Hums; else the microphone is open and silent. */
  speaks?: boolean
  isMuted?: boolean
  camera?: boolean
  screen?: boolean
}

const HUM = { frameMs: 20, ticksPerFrame: 960 }
const FILM = { width: 640, height: 360, frameMs: 125, ticksPerFrame: 11_250 }
/** How loud the hum is, in decibels below the loudest. */
const HUM_LEVEL = 20

export class Player extends Occupant {
  private readonly stops = new Map<string, () => void>()

  constructor(
    claims: Occupant['claims'],
    rights: MediaRights,
    room: Occupant['room'],
    private readonly performance: Performance,
  ) {
    super(claims, rights, room)
  }

  override greet() {
    this.perform()
  }

  override applyRights(rights: MediaRights) {
    super.applyRights(rights)
    this.perform()
  }

  protected override unpublish(sid: string) {
    this.stops.get(sid)?.()
    this.stops.delete(sid)
    super.unpublish(sid)
  }

  override async close() {
    for (const stop of this.stops.values()) stop()
    this.stops.clear()
    await super.close()
  }

  /** Publishes whatever belongs to the performance, is allowed and is not there yet. */
  private perform() {
    const { speaks = false, isMuted = false, camera, screen } = this.performance
    const begin = (source: TrackSource, play: (track: PublishedTrack) => () => void) => {
      const isThere = [...this.tracks.values()].some((track) => track.info.source === source)
      if (isThere || !this.sources.includes(source)) return
      const isVoice = source === TrackSource.MICROPHONE
      const layers = isVoice ? [] : [{ quality: VideoQuality.HIGH, width: FILM.width, height: FILM.height }]
      const track = this.publish(
        new AddTrackRequest({
          ...{ cid: randomUUID(), source, layers, muted: isVoice && isMuted },
          ...(isVoice ? { type: TrackType.AUDIO } : { type: TrackType.VIDEO, width: FILM.width, height: FILM.height }),
        }),
      )
      this.stops.set(track.info.sid, play(track))
      this.room.changed(this)
      this.room.offerTrack(this, track)
    }
    begin(TrackSource.MICROPHONE, (track) => (speaks && !isMuted ? this.hum(track) : () => {}))
    if (camera) begin(TrackSource.CAMERA, show)
    if (screen) begin(TrackSource.SCREEN_SHARE, show)
  }

  private hum(track: PublishedTrack): () => void {
    return play(track, readFrames('hum.opus'), HUM, (frame) => {
      this.heard(HUM_LEVEL)
      return [frame]
    })
  }
}

const show = (track: PublishedTrack) => play(track, readFrames('film.vp8'), FILM, intoPictureParts)

/** Sends the frames in a loop at their pace; a viewer who needs a key frame gets the beginning of the film. */
function play(
  track: PublishedTrack,
  frames: Buffer[],
  { frameMs, ticksPerFrame }: typeof HUM,
  split: (frame: Buffer) => Buffer[],
): () => void {
  let next = 0
  let timestamp = 0
  let sequenceNumber = 0
  const send = track.addLayer(undefined, () => {
    next = 0
  })
  const timer = setInterval(() => {
    const payloads = split(frames[next] ?? Buffer.alloc(0))
    next = (next + 1) % frames.length
    payloads.forEach((payload, index) => {
      const marker = index === payloads.length - 1
      send(new RtpPacket(new RtpHeader({ marker, sequenceNumber, timestamp }), payload))
      sequenceNumber = (sequenceNumber + 1) & 0xffff
    })
    timestamp = (timestamp + ticksPerFrame) >>> 0
  }, frameMs)
  timer.unref()
  return () => clearInterval(timer)
}
