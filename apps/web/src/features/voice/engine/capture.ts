/** Opens the chosen microphone with the processing from the settings. */
import { mediaErrorKind, refreshDeviceLists, resolveSavedDevice } from '../../../core/voice/devices'
import { currentVoicePrefs } from '../../../core/voice/prefs'
import { browserNoiseSuppression } from './denoise'

export interface CaptureWish {
  /** null for the system's default device. */
  deviceId: string | null
  processing: MediaTrackConstraints
}

/**
 * Reads the preferences at the time of the call, so a later change needs a new wish. The browser's
 * noise suppression is requested only if `isDenoising` is false.
 */
export async function captureWish(isDenoising: boolean): Promise<CaptureWish> {
  const prefs = currentVoicePrefs()
  return {
    deviceId: await resolveSavedDevice('audioinput', prefs.inputDeviceId),
    processing: {
      echoCancellation: prefs.echoCancellation,
      noiseSuppression: browserNoiseSuppression(prefs, isDenoising),
      autoGainControl: prefs.autoGainControl,
      channelCount: 1,
    },
  }
}

export async function openCapture({ deviceId, processing }: CaptureWish): Promise<MediaStreamTrack> {
  const open = async (device?: MediaTrackConstraints) => {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: { ...processing, ...device } })
    // Browsers reveal the names of devices only once access is granted, so the lists are read
    // again after opening.
    refreshDeviceLists()
    return stream.getAudioTracks()[0]!
  }
  if (!deviceId) return open()
  try {
    // Without `exact`, Chromium always returns the default device.
    return await open({ deviceId: { exact: deviceId } })
  } catch (error) {
    // A refused permission would also apply to the default device, so it goes to the caller. After
    // other failures, such as an unplugged microphone, the default is tried once.
    if (mediaErrorKind(error) === 'denied') throw error
    return open()
  }
}
