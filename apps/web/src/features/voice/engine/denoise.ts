/**
 * Enhanced noise suppression: whether it is supported, and loading it on demand. Independent of the media client, so
 * that the voice settings can test it without a room.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'

/** RNNoise works only with this sample rate. */
export const DENOISE_SAMPLE_RATE = 48_000
/** The audio thread ends its processors within this time. */
const END_MS = 200

export type DenoiseNode = AudioNode & { destroy(): void }

export const audioWorkletSupported = (): boolean =>
  typeof AudioWorkletNode !== 'undefined' &&
  typeof AudioContext !== 'undefined' &&
  'audioWorklet' in AudioContext.prototype

export const denoiseSupported = (): boolean =>
  audioWorkletSupported() && typeof WebAssembly !== 'undefined' && typeof WebAssembly.compile === 'function'

export const denoiseEnabled = (prefs: VoicePrefs): boolean => prefs.enhancedNoiseSuppression && denoiseSupported()

/** The browser's own suppression, which must not run in addition to the enhanced one. */
export const browserNoiseSuppression = (prefs: VoicePrefs, isDenoising: boolean): boolean =>
  prefs.noiseSuppression && !isDenoising

/** A context with the sample rate of the suppression, or with the device's own where the browser cannot convert. */
export function createVoiceAudioContext(track: MediaStreamTrack): AudioContext {
  let context: AudioContext | undefined
  try {
    context = new AudioContext({ latencyHint: 'interactive', sampleRate: DENOISE_SAMPLE_RATE })
    context.createMediaStreamSource(new MediaStream([track])).disconnect()
    return context
  } catch {
    void context?.close().catch(() => {})
    return new AudioContext({ latencyHint: 'interactive' })
  }
}

/**
 * Closes a context whose source is disconnected and whose worklets were told to end. If it is closed before they have
 * ended, browsers never release it.
 */
export function closeVoiceAudioContext(context: AudioContext): void {
  setTimeout(() => void context.close().catch(() => {}), END_MS)
}

export async function preloadDenoiser(): Promise<void> {
  const { preloadRnnoise } = await import('./rnnoise')
  await preloadRnnoise()
}

export async function createDenoiser(context: AudioContext): Promise<DenoiseNode> {
  const { createRnnoiseNode } = await import('./rnnoise')
  return createRnnoiseNode(context)
}
