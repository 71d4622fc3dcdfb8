import { microphonePermission } from '../../core/voice/devices'

/** Whether the user could speak to a team now. Asks the device, never the user. */
export async function detectMicrophone(): Promise<boolean> {
  try {
    if ((await microphonePermission()) === 'denied') return false
    // Until the page may use one, browsers tell that there are microphones, but neither names nor identifiers.
    return (await navigator.mediaDevices.enumerateDevices()).some(({ kind }) => kind === 'audioinput')
  } catch {
    return false
  }
}
