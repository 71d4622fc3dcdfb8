import type { Video, VoiceEngine } from './parts'

export function createVideo(_engine: VoiceEngine): Video {
  return {
    setCamera: async () => {},
    setScreenShare: async () => {},
    setShareQuality: async () => false,
    setShareContentHint: () => {},
    watch: () => {},
    setStreamPrefs: () => {},
    applyStreamPrefs: () => {},
    setStreamMuted: () => {},
    attach: () => () => {},
    localTrackUnpublished: () => {},
    announceWatch: () => {},
    receiveWatch: () => {},
    applyGrants: () => {},
    hasDismissed: () => false,
    applySettings: () => {},
    streamStarted: () => {},
    streamEnded: () => {},
    participantLeft: () => {},
    sampleStream: async () => {},
    reset: () => {},
  }
}
