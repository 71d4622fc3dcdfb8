import type { RemoteAudio, VoiceEngine } from './parts'

export function createRemoteAudio(_engine: VoiceEngine): RemoteAudio {
  return {
    attach: () => {},
    detach: () => {},
    detachAll: () => {},
    applyVolumes: () => {},
    applySettings: () => {},
    gains: () => ({ voice: {}, stream: {} }),
    syncParticipant: () => {},
    dropParticipant: () => {},
    peerCue: () => {},
    quietPeerCues: () => {},
    resume: async () => {},
    recover: async () => {},
    watchInterruptions: () => {},
    unwatchInterruptions: () => {},
    check: () => {},
    destroy: () => {},
  }
}
