/**
 * What the parts of the voice engine know of each other. The controller owns the one connection and its media room; the
 * microphone, the sound of the others and the pictures are parts of their own, made with the engine and living as long.
 */

import type { Snowflake } from '@kelva/contract/records'
import type { VoicePrefs } from '@kelva/contract/userSettings'
import type { VoiceGrants } from '@kelva/contract/voice'
import type { LocalTrackPublication, Participant, RemoteParticipant, RemoteTrack, Room } from 'livekit-client'
import type { onEvents } from '../../../core/gateway/gateway'
import type { nativeVoice } from '../../../core/host/nativeBridge'
import type { soundCues } from '../../../core/notifications/sounds'
import type { api } from '../../../core/server/api'
import type { ScreenShareOptions, ShareFps, SharePrefs, ShareResolution } from '../../../core/voice/screenShare'
import type { StreamViewPrefs } from '../../../core/voice/session'

/** The server's answer to a join: a place in a channel, and the way into its media room. */
export interface VoiceConnection {
  connectionId: string
  channelId: Snowflake
  /** null for a private call. */
  communityId: Snowflake | null
  url: string
  token: string
  expiresAt: string
  e2ee: { enabled: boolean; key?: string | null }
  grants: Omit<VoiceGrants, 'voiceActivity'> & { voiceActivity?: boolean }
  /** For the page, while the phone's native connection carries the voice with the main token. */
  companion?: { token: string }
}

export interface VoiceControllerDeps {
  api: typeof api
  onEvents: typeof onEvents
  sounds: Pick<typeof soundCues, 'play'>
  createE2EEWorker?: () => Worker
  /** Whether remote sound runs through the page's audio graph; true when not given. */
  webAudioMix?: boolean
  nativeVoice: typeof nativeVoice | null
  /** Whether interruptions by the system (a phone call) are watched and repaired. */
  recoverInterruptions: boolean
  pttTarget?: Window
}

export type VoiceGains = Record<'voice' | 'stream', Record<Snowflake, number>>

export type OwnVoiceState = Record<'selfMute' | 'selfDeaf' | 'selfVideo' | 'selfStream', boolean>

/** What the parts may ask of the engine. Read after every wait: the room may be another one, or none. */
export interface VoiceEngine {
  readonly deps: VoiceControllerDeps
  readonly room: Room | null
  readonly connection: VoiceConnection | null
  /** Whether the phone's native connection carries the voice, so that the page neither sends nor plays any. */
  readonly usesNativeVoice: boolean
  readonly selfUserId: Snowflake | null
  /** The own microphone, headphones, camera or screen were switched, and the others in the room are to see it. */
  reportState(): void
  /** Tells the phone's native connection about microphone, deafening and volumes, where there is one. */
  syncNative(): void
  readonly microphone: Microphone
  readonly remoteAudio: RemoteAudio
  readonly video: Video
}

/** Captures, gates and publishes the own voice, and knows who speaks. */
export interface Microphone {
  /**
   * Opens the microphone when the grants allow it, also while the room is on its way, and sends it once the room stands.
   * Reports its own failures.
   */
  publish(): Promise<void>
  /** Takes the voice out of a room that goes on. */
  unpublish(): void
  /** Forgets the track of a room that is gone. */
  drop(): void
  /** Whether the own voice may be heard right now. */
  readonly transmitting: boolean
  /** The context in which the gate runs; null while there is none. */
  readonly audioContext: AudioContext | null
  /** The own microphone or headphones were switched. */
  applySelf(): void
  applySettings(previous: VoicePrefs): void
  /** Opens or closes the gate after a change of grants, mode or push-to-talk. */
  updateGate(): void
  /** Listens for the push-to-talk key exactly while it is needed. */
  syncPushToTalk(): void
  setExternalPushToTalk(active: boolean): void
  /** Whether the system ended or silenced the running capture. */
  readonly isCaptureDead: boolean
  /** Opens such a capture again. */
  restartIfDead(): Promise<void>
  setActiveSpeakers(userIds: readonly Snowflake[]): void
  forgetSpeaker(userId: Snowflake): void
  clearSpeakers(): void
  destroy(): void
}

