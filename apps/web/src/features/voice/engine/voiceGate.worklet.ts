/** Runs the voice gate on the audio thread. */
import { VoiceGate, type VoiceGateSettings } from './voiceGate'

// Globals of the audio thread, which the page's types do not include.
declare const currentTime: number
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: new () => AudioWorkletProcessor): void

class KelvaVoiceGate extends AudioWorkletProcessor {
  private readonly gate = new VoiceGate()
  private isEnded = false

  constructor() {
    super()
    this.port.onmessage = ({ data }: MessageEvent<Partial<VoiceGateSettings> | 'end'>) => {
      if (data === 'end') this.isEnded = true
      else this.gate.configure(data)
    }
  }

  /** Continues during silence, until it is told to end. */
  process(inputs: Float32Array[][], outputs: Float32Array[][]): boolean {
    if (this.isEnded) return false
    const level = this.gate.process(inputs[0]?.[0], outputs[0]?.[0], currentTime)
    if (level) this.port.postMessage(level)
    return true
  }
}

registerProcessor('kelva-voice-gate', KelvaVoiceGate)
