/**
 * The rule that opens and closes the microphone: by loudness or by push-to-talk. It runs on the audio thread, where a page
 * in the background is not slowed down, and handles 375 blocks of sound a second.
 */

export type VoiceGateMode = 'auto' | 'manual' | 'ptt' | 'open'

/** The settings that the page sends to the gate. */
export interface VoiceGateSettings {
  mode: VoiceGateMode
  /** The level that opens the manual gate, in dBFS. */
  threshold: number
  /** Whether push-to-talk is held. */
  ptt: boolean
  muted: boolean
}

/** The measurements that the gate sends to the page. */
export interface VoiceGateLevel {
  /** In dBFS, -100 for silence. */
  db: number
  /** Whether the voice passes. */
  open: boolean
}

const SILENCE_DB = -100
/** The share by which the level falls towards a quieter block; a louder one counts at once. */
const LEVEL_FALL = 0.08
// The noise floor falls fast and rises slowly, so that speech does not count as noise.
const FLOOR_FALL = 0.05
const FLOOR_RISE = 0.0005
const INITIAL_FLOOR_DB = -70
/** The automatic gate opens this far above the noise, but never below the second value. */
const ABOVE_FLOOR_DB = 10
const MIN_AUTO_DB = -65
/** Keeps the ends of words and short pauses. */
const HOLD_S = 0.3
/** Per sample, so that opening and closing fade within some 20 ms and never click. */
const FADE = 0.005
/** Where a fade counts as finished; otherwise it would never end. */
const FADED = 0.0001
const REPORT_INTERVAL_S = 0.05

export class VoiceGate {
  private readonly settings: VoiceGateSettings = { mode: 'auto', threshold: -55, ptt: false, muted: false }
  private gain = 0
  private levelDb = SILENCE_DB
  private floorDb = INITIAL_FLOOR_DB
  private isOpen = false
  private openUntil = 0
  private lastReport = 0

  configure({ mode, threshold, ptt, muted }: Partial<VoiceGateSettings>): void {
    if (typeof mode === 'string') this.settings.mode = mode
    if (typeof threshold === 'number') this.settings.threshold = threshold
    if (typeof ptt === 'boolean') this.settings.ptt = ptt
    if (typeof muted === 'boolean') this.settings.muted = muted
  }

  /** Outputs one block of sound, or silence, and returns the measurements for the page. */
  process(input: Float32Array | undefined, output: Float32Array | undefined, now: number): VoiceGateLevel | null {
    if (!output) return null
    if (!input) {
      output.fill(0)
      return this.report(SILENCE_DB, false, now)
    }
    this.measure(input)
    this.decide(now)
    const passes = this.isOpen && !this.settings.muted
    this.fade(input, output, passes ? 1 : 0)
    return this.report(this.levelDb, passes, now)
  }

  private measure(input: Float32Array): void {
    let sum = 0
    for (const sample of input) sum += sample * sample
    const blockDb = sum > 0 ? Math.max(SILENCE_DB, 10 * Math.log10(sum / input.length)) : SILENCE_DB
    this.levelDb = blockDb > this.levelDb ? blockDb : this.levelDb + (blockDb - this.levelDb) * LEVEL_FALL
    this.floorDb += (blockDb - this.floorDb) * (blockDb < this.floorDb ? FLOOR_FALL : FLOOR_RISE)
  }

  private decide(now: number): void {
    const { mode, threshold, ptt } = this.settings
    if (mode === 'open' || mode === 'ptt') {
      this.isOpen = mode === 'open' || ptt
      return
    }
    const opensAt = mode === 'manual' ? threshold : Math.max(this.floorDb + ABOVE_FLOOR_DB, MIN_AUTO_DB)
    if (this.levelDb >= opensAt) {
      this.isOpen = true
      this.openUntil = now + HOLD_S
    } else if (now >= this.openUntil) {
      this.isOpen = false
    }
  }

  private fade(input: Float32Array, output: Float32Array, target: number): void {
    if (Math.abs(target - this.gain) < FADED) this.gain = target
    for (let i = 0; i < output.length; i += 1) {
      this.gain += (target - this.gain) * FADE
      output[i] = input[i]! * this.gain
    }
  }

  private report(db: number, open: boolean, now: number): VoiceGateLevel | null {
    if (now - this.lastReport < REPORT_INTERVAL_S) return null
    this.lastReport = now
    return { db, open }
  }
}