/** Plays the other participants and keeps the session's record of what each of them sends. */
export interface RemoteAudio {
  attach(track: RemoteTrack, participant: RemoteParticipant): void
  detach(track: RemoteTrack): void
  detachAll(): void
  /** Sets how loud everybody is, or one of them. */
  applyVolumes(userId?: Snowflake): void
  applySettings(previous: VoicePrefs): void
  /** The factors at which everybody is to be heard, for the phone's native connection. */
  gains(): VoiceGains
  syncParticipant(participant: Participant): void
  dropParticipant(identity: string): void
  /** Plays that somebody came or left, except right after the own connection changed. */
  peerCue(cue: 'peer-join' | 'peer-leave', participant: Participant): void
  quietPeerCues(): void
  resume(): Promise<void>
  recover(): Promise<void>
  watchInterruptions(): void
  unwatchInterruptions(): void
  /** Looks whether the system has silenced the room; called with every sample of the link. */
  check(): void
  destroy(): void
}

/** Camera and screen of the user, and the streams that they watch. */
export interface Video {
  setCamera(on: boolean): Promise<void>
  setScreenShare(on: boolean, options?: ScreenShareOptions): Promise<void>
  setShareQuality(resolution: ShareResolution, fps: ShareFps): Promise<boolean>
  setShareContentHint(hint: SharePrefs['hint']): void
  /** Watches a stream, or none. The one watched until now is put aside, or stopped. */
  watch(userId: Snowflake | null, left?: 'aside' | 'stopped'): void
  setStreamPrefs(userId: Snowflake, prefs: Partial<StreamViewPrefs>): void
  /** Asks for the wanted size and rate of a stream that has just arrived. */
  applyStreamPrefs(userId: Snowflake): void
  setStreamMuted(muted: boolean): void
  attach(userId: Snowflake, source: 'camera' | 'screen', element: HTMLVideoElement): () => void
  /** The browser or the system ended a camera or a share. */
  localTrackUnpublished(publication: LocalTrackPublication): void
  /** Tells the room, or somebody who has just come in, whose stream this user watches. */
  announceWatch(newcomer?: string): void
  receiveWatch(payload: Uint8Array, participant: RemoteParticipant): void
  /** Takes camera and share back when the grants no longer allow them. */
  applyGrants(): void
  applySettings(previous: VoicePrefs): void
  streamStarted(userId: Snowflake): void
  streamEnded(userId: Snowflake): void
  /** Somebody left; their stream is watched again should they come back soon. */
  participantLeft(userId: Snowflake): void
  /** Measures the watched stream; called with every sample of the link. */
  sampleStream(): Promise<void>
  /** Forgets a room's pictures and reports camera and share off while the connection record stays. */
  reset(): void
}

/** What screens reach through the runtime. */
export interface VoiceController
  extends Pick<
    Video,
    | 'setCamera'
    | 'setScreenShare'
    | 'setShareQuality'
    | 'setShareContentHint'
    | 'watch'
    | 'setStreamPrefs'
    | 'setStreamMuted'
  > {
  readonly connection: VoiceConnection | null
  join(channelId: Snowflake): Promise<void>
  leave(): Promise<void>
  retry(): Promise<void>
  /** Gives up the connection while the page closes. */
  leaveOnUnload(apiOrigin: string): void
  setExternalPushToTalk(active: boolean): void
  /** Shows a participant's picture in the element until the returned function is called. */
  attachVideo(userId: Snowflake, source: 'camera' | 'screen', element: HTMLVideoElement): () => void
  /** After a click, for browsers that play no sound without one. */
  resumeAudio(): Promise<void>
  destroy(): void
}
