/** The noise suppression itself. Its script and its WebAssembly are files of their own. */
import { loadRnnoise, RnnoiseWorkletNode } from '@sapphi-red/web-noise-suppressor'
import plainUrl from '@sapphi-red/web-noise-suppressor/rnnoise.wasm?url'
import simdUrl from '@sapphi-red/web-noise-suppressor/rnnoise_simd.wasm?url'
import workletUrl from '@sapphi-red/web-noise-suppressor/rnnoiseWorklet.js?url'
import { DENOISE_SAMPLE_RATE, type DenoiseNode } from './denoise'
import openPortsUrl from './openPorts.worklet?worker&url'

let program: Promise<ArrayBuffer> | null = null

async function loadProgram(): Promise<ArrayBuffer> {
  const binary = await loadRnnoise({ url: plainUrl, simdUrl })
  // Check it here: on the audio thread, invalid code would silently mute the voice.
  await WebAssembly.compile(binary)
  return binary
}

/** A failed load is forgotten, so that the next call tries again. */
export function preloadRnnoise(): Promise<ArrayBuffer> {
  program ??= loadProgram().catch((error) => {
    program = null
    throw error
  })
  return program
}

export async function createRnnoiseNode(context: AudioContext): Promise<DenoiseNode> {
  if (context.sampleRate !== DENOISE_SAMPLE_RATE) throw new Error(`no noise suppression at ${context.sampleRate} Hz`)
  const { audioWorklet } = context
  const loading = audioWorklet.addModule(openPortsUrl).then(() => audioWorklet.addModule(workletUrl))
  const [wasmBinary] = await Promise.all([preloadRnnoise(), loading])
  const node = new RnnoiseWorkletNode(context, { maxChannels: 1, wasmBinary })
  node.channelCount = 1
  node.channelCountMode = 'explicit'
  return node
}
