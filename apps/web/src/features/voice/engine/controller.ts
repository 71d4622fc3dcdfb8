import type { VoiceController } from './parts'

/** The one engine of the page, made on first use. */
export function getVoiceController(): VoiceController {
  throw new Error('not built yet')
}
