/** Measures the connection of the present room every two seconds and shows its quality. */
import { ConnectionQuality, LocalAudioTrack, RemoteAudioTrack, type Room, Track } from 'livekit-client'
import { patchVoiceSession, useVoiceSessionStore, type VoiceLink } from '../../../core/voice/session'
import { classifyLink, LinkQualitySmoother, lossPercent, type PacketCount, rttFromStats } from './link'
import type { VoiceEngine } from './parts'

const STATS_INTERVAL_MS = 2_000

export interface LinkSampler {
  start(): void
  stop(): void
}

/**
 * A tick runs sample, which gets figures from measure, passes their rating through the smoother
 * and hands both to show. The smoother and the packet counts outlive a tick, so stop has to clear
 * them.
 */
export function createLinkSampler(engine: VoiceEngine): LinkSampler {
  const smoother = new LinkQualitySmoother()
  let timer: ReturnType<typeof setInterval> | undefined
  /** The packets at the last measurement, and their track. */
  let counted: { track: Track; packets: PacketCount } | null = null

  const lossSince = (track: Track, packets: PacketCount) => {
    // Packet counts are running totals and compare only within one track object. After a change of
    // track, or after stop, null goes in as the previous count.
    const previous = counted?.track === track ? counted.packets : null
    counted = { track, packets }
    return lossPercent(previous, packets)
  }

  async function measure(room: Room): Promise<VoiceLink> {
    const link: VoiceLink = { rttMs: null, jitterMs: null, lossPct: null, livekit: ratingOf(room) }
    const signallingRtt = room.engine?.client.rtt
    try {
      const own = room.localParticipant.getTrackPublication(Track.Source.Microphone)?.track
      if (own instanceof LocalAudioTrack) {
        if (own.sender) link.rttMs = rttFromStats(await own.sender.getStats())
        const stats = await own.getSenderStats()
        if (stats) {
          const { packetsLost: lost = 0, packetsSent: sent = 0, jitter = 0 } = stats
          link.jitterMs = jitter * 1000
          // Sent packets include the lost ones: 1000 sent with 20 lost gives a total of 980,
          // matching packetsReceived in the other branch. The clamp keeps the total from going
          // negative when more losses than sent packets are reported.
          link.lossPct = lossSince(own, { lost, total: Math.max(0, sent - lost) })
        }
      } else {
        await measureReceived(room, link)
      }
    } catch {
      // A track that ends during the request has no figures; the next measurement will.
    }
    // Also reached after a failed request. A measured value stays, even 0; otherwise the
    // signalling round trip fills in, where 0 counts as no measurement and becomes null.
    link.rttMs ??= signallingRtt || null
    return link
  }

  /** Without a microphone of the user's own, the first received voice is measured. */
  async function measureReceived(room: Room, link: VoiceLink): Promise<void> {
    // The first participant with receiver figures ends the search; if nobody has any, jitter and
    // loss stay null.
    for (const participant of room.remoteParticipants.values()) {
      const track = participant.getTrackPublication(Track.Source.Microphone)?.track
      const stats = track instanceof RemoteAudioTrack ? await track.getReceiverStats() : undefined
      if (!track || !stats) continue
      link.jitterMs = (stats.jitter ?? 0) * 1000
      link.lossPct = lossSince(track, { lost: stats.packetsLost ?? 0, total: stats.packetsReceived ?? 0 })
      return
    }
  }

  async function sample(): Promise<void> {
    const { room } = engine
    if (!room || useVoiceSessionStore.getState().status !== 'connected') return
    engine.remoteAudio.check()
    const link = await measure(room)
    // The room may have changed while the figures were awaited; those of the former room must not
    // reach the smoother or the store.
    if (engine.room !== room) return
    show(link, smoother.push(classifyLink(link), Date.now(), link.livekit === 'lost'))
    await engine.video.sampleStream()
  }

  function stop(): void {
    clearInterval(timer)
    counted = null
    smoother.reset()
  }

  return {
    start() {
      // Without this, a second start would leave two intervals running, the first of them out of
      // reach.
      stop()
      timer = setInterval(() => void sample(), STATS_INTERVAL_MS)
      void sample()
    },
    stop,
  }
}

/** The media server's own rating, null until it has one. */
function ratingOf(room: Room): string | null {
  const rating = room.localParticipant.connectionQuality
  return rating === ConnectionQuality.Unknown ? null : rating
}

const rounded = (ms: number | null) => (ms === null ? null : Math.round(ms))

function show(link: VoiceLink, shown: ReturnType<typeof classifyLink>): void {
  const { qualityReasons } = useVoiceSessionStore.getState()
  // Keeping the old array when the contents match spares subscribers that compare by reference a
  // needless update.
  const sameReasons = shown.reasons.join() === qualityReasons.join()
  patchVoiceSession({
    ping: rounded(link.rttMs),
    quality: shown.level,
    highPing: shown.highPing,
    packetLoss: shown.packetLoss,
    qualityReasons: sameReasons ? qualityReasons : shown.reasons,
    link: { ...link, rttMs: rounded(link.rttMs), jitterMs: rounded(link.jitterMs) },
  })
}
