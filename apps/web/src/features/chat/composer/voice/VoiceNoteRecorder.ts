/*
 * Captures one voice message from the microphone and turns it into a file with its length and
 * waveform. `start` asks for the stream, picks a format the browser supports and begins recording,
 * while a timer measures loudness for the live display and the later waveform. `stop` waits for
 * the last data, frees the microphone and builds the result from the collected chunks and levels.
 * An instance serves one recording, because chunks, levels and the released mark are not reset.
 */
import { LIMITS } from '@kelva/contract/limits'
import { resampleLevels } from '@kelva/ui'
import { markSoundStarts } from './soundStarts'

const LEVEL_INTERVAL_MS = 50
const CHUNK_MS = 250
const BITS_PER_SECOND = 32_000
/** Samples that one level is taken from. */
const WINDOW = 1024
const SILENCE = 128

interface RecordingFormat {
  /** The recorder's name for the format; absent for its own default. */
  mimeType?: string
  contentType: string
  extension: string
}

/**
 * The order is the preference: the first format that the browser supports is used.
 */
const FORMATS: readonly RecordingFormat[] = [
  { mimeType: 'audio/webm;codecs=opus', contentType: 'audio/webm', extension: 'webm' },
  { mimeType: 'audio/ogg;codecs=opus', contentType: 'audio/ogg', extension: 'ogg' },
  { mimeType: 'audio/webm', contentType: 'audio/webm', extension: 'webm' },
  { mimeType: 'audio/mp4', contentType: 'audio/mp4', extension: 'm4a' },
]
/**
 * Without a `mimeType` the recorder is created with no options, so the browser also chooses the
 * bit rate.
 */
const DEFAULT_FORMAT: RecordingFormat = { contentType: 'audio/webm', extension: 'webm' }

export function pickRecordingFormat(isSupported: (type: string) => boolean): RecordingFormat {
  return FORMATS.find(({ mimeType }) => isSupported(mimeType!)) ?? DEFAULT_FORMAT
}

export interface VoiceRecording {
  file: File
  /**
   * Rounded to tenths and at least 0.1, so 2.54 seconds become 2.5.
   */
  durationSec: number
  /** Loudness from 0 to 255. */
  waveform: number[]
}

/** Records the microphone once. It is held from a successful `start` until `stop` or `release`. */
export class VoiceNoteRecorder {
  static get supported(): boolean {
    return !!navigator.mediaDevices?.getUserMedia && typeof MediaRecorder !== 'undefined'
  }

  private stream: MediaStream | null = null
  private recorder: MediaRecorder | null = null
  private analysis: AudioContext | null = null
  private levelTimer: ReturnType<typeof setInterval> | undefined
  private readonly chunks: Blob[] = []
  private readonly levels: number[] = []
  private format = DEFAULT_FORMAT
  private startedAt = 0
  /**
   * Stays true once set, so a `start` still waiting for permission knows that it was given up.
   */
  private released = false

  constructor(private readonly onLevel: (level: number) => void) {}

  /** Resolves with the start on the monotonic clock; rejects with the browser's error. */
  async start(): Promise<number> {
    // `errorKind` has no entry for this name and so reports it as 'unsupported'.
    if (!VoiceNoteRecorder.supported) throw new DOMException('No recording in this browser', 'NotSupportedError')
    const stream = await navigator.mediaDevices.getUserMedia({
      audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true },
    })
    this.stream = stream
    // Given up while the browser was asking.
    if (this.released) {
      // The earlier call had no stream yet, so the tracks that have just opened are stopped here.
      this.release()
      throw new DOMException('Released', 'AbortError')
    }
    this.format = pickRecordingFormat((type) => MediaRecorder.isTypeSupported(type))
    const { mimeType } = this.format
    this.recorder = new MediaRecorder(stream, mimeType ? { mimeType, audioBitsPerSecond: BITS_PER_SECOND } : undefined)
    this.recorder.ondataavailable = ({ data }) => {
      if (data.size > 0) this.chunks.push(data)
    }
    this.followLevels(stream)
    this.recorder.start(CHUNK_MS)
    this.startedAt = performance.now()
    return this.startedAt
  }

  /** Ends the recording and lets the microphone go; resolves with nothing when it is not kept or empty. */
  async stop(keep: boolean): Promise<VoiceRecording | null> {
    // Taken before waiting for the recorder, so the time it needs to finish is not counted.
    const duration = Math.min((performance.now() - this.startedAt) / 1000, LIMITS.voiceMessageSeconds)
    const { recorder } = this
    if (recorder && recorder.state !== 'inactive') {
      // The listener is in place before `stop` is called. The recorder delivers its last data
      // before this event, so the chunks are complete after the wait.
      const stopped = new Promise((resolve) => recorder.addEventListener('stop', resolve, { once: true }))
      recorder.stop()
      await stopped
    }
    this.release()
    if (!keep || this.chunks.length === 0) return null
    const { mimeType, contentType, extension } = this.format
    const sound = new Uint8Array(await new Blob(this.chunks).arrayBuffer())
    if (mimeType?.startsWith('audio/webm')) markSoundStarts(sound)
    // Keeps the digits of the UTC time down to the second: 2024-05-01T10:20:30.123Z gives
    // 20240501102030.
    const time = new Date().toISOString().replace(/\D/g, '').slice(0, 14)
    // A short recording is not stretched: two seconds give about 40 levels, and no more samples
    // than that.
    const levels = resampleLevels(this.levels, Math.min(this.levels.length, LIMITS.waveformSamples))
    return {
      file: new File([sound], `sesli-mesaj-${time}.${extension}`, { type: contentType }),
      durationSec: Math.max(0.1, Math.round(duration * 10) / 10),
      waveform: levels.map((level) => Math.round(level * 255)),
    }
  }

  /**
   * May run before `start` has finished and more than once; the cleared fields leave a second call
   * nothing to stop.
   */
  release(): void {
    this.released = true
    clearInterval(this.levelTimer)
    for (const track of this.stream?.getTracks() ?? []) track.stop()
    void this.analysis?.close().catch(() => {})
    this.analysis = null
    this.stream = null
    this.recorder = null
  }

  private followLevels(stream: MediaStream): void {
    try {
      const context = new AudioContext()
      this.analysis = context
      const analyser = context.createAnalyser()
      analyser.fftSize = WINDOW
      context.createMediaStreamSource(stream).connect(analyser)
      const samples = new Uint8Array(WINDOW)
      this.levelTimer = setInterval(() => {
        analyser.getByteTimeDomainData(samples)
        // Unsigned samples rest at 128, so the distance from it is the loudness. A furthest sample
        // of 64 gives level 0.5, which `stop` stores as 128.
        const loudest = samples.reduce((most, sample) => Math.max(most, Math.abs(sample - SILENCE)), 0)
        const level = Math.min(1, loudest / SILENCE)
        this.levels.push(level)
        this.onLevel(level)
      }, LEVEL_INTERVAL_MS)
    } catch {
      // The recording can be used without its waveform.
    }
  }
}
