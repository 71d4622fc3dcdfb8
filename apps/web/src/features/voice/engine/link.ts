/** The quality of the connection to a media room, from its statistics and without flickering. */
import type { VoiceLink, VoiceSession } from '../../../core/voice/session'

/** A worse connection is shown once it has lasted this long; a better one at once. */
const LINK_WORSE_HOLD_MS = 4_000

type Level = VoiceSession['quality']

export interface LinkAssessment {
  level: Level
  highPing: boolean
  packetLoss: boolean
  reasons: VoiceSession['qualityReasons']
}

const GOOD_LINK: LinkAssessment = { level: 'good', highPing: false, packetLoss: false, reasons: [] }

const LINK_LEVEL_RANK: Record<Level, number> = { good: 0, fair: 1, poor: 2 }

export function classifyLink({ rttMs, jitterMs, lossPct, livekit }: VoiceLink): LinkAssessment {
  const [rtt, jitter, loss] = [rttMs ?? 0, jitterMs ?? 0, lossPct ?? 0]
  const reasons: LinkAssessment['reasons'] = []
  if (rtt >= 150) reasons.push('ping')
  if (loss >= 2) reasons.push('loss')
  if (jitter >= 30) reasons.push('jitter')

  const isPoorForServer = livekit === 'poor' || livekit === 'lost'
  const isPoor = rtt >= 300 || jitter >= 60 || loss >= 8 || isPoorForServer
  // The server's rating explains a bad connection only if our own figures do not.
  if (livekit === 'lost' || (isPoorForServer && reasons.length === 0)) reasons.push('server')
  return {
    level: isPoor ? 'poor' : reasons.length > 0 ? 'fair' : 'good',
    highPing: rtt >= 250,
    packetLoss: loss >= 5,
    reasons,
  }
}

function linkIsWorse(link: LinkAssessment, than: LinkAssessment): boolean {
  return (
    LINK_LEVEL_RANK[link.level] > LINK_LEVEL_RANK[than.level] ||
    (link.highPing && !than.highPing) ||
    (link.packetLoss && !than.packetLoss)
  )
}

export class LinkQualitySmoother {
  private shown = GOOD_LINK
  private worseSince: number | null = null

  constructor(private readonly holdMs = LINK_WORSE_HOLD_MS) {}

  /** Returns the state to show now; `immediate` skips the wait. */
  push(link: LinkAssessment, now: number, immediate = false): LinkAssessment {
    if (linkIsWorse(link, this.shown) && !immediate) {
      this.worseSince ??= now
      if (now - this.worseSince < this.holdMs) return this.shown
    }
    this.worseSince = null
    this.shown = link
    return link
  }

  reset(): void {
    this.shown = GOOD_LINK
    this.worseSince = null
  }
}

// ── Statistics ──────────────────────────────────────────────────────────────────────────────────────────────────────

/** The round trip in ms of the connection that carries a sender's packets. */
export function rttFromStats(report: RTCStatsReport): number | null {
  const entries = [...report.values()]
  const selected = entries.find((entry) => entry.type === 'transport' && entry.selectedCandidatePairId)
  const pair = selected
    ? report.get(selected.selectedCandidatePairId)
    : entries.find((entry) => entry.type === 'candidate-pair' && entry.nominated && entry.state === 'succeeded')
  const rtt = pair?.currentRoundTripTime * 1000
  return rtt > 0 ? rtt : null
}

/** Packets since the room was opened: the lost ones, and all together. */
export interface PacketCount {
  lost: number
  total: number
}

export function lossPercent(previous: PacketCount | null, current: PacketCount): number | null {
  if (!previous) return null
  const lost = current.lost - previous.lost
  const expected = current.total - previous.total + lost
  return expected <= 0 || lost < 0 ? 0 : (lost / expected) * 100
}
