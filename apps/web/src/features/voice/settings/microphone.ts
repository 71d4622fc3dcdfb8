/** The microphone for tests in the settings: processed as in a room, but not transmitted. */
import type { VoicePrefs } from '@kelva/contract/userSettings'
import { refreshDeviceLists, resolveSavedDevice } from '../../../core/voice/devices'
import {
  browserNoiseSuppression,
  closeVoiceAudioContext,
  createDenoiser,
  createVoiceAudioContext,
  denoiseEnabled,
  preloadDenoiser,
} from '../engine/denoise'

const FFT_SIZE = 1024

export interface OpenMicrophone {
  /** The sound that others would hear, before the volume. */
  stream: MediaStream
  analyser: AnalyserNode
  /** The enhanced noise suppression was turned on but did not start. */
  denoiseFailed: boolean
  setVolume(percent: number): void
  close(): void
}

export const stopTracks = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop()
}

/**
 * Opens the microphone. People take long to answer the browser's question: if the microphone is not wanted any more by
 * then, it is closed again and the promise resolves to null.
 */
export async function openMicrophone(
  prefs: VoicePrefs,
  isWanted: () => boolean,
  onEnded: () => void,
): Promise<OpenMicrophone | null> {
  let denoises = denoiseEnabled(prefs)
  let denoiseFailed = false
  const giveUpDenoising = () => {
    denoises = false
    denoiseFailed = true
  }
  if (denoises) await preloadDenoiser().catch(giveUpDenoising)
  const deviceId = await resolveSavedDevice('audioinput', prefs.inputDeviceId)
  if (!isWanted()) return null

  const capture = await navigator.mediaDevices.getUserMedia({
    audio: {
      ...(deviceId && { deviceId: { ideal: deviceId } }),
      echoCancellation: prefs.echoCancellation,
      noiseSuppression: browserNoiseSuppression(prefs, denoises),
      autoGainControl: prefs.autoGainControl,
    },
  })
  const closing = [() => stopTracks(capture)]
  const close = () => {
    for (const end of closing.splice(0)) end()
  }
  try {
    refreshDeviceLists()
    if (!isWanted()) {
      close()
      return null
    }
    const track = capture.getAudioTracks()[0]!
    track.onended = onEnded
    const context = denoises ? createVoiceAudioContext(track) : new AudioContext()
    closing.push(() => closeVoiceAudioContext(context))
    const source = context.createMediaStreamSource(capture)
    closing.push(() => source.disconnect())
    const gain = context.createGain()
    const analyser = context.createAnalyser()
    analyser.fftSize = FFT_SIZE
    gain.connect(analyser)

    const denoiser = denoises ? await createDenoiser(context).catch(giveUpDenoising) : undefined
    closing.push(() => denoiser?.destroy())
    if (!isWanted()) {
      close()
      return null
    }
    let stream = capture
    if (denoiser) {
      const output = context.createMediaStreamDestination()
      source.connect(denoiser).connect(gain)
      denoiser.connect(output)
      stream = output.stream
      closing.push(() => stopTracks(output.stream))
    } else source.connect(gain)
    return {
      ...{ stream, analyser, denoiseFailed, close },
      setVolume: (percent) => {
        gain.gain.value = percent / 100
      },
    }
  } catch (error) {
    close()
    throw error
  }
}
