import { Track } from 'livekit-client'
import { OwnVideo } from './ownVideo'
import { publicationOf } from './participants'
import type { Video, VoiceEngine } from './parts'
import { StreamWatching } from './watching'

export function createVideo(engine: VoiceEngine): Video {
  const own = new OwnVideo(engine)
  const streams = new StreamWatching(engine)
  return {
    setCamera: (on) => own.setCamera(on),
    setScreenShare: (on, options) => own.setScreenShare(on, options),
    setShareQuality: (resolution, fps) => own.setShareQuality(resolution, fps),
    setShareContentHint: (hint) => own.setShareContentHint(hint),
    localTrackUnpublished: (publication) => own.localTrackUnpublished(publication),
    applyGrants: () => own.applyGrants(),
    applySettings: (previous) => own.applySettings(previous),

    watch: (userId, left) => streams.watch(userId, left),
    setStreamPrefs: (userId, prefs) => streams.setStreamPrefs(userId, prefs),
    applyStreamPrefs: (userId) => streams.applyStreamPrefs(userId),
    setStreamMuted: (muted) => streams.setStreamMuted(muted),
    announceWatch: (newcomer) => streams.announceWatch(newcomer),
    receiveWatch: (payload, participant) => streams.receiveWatch(payload, participant),
    streamStarted: (userId) => streams.streamStarted(userId),
    streamEnded: (userId) => streams.streamEnded(userId),
    participantLeft: (userId) => streams.participantLeft(userId),

    attach: (userId, source, element) => {
      const kind = source === 'camera' ? Track.Source.Camera : Track.Source.ScreenShare
      const track = engine.room ? publicationOf(engine.room, userId, kind)?.track : undefined
      track?.attach(element)
      return () => {
        track?.detach(element)
      }
    },
    sampleStream: () => {
      // When the system takes a camera away, its track is muted without an event.
      own.syncOwn()
      return streams.sampleStream()
    },
    reset: () => {
      own.reset()
      streams.reset()
    },
  }
}
