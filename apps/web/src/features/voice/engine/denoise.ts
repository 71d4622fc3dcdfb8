/**
 * Enhanced noise suppression: whether it can run here, and its loading on demand. Free of the media client, so that the
 * voice settings can try it without a room.
 */
import type { VoicePrefs } from '@kelva/contract/userSettings'

/** RNNoise knows sound of this rate alone. */
export const DENOISE_SAMPLE_RATE = 48_000
/** Within this time the audio thread ends what it is told to. */
const END_MS = 200

export type DenoiseNode = AudioNode & { destroy(): void }

export const audioWorkletSupported = (): boolean =>
  typeof AudioWorkletNode !== 'undefined' &&
  typeof AudioContext !== 'undefined' &&
  'audioWorklet' in AudioContext.prototype

export const denoiseSupported = (): boolean =>
  audioWorkletSupported() && typeof WebAssembly !== 'undefined' && typeof WebAssembly.compile === 'function'

export const denoiseEnabled = (prefs: VoicePrefs): boolean => prefs.enhancedNoiseSuppression && denoiseSupported()

/** The browser's own suppression, which must not run before the enhanced one. */
export const browserNoiseSuppression = (prefs: VoicePrefs, isDenoising: boolean): boolean =>
  prefs.noiseSuppression && !isDenoising

/** A context at the rate that the suppression needs, or at the device's own where the browser cannot convert. */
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
 * Closes a context whose source is disconnected and whose worklets have been told to end. Browsers never let go of one that
 * closes before they have.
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
