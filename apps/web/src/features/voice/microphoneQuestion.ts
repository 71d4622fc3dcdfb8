/** The user's choice to speak or only to listen, asked once before the first room and stored on this device. */
import { nativeMicPermission, requestNativeMicPermission } from '../../core/host/nativeBridge'
import { mediaErrorKind, microphonePermission, refreshDeviceLists } from '../../core/voice/devices'
import { emitVoiceNotice } from '../../core/voice/notices'
import { useVoiceSelfStore } from '../../core/voice/self'

const PREJOIN_KEY = 'kelva.voice.prejoin'
const PREJOIN_CHOICES = ['granted', 'listen', 'denied'] as const
type PrejoinChoice = (typeof PREJOIN_CHOICES)[number]

export function prejoinChoice(): PrejoinChoice | null {
  try {
    const stored = localStorage.getItem(PREJOIN_KEY)
    return PREJOIN_CHOICES.find((choice) => choice === stored) ?? null
  } catch {
    return null
  }
}

export function rememberPrejoin(choice: PrejoinChoice): void {
  try {
    localStorage.setItem(PREJOIN_KEY, choice)
  } catch {
    // Without storage the next join asks again.
  }
}

/**
 * Lets the browser ask for the microphone, without keeping it open, and stores the answer. A missing microphone is
 * stored like a refusal: asking again would change nothing.
 */
export async function requestMicrophone(): Promise<'granted' | 'denied' | 'unavailable'> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    for (const track of stream.getTracks()) track.stop()
    refreshDeviceLists()
    rememberPrejoin('granted')
    return 'granted'
  } catch (error) {
    rememberPrejoin('denied')
    return mediaErrorKind(error)
  }
}

/** Whether our own question has to come before the browser's. */
export async function needsPrejoin(): Promise<boolean> {
  if (prejoinChoice()) return false
  if ((await microphonePermission()) !== 'granted') return true
  rememberPrejoin('granted')
  return false
}

/** The phone's own question replaces ours; without the microphone the user still joins, muted. */
export async function checkIosMicrophone(): Promise<void> {
  let status: string = await nativeMicPermission()
  if (status === 'prompt') status = await requestNativeMicPermission()
  else if (status === 'unknown' && !prejoinChoice()) status = await requestMicrophone()
  const { micOff, setMicOff } = useVoiceSelfStore.getState()
  if ((status !== 'denied' && status !== 'unavailable') || micOff) return
  setMicOff(true)
  emitVoiceNotice({ kind: status === 'denied' ? 'mic-denied' : 'mic-unavailable' })
}
