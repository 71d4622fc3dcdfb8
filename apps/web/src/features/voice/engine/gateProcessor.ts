import { closeVoiceAudioContext, createDenoiser, createVoiceAudioContext, type DenoiseNode } from './denoise'
import type { VoiceGateLevel, VoiceGateSettings } from './voiceGate'
import gateUrl from './voiceGate.worklet?worker&url'

const MAX_GAIN = 2

export interface VoiceGateConfig extends VoiceGateSettings {
  /** In percent, 0 to 200. */
  inputVolume: number
}

interface Graph {
  context: AudioContext
  source: MediaStreamAudioSourceNode
  input: GainNode
  gate: AudioWorkletNode
  output: MediaStreamAudioDestinationNode
}

/**
 * The path of the user's voice: microphone → noise suppression, while it is on → input volume → gate → room. It has its
 * own audio context, so that everything can be released and an idle one keeps no sound card awake.
 */
export class VoiceGateProcessor {
  readonly name = 'kelva-voice-gate'
  private graph: Graph | null = null
  private denoiser: DenoiseNode | null = null
  private wantsDenoiser = false

  constructor(
    private config: VoiceGateConfig,
    private readonly onLevel: (level: VoiceGateLevel) => void,
  ) {}

  /** The track that the room receives. It stays the same when the microphone changes. */
  get processedTrack(): MediaStreamTrack | null {
    return this.graph?.output.stream.getAudioTracks()[0] ?? null
  }

  get audioContext(): AudioContext | null {
    return this.graph?.context ?? null
  }

  get denoising(): boolean {
    return this.denoiser !== null
  }

  async init(track: MediaStreamTrack): Promise<void> {
    const context = createVoiceAudioContext(track)
    // A context created long after the last click may be suspended at first.
    context.resume().catch(() => {})
    try {
      await context.audioWorklet.addModule(gateUrl)
      this.build(context, track)
    } catch (error) {
      context.close().catch(() => {})
      throw error
    }
  }

  private build(context: AudioContext, track: MediaStreamTrack): void {
    const gate = new AudioWorkletNode(context, this.name, {
      numberOfInputs: 1,
      numberOfOutputs: 1,
      outputChannelCount: [1],
      channelCount: 1,
      channelCountMode: 'explicit',
    })
    gate.port.onmessage = ({ data }: MessageEvent<VoiceGateLevel>) => this.onLevel(data)
    const source = context.createMediaStreamSource(new MediaStream([track]))
    this.graph = { context, source, input: context.createGain(), gate, output: context.createMediaStreamDestination() }
    this.graph.input.connect(gate).connect(this.graph.output)
    this.wire()
    this.push()
  }

  /** Continues with another microphone. Throws where the browser cannot convert its sample rate for the context. */
  restart(track: MediaStreamTrack): void {
    if (!this.graph) return
    const { context, source } = this.graph
    this.graph.source = context.createMediaStreamSource(new MediaStream([track]))
    source.disconnect()
    this.wire()
  }

  update(config: Partial<VoiceGateConfig>): void {
    this.config = { ...this.config, ...config }
    this.push()
  }

  /** Switches the noise suppression while the voice continues; resolves to whether it runs now. */
  async setDenoise(on: boolean): Promise<boolean> {
    this.wantsDenoiser = on
    if (!on && this.denoiser) {
      this.denoiser.disconnect()
      this.denoiser.destroy()
      this.denoiser = null
      this.wire()
    }
    const { graph } = this
    if (!on || this.denoiser || !graph) return this.denoising
    const denoiser = await createDenoiser(graph.context).catch(() => null)
    if (this.graph === graph && this.wantsDenoiser && !this.denoiser && denoiser) {
      this.denoiser = denoiser
      this.wire()
    } else {
      denoiser?.destroy()
    }
    return this.denoising
  }

  destroy(): void {
    const { graph, denoiser } = this
    this.graph = null
    this.denoiser = null
    if (!graph) return
    graph.gate.port.onmessage = null
    for (const track of graph.output.stream.getTracks()) track.stop()
    graph.source.disconnect()
    graph.gate.port.postMessage('end')
    denoiser?.destroy()
    closeVoiceAudioContext(graph.context)
  }

  private wire(): void {
    if (!this.graph) return
    const { source, input } = this.graph
    source.disconnect()
    if (this.denoiser) source.connect(this.denoiser).connect(input)
    else source.connect(input)
  }

  private push(): void {
    if (!this.graph) return
    const { inputVolume, ...settings } = this.config
    this.graph.input.gain.value = Math.min(MAX_GAIN, Math.max(0, inputVolume / 100))
    this.graph.gate.port.postMessage(settings)
  }
}
