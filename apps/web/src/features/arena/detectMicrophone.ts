import { microphonePermission, toldSoon } from '../../core/voice/devices'

/** Whether the user could speak to a team now. Asks the device, never the user. */
export async function detectMicrophone(): Promise<boolean> {
  try {
    if ((await microphonePermission()) === 'denied') return false
    // Until the page may use one, browsers tell that there are microphones, but neither names nor identifiers.
    const devices = await toldSoon(navigator.mediaDevices.enumerateDevices())
    return !devices || devices.some(({ kind }) => kind === 'audioinput')
  } catch {
    return false
  }
}
