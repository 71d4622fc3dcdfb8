/** Whose screen this user watches and how, and the number of viewers of each stream. */

import type { Snowflake } from '@kelva/contract/records'
import { SNOWFLAKE_PATTERN } from '@kelva/contract/snowflake'
import { parseParticipantIdentity } from '@kelva/contract/voice'
import { type RemoteParticipant, type RemoteVideoTrack, Track, VideoQuality } from 'livekit-client'
import {
  DEFAULT_STREAM_VIEW_PREFS,
  patchVoiceSession,
  type StreamViewPrefs,
  sameParticipantMedia,
  useVoiceSessionStore,
} from '../../../core/voice/session'
import { remotePublicationOf } from './participants'
import type { VoiceEngine } from './parts'

/** The topic of the messages in which participants report whose stream they watch. */
export const WATCH_TOPIC = 'kelva.watch'
/** A stream whose owner lost the connection is watched again when they share again within this time. */
const REWATCH_WINDOW_MS = 30_000
/** The size that is requested on a weak connection. */
const SMALL_STREAM = { width: 1280, height: 720 }

const sameCounts = (a: Record<Snowflake, number>, b: Record<Snowflake, number>) =>
  Object.keys(a).length === Object.keys(b).length && Object.entries(a).every(([userId, count]) => b[userId] === count)

export class StreamWatching {
  /** The reports of the other participants, by sender. */
  private readonly announced = new Map<Snowflake, Snowflake | null>()
  private lost: { userId: Snowflake; at: number } | null = null
  private lastSample: { userId: Snowflake; frames: number; at: number } | null = null

  constructor(private readonly engine: VoiceEngine) {}

  watch(userId: Snowflake | null, left: 'aside' | 'stopped' = 'aside'): void {
    const { watching } = useVoiceSessionStore.getState()
    if (userId === watching) return
    if (watching) this.mark(watching, left)
    if (userId) this.mark(userId, null)
    this.setWatching(userId)
    for (const changed of [watching, userId]) {
      if (changed) this.engine.remoteAudio.applyVolumes(changed)
    }
  }

  announceWatch(newcomer?: string): void {
    const { status, watching } = useVoiceSessionStore.getState()
    const { room } = this.engine
    // New participants assume that others watch nothing, so only a watched stream is reported.
    if (!room || status !== 'connected' || (newcomer && !watching)) return
    const payload = new TextEncoder().encode(JSON.stringify({ t: 'watch', s: watching }))
    const destinationIdentities = newcomer ? [newcomer] : undefined
    // If it fails, the next change sends it again.
    room.localParticipant
      .publishData(payload, { reliable: true, topic: WATCH_TOPIC, destinationIdentities })
      .catch(() => {})
  }

  receiveWatch(payload: Uint8Array, participant: RemoteParticipant): void {
    const userId = readAnnouncement(payload)
    if (userId === undefined) return
    this.announced.set(parseParticipantIdentity(participant.identity).userId, userId)
    this.recountViewers()
  }

  streamStarted(userId: Snowflake): void {
    if (this.lost?.userId !== userId) return
    const isRecent = Date.now() - this.lost.at < REWATCH_WINDOW_MS
    this.lost = null
    if (isRecent && !useVoiceSessionStore.getState().watching) this.watch(userId)
  }

  streamEnded(userId: Snowflake): void {
    this.mark(userId, null)
    if (useVoiceSessionStore.getState().watching === userId) this.setWatching(null)
    else this.recountViewers()
  }

  participantLeft(userId: Snowflake): void {
    this.announced.delete(userId)
    if (useVoiceSessionStore.getState().watching === userId) this.lost = { userId, at: Date.now() }
    this.streamEnded(userId)
  }

  reset(): void {
    this.announced.clear()
    this.recountViewers()
    this.lost = null
    this.lastSample = null
  }

  // ── Size and frame rate ─────────────────────────────────────────────────────────────────────────────────────────

