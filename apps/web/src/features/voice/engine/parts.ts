/**
 * The interfaces between the parts of the voice engine. The controller has the one connection and its media room; the
 * microphone, the sound of the others and the pictures are separate parts, created with the engine and living as long.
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

/** The server's answer to a join: a place in a channel, and the address and token of its media room. */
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
  /** Whether to detect and repair interruptions by the system, such as a phone call. */
  recoverInterruptions: boolean
  pttTarget?: Window
}

export type VoiceGains = Record<'voice' | 'stream', Record<Snowflake, number>>

export type OwnVoiceState = Record<'selfMute' | 'selfDeaf' | 'selfVideo' | 'selfStream', boolean>

/** What the parts can use of the engine. Read it again after every wait: the room may have changed or closed. */
export interface VoiceEngine {
  readonly deps: VoiceControllerDeps
  readonly room: Room | null
  readonly connection: VoiceConnection | null
  /** Whether the phone's native connection carries the voice, so that the page neither sends nor plays sound. */
  readonly usesNativeVoice: boolean
  readonly selfUserId: Snowflake | null
  /** Call it after switching the microphone, headphones, camera or screen, so that the others in the room see it. */
  reportState(): void
  /** Sends microphone, deafening and volumes to the phone's native connection, where there is one. */
  syncNative(): void
  readonly microphone: Microphone
  readonly remoteAudio: RemoteAudio
  readonly video: Video
}

/** Captures, gates and publishes the user's voice, and knows who speaks. */
export interface Microphone {
  /**
   * Opens the microphone if the grants allow it, also while the room is connecting, and publishes it once the room is
   * connected. Reports its own failures.
   */
  publish(): Promise<void>
  /** Removes the voice from a room that stays open. */
  unpublish(): void
  /** Forgets the track of a closed room. */
  drop(): void
  /** Whether the user's voice is transmitted at the moment. */
  readonly transmitting: boolean
  /** The audio context of the gate; null while there is none. */
  readonly audioContext: AudioContext | null
  /** Call it after the microphone or the headphones were switched. */
  applySelf(): void
  applySettings(previous: VoicePrefs): void
  /** Opens or closes the gate after a change of grants, mode or push-to-talk. */
  updateGate(): void
  /** Listens for the push-to-talk key only while it is needed. */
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

/** Plays the other participants and records in the session what each of them sends. */
export interface RemoteAudio {
  attach(track: RemoteTrack, participant: RemoteParticipant): void
  detach(track: RemoteTrack): void
  detachAll(): void
  /** Sets the volume of everybody, or of one person. */
  applyVolumes(userId?: Snowflake): void
  applySettings(previous: VoicePrefs): void
  /** The volume factors of all participants, for the phone's native connection. */
  gains(): VoiceGains
  syncParticipant(participant: Participant): void
  dropParticipant(identity: string): void
  /** Plays the sound for a person who came or left, except right after the user's own connection changed. */
  peerCue(cue: 'peer-join' | 'peer-leave', participant: Participant): void
  quietPeerCues(): void
  resume(): Promise<void>
  recover(): Promise<void>
  watchInterruptions(): void
  unwatchInterruptions(): void
  /** Checks whether the system has silenced the room; called with every measurement of the connection. */
  check(): void
  destroy(): void
}

/** The user's camera and screen, and the streams that they watch. */
export interface Video {
  setCamera(on: boolean): Promise<void>
  setScreenShare(on: boolean, options?: ScreenShareOptions): Promise<void>
  setShareQuality(resolution: ShareResolution, fps: ShareFps): Promise<boolean>
  setShareContentHint(hint: SharePrefs['hint']): void
  /** Watches a stream, or none. The earlier one is put aside, or stopped. */
  watch(userId: Snowflake | null, left?: 'aside' | 'stopped'): void
  setStreamPrefs(userId: Snowflake, prefs: Partial<StreamViewPrefs>): void
  /** Requests the preferred size and frame rate of a stream that has just arrived. */
  applyStreamPrefs(userId: Snowflake): void
  setStreamMuted(muted: boolean): void
  attach(userId: Snowflake, source: 'camera' | 'screen', element: HTMLVideoElement): () => void
  /** Called when the browser or the system has ended a camera or a share. */
  localTrackUnpublished(publication: LocalTrackPublication): void
  /** Tells the room, or a person who has just joined, whose stream this user watches. */
  announceWatch(newcomer?: string): void
  receiveWatch(payload: Uint8Array, participant: RemoteParticipant): void
  /** Stops camera and share when the grants do not allow them any more. */
  applyGrants(): void
  applySettings(previous: VoicePrefs): void
  streamStarted(userId: Snowflake): void
  streamEnded(userId: Snowflake): void
  /** Somebody left; if they come back soon, their stream is watched again. */
  participantLeft(userId: Snowflake): void
  /** Measures the watched stream; called with every measurement of the connection. */
  sampleStream(): Promise<void>
  /** Forgets a room's pictures and reports camera and share as off, but keeps the connection record. */
  reset(): void
}

/** The functions that screens call through the runtime. */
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
