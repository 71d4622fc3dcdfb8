import EncryptionWorker from 'livekit-client/e2ee-worker?worker'
import { onEvents } from '../../../core/gateway/gateway'
import { isIosDevice, isPhoneApp } from '../../../core/host/config'
import { nativeVoice } from '../../../core/host/nativeBridge'
import { soundCues } from '../../../core/notifications/sounds'
import { api } from '../../../core/server/api'
import { Engine } from './engine'
import type { VoiceController } from './parts'

let controller: VoiceController | null = null

/** The only engine of the page, created on first use. */
export function getVoiceController(): VoiceController {
  controller ??= new Engine({
    api,
    onEvents,
    sounds: soundCues,
    createE2EEWorker: () => new EncryptionWorker(),
    // There, the volume of elements cannot be changed, and a page's audio graph stops with the screen.
    webAudioMix: !isIosDevice,
    nativeVoice: isPhoneApp ? nativeVoice : null,
    recoverInterruptions: isIosDevice && !isPhoneApp,
  })
  return controller
}