  setStreamPrefs(userId: Snowflake, prefs: Partial<StreamViewPrefs>): void {
    useVoiceSessionStore.setState(({ streamPrefs }) => ({
      streamPrefs: { ...streamPrefs, [userId]: { ...DEFAULT_STREAM_VIEW_PREFS, ...streamPrefs[userId], ...prefs } },
    }))
    if (prefs.quality !== undefined || prefs.fps !== undefined) this.applyStreamPrefs(userId)
    this.engine.remoteAudio.applyVolumes(userId)
  }

  applyStreamPrefs(userId: Snowflake): void {
    const { room } = this.engine
    const publication = room ? remotePublicationOf(room, userId, Track.Source.ScreenShare) : undefined
    if (!publication) return
    const { quality, fps } = useVoiceSessionStore.getState().streamPrefs[userId] ?? DEFAULT_STREAM_VIEW_PREFS
    // By size, since the "medium" quality of a share with two layers is the large one.
    if (quality === '720p') publication.setVideoDimensions(SMALL_STREAM)
    else publication.setVideoQuality(VideoQuality.HIGH)
    publication.setVideoFPS(fps)
  }

  setStreamMuted(streamMuted: boolean): void {
    patchVoiceSession({ streamMuted })
    this.engine.remoteAudio.applyVolumes()
  }

  /** Measures size and frame rate of the received picture. */
  async sampleStream(): Promise<void> {
    const { room } = this.engine
    const userId = useVoiceSessionStore.getState().watching
    const publication = room && userId ? remotePublicationOf(room, userId, Track.Source.ScreenShare) : undefined
    const track = publication?.track as RemoteVideoTrack | undefined
    const stats = await track?.getReceiverStats().catch(() => undefined)
    const media = userId ? useVoiceSessionStore.getState().media[userId] : undefined
    if (!stats || !userId || !media?.screen || room !== this.engine.room) return

    const { framesDecoded: frames, timestamp: at } = stats
    const last = this.lastSample
    this.lastSample = { userId, frames, at }
    const isNext = last?.userId === userId && at > last.at && frames >= last.frames
    const fps = isNext ? Math.round(((frames - last.frames) * 1000) / (at - last.at)) : 0
    const measured = {
      ...media,
      streamWidth: stats.frameWidth || media.streamWidth,
      streamHeight: stats.frameHeight || media.streamHeight,
      streamFps: fps || media.streamFps,
    }
    if (sameParticipantMedia(measured, media)) return
    useVoiceSessionStore.setState((session) => ({ media: { ...session.media, [userId]: measured } }))
  }

  private mark(userId: Snowflake, left: 'aside' | 'stopped' | null): void {
    const { [userId]: before, ...others } = useVoiceSessionStore.getState().leftStreams
    if (before !== (left ?? undefined))
      patchVoiceSession({ leftStreams: left ? { ...others, [userId]: left } : others })
  }

  private setWatching(watching: Snowflake | null): void {
    patchVoiceSession({ watching })
    this.announceWatch()
    this.recountViewers()
  }

  private recountViewers(): void {
    const { watching, viewers } = useVoiceSessionStore.getState()
    const counts: Record<Snowflake, number> = {}
    const count = (viewer: Snowflake | null, userId: Snowflake | null) => {
      if (userId && userId !== viewer) counts[userId] = (counts[userId] ?? 0) + 1
    }
    for (const [viewer, userId] of this.announced) count(viewer, userId)
    count(this.engine.selfUserId, watching)
    if (!sameCounts(counts, viewers)) patchVoiceSession({ viewers: counts })
  }
}

/** Any participant can send any data: only an identifier or null is valid, everything else gives undefined. */
function readAnnouncement(payload: Uint8Array): Snowflake | null | undefined {
  try {
    const { t: kind, s: userId = null } = JSON.parse(new TextDecoder().decode(payload)) as Record<string, unknown>
    if (kind !== 'watch') return undefined
    if (userId === null) return null
    return typeof userId === 'string' && SNOWFLAKE_PATTERN.test(userId) ? userId : undefined
  } catch {
    return undefined
  }
}
