/** Who speaks, from how loud the voices are by their senders' own measure. */
import { SpeakerInfo } from '@livekit/protocol'

/** In decibels below the loudest; a quiet room is beyond it. */
const SPEAKING_LEVEL = 40
/** A word has gaps; nobody stops speaking within them. */
const PAUSE_MS = 600

interface Voice {
  loudest: number
  spokeAt: number
  isActive: boolean
}

export class Speakers {
  private readonly voices = new Map<string, Voice>()

  heard(sid: string, level: number) {
    const voice = this.voices.get(sid) ?? { loudest: 127, spokeAt: 0, isActive: false }
    voice.loudest = Math.min(voice.loudest, level)
    if (level <= SPEAKING_LEVEL) voice.spokeAt = Date.now()
    this.voices.set(sid, voice)
  }

  forget(sid: string) {
    this.voices.delete(sid)
  }

  /** Whose voice is the loudest now. */
  get loudest(): string | undefined {
    const speaking = [...this.voices].filter(([, voice]) => Date.now() - voice.spokeAt < PAUSE_MS)
    return speaking.sort(([, a], [, b]) => a.loudest - b.loudest)[0]?.[0]
  }

  /** Who has begun, gone on or stopped speaking since the last call. */
  changes(): SpeakerInfo[] {
    const changes: SpeakerInfo[] = []
    for (const [sid, voice] of this.voices) {
      const active = Date.now() - voice.spokeAt < PAUSE_MS
      const level = active ? 10 ** (-voice.loudest / 20) : 0
      if (active || voice.isActive) changes.push(new SpeakerInfo({ sid, active, level }))
      voice.isActive = active
      voice.loudest = 127
    }
    return changes
  }
}
