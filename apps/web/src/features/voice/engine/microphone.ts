import type { Microphone, VoiceEngine } from './parts'

export function createMicrophone(_engine: VoiceEngine): Microphone {
  return {
    transmitting: false,
    audioContext: null,
    publish: async () => {},
    unpublish: () => {},
    drop: () => {},
    applySelf: () => {},
    applySettings: () => {},
    updateGate: () => {},
    syncPushToTalk: () => {},
    setExternalPushToTalk: () => {},
    restartIfDead: async () => true,
    setActiveSpeakers: () => {},
    forgetSpeaker: () => {},
    clearSpeakers: () => {},
    destroy: () => {},
  }
}
