import type { VoicePrefs } from '@kelva/contract/userSettings'
import { useEffect, useState } from 'react'
import { mediaErrorKind } from '../../../core/voice/devices'
import { type OpenMicrophone, openMicrophone } from './microphone'

export interface MicrophoneState {
  /** null while it is closed or being opened. */
  mic: OpenMicrophone | null
  error: ReturnType<typeof mediaErrorKind> | null
}

const CLOSED: MicrophoneState = { mic: null, error: null }

/**
 * Keeps the microphone open while it is wanted, and opens it again when its settings change. `attempt` counts how often
 * the user has turned it on, so that a failed one can be tried again; at 0 it stays closed.
 */
export function useMicrophone(attempt: number, prefs: VoicePrefs): MicrophoneState {
  const [state, setState] = useState(CLOSED)
  const { inputDeviceId, echoCancellation, noiseSuppression, autoGainControl, enhancedNoiseSuppression } = prefs

  // biome-ignore lint/correctness/useExhaustiveDependencies: the other settings do not affect the capture
  useEffect(() => {
    if (attempt === 0) return
    let isWanted = true
    let mic: OpenMicrophone | null = null
    const fail = (error: unknown) => {
      mic?.close()
      if (isWanted) setState({ mic: null, error: mediaErrorKind(error) })
    }
    openMicrophone(
      prefs,
      () => isWanted,
      () => fail(null),
    ).then((opened) => {
      mic = opened
      if (isWanted) setState({ mic, error: null })
      else mic?.close()
    }, fail)
    return () => {
      isWanted = false
      mic?.close()
      setState(CLOSED)
    }
  }, [attempt, inputDeviceId, echoCancellation, noiseSuppression, autoGainControl, enhancedNoiseSuppression])

  const { mic } = state
  useEffect(() => mic?.setVolume(prefs.inputVolume), [mic, prefs.inputVolume])
  return state
}
