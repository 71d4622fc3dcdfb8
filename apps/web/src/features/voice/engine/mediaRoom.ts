/** The setup of media rooms: the capture, the sending, and the key. */
import {
  AudioPresets,
  ExternalE2EEKeyProvider,
  Room,
  type RoomOptions,
  ScreenSharePresets,
  setLogLevel,
  type VideoEncoding,
  VideoPresets,
} from 'livekit-client'
import { resolveSavedDevice } from '../../../core/voice/devices'
import { currentVoicePrefs } from '../../../core/voice/prefs'
import type { VoiceConnection, VoiceControllerDeps } from './parts'

// Lower levels matter only to developers of the media client.
setLogLevel('warn')

const atLowPriority = (encoding: VideoEncoding): VideoEncoding => ({ ...encoding, priority: 'low' })

async function roomOptions({ webAudioMix = true }: VoiceControllerDeps): Promise<RoomOptions> {
  const prefs = currentVoicePrefs()
  const { echoCancellation, noiseSuppression, autoGainControl } = prefs
  const output = await resolveSavedDevice('audiooutput', prefs.outputDeviceId)
  return {
    adaptiveStream: true,
    dynacast: true,
    webAudioMix,
    // The client would also hang up at "beforeunload", which asks about unsaved changes and comes with every download.
    disconnectOnPageLeave: false,
    stopLocalTrackOnUnpublish: true,
    // Every media server supports the older way; most would refuse the newer one first.
    singlePeerConnection: false,
    audioCaptureDefaults: {
      deviceId: prefs.inputDeviceId ?? undefined,
      echoCancellation,
      noiseSuppression,
      autoGainControl,
    },
    videoCaptureDefaults: { deviceId: prefs.cameraDeviceId ?? undefined, resolution: VideoPresets.h720.resolution },
    audioOutput: output ? { deviceId: output } : undefined,
    publishDefaults: {
      dtx: true,
      red: true,
      audioPreset: { ...AudioPresets.music, priority: 'high' },
      simulcast: true,
      videoCodec: 'vp8',
      videoEncoding: atLowPriority(VideoPresets.h720.encoding),
      videoSimulcastLayers: [VideoPresets.h180, VideoPresets.h360],
      screenShareEncoding: atLowPriority(ScreenSharePresets.h1080fps30.encoding),
      screenShareSimulcastLayers: [ScreenSharePresets.h720fps30],
    },
  }
}

/** The room has to be encrypted, but this page does not support that. */
export class EncryptionUnavailable extends Error {
  override name = 'EncryptionUnavailable'
}

/** Creates the room of a connection, not yet connected. An encrypted room is never created without its key. */
export async function createRoom({ e2ee }: VoiceConnection, deps: VoiceControllerDeps): Promise<Room> {
  // The client's registry is for rooms that nobody disposes of; it would keep the disposed ones in memory for ever.
  Room.cleanupRegistry = false
  const options = await roomOptions(deps)
  if (!e2ee.enabled) return new Room(options)
  if (!e2ee.key || !deps.createE2EEWorker) throw new EncryptionUnavailable()
  let worker: Worker | undefined
  try {
    const keyProvider = new ExternalE2EEKeyProvider()
    await keyProvider.setKey(e2ee.key)
    worker = deps.createE2EEWorker()
    const room = new Room({ ...options, encryption: { keyProvider, worker } })
    await room.setE2EEEnabled(true)
    return room
  } catch (error) {
    worker?.terminate()
    throw new EncryptionUnavailable('', { cause: error })
  }
}

/** The audio context for the sound of the others. The media client does not export it. */
export const mixOf = (room: Room): AudioContext | undefined => Reflect.get(room, 'audioContext')

/**
 * Whether the browser blocks the sound of the others. The media client checks that only once, but the sound may start
 * later: after a moment, or at the next click on the page.
 */
export const isKeptSilent = (room: Room): boolean => !room.canPlaybackAudio && mixOf(room)?.state !== 'running'

/** Silences the room at once; the messages to the media server follow. */
export function closeRoom(room: Room): void {
  room.removeAllListeners()
  for (const { track } of room.localParticipant.trackPublications.values()) track?.stop()
  // It may be half connected, or closed already.
  room.dispose().catch(() => {})
}
