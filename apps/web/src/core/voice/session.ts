/** The voice room or call that the user is in. The voice controller writes this store; every screen may read it. */

import type { LiveRecording, Snowflake } from '@kelva/contract/records'
import type { VoiceGrants } from '@kelva/contract/voice'
import { create } from 'zustand'
import { onAccountChange } from '../account/accountReset'

export interface ParticipantMedia {
  camera: boolean
  screen: boolean
  screenAudio: boolean
  cameraTrack?: MediaStreamTrack
  screenTrack?: MediaStreamTrack
  streamWidth?: number
  streamHeight?: number
  streamFps?: number
  streamStartedAt?: number
}

/** One shared record, so that a selected value stays equal from call to call. */
export const NO_PARTICIPANT_MEDIA: ParticipantMedia = Object.freeze({
  camera: false,
  screen: false,
  screenAudio: false,
})

export interface StreamViewPrefs {
  quality: string
  fps: number
  volume: number
}

/** How a stream is watched until the user chooses otherwise. */
export const DEFAULT_STREAM_VIEW_PREFS: StreamViewPrefs = Object.freeze({ quality: '1080p', fps: 30, volume: 100 })

export interface VoiceLink {
  rttMs: number | null
  jitterMs: number | null
  lossPct: number | null
  /** The media server's own verdict on the connection. */
  livekit: string | null
}

/** The user's first action once they are in the room. */
export interface ArrivalWish {
  /** Switch the camera on. */
  camera?: boolean
  /** Watch this person's stream. */
  watch?: Snowflake
}

/** Open until the user answers. It keeps what they want to do in the room. */
export interface JoinQuestion extends ArrivalWish {
  channelId: Snowflake
}

export interface VoiceSession {
  /** Whether the voice service can be reached; null while unknown. */
  available: boolean | null
  status: 'idle' | 'joining' | 'connecting' | 'connected' | 'reconnecting' | 'failed'
  channelId: Snowflake | null
  communityId: Snowflake | null
  connectionId: string | null
  isCall: boolean
  e2ee: boolean
  grants: VoiceGrants | null
  cameraOn: boolean
  sharing: boolean
  shareQuality: { resolution: string; fps: number } | null
  /** Round trip in ms. */
  ping: number | null
  quality: 'good' | 'fair' | 'poor'
  highPing: boolean
  packetLoss: boolean
  qualityReasons: ('ping' | 'loss' | 'jitter' | 'server')[]
  link: VoiceLink | null
  media: Record<Snowflake, ParticipantMedia>
  speaking: Record<Snowflake, boolean>
  talking: Snowflake[]
  /** How many people watch each user's stream. */
  viewers: Record<Snowflake, number>
  /** Whose stream this user watches. */
  watching: Snowflake | null
  /** Streams that the user no longer watches: put aside for another stream or another page, or stopped. */
  leftStreams: Readonly<Record<Snowflake, 'aside' | 'stopped'>>
  streamMuted: boolean
  streamPrefs: Record<Snowflake, StreamViewPrefs>
  micIssue: 'denied' | 'unavailable' | null
  cameraIssue: 'denied' | 'unavailable' | null
  /** The channel that could not be joined because voice was unreachable. */
  unreachable: Snowflake | null
  /** The browser plays no sound until the user acts. */
  audioBlocked: boolean
  audioInterrupted: boolean
  // Questions that are open before a room is joined.
  prejoin: JoinQuestion | null
  pendingMove: JoinQuestion | null
  recordingNotice: (JoinQuestion & { recording: LiveRecording }) | null
  chatOpen: boolean
  /** Enhanced noise suppression. */
  denoise: 'off' | 'on' | 'failed'
}

const INITIAL_SESSION: VoiceSession = {
  available: null,
  status: 'idle',
  channelId: null,
  communityId: null,
  connectionId: null,
  isCall: false,
  e2ee: false,
  grants: null,
  cameraOn: false,
  sharing: false,
  shareQuality: null,
  ping: null,
  quality: 'good',
  highPing: false,
  packetLoss: false,
  qualityReasons: [],
  link: null,
  media: {},
  speaking: {},
  talking: [],
  viewers: {},
  watching: null,
  leftStreams: {},
  streamMuted: false,
  streamPrefs: {},
  micIssue: null,
  cameraIssue: null,
  unreachable: null,
  audioBlocked: false,
  audioInterrupted: false,
  prejoin: null,
  pendingMove: null,
  recordingNotice: null,
  chatOpen: false,
  denoise: 'off',
}

export const useVoiceSessionStore = create<VoiceSession>()(() => INITIAL_SESSION)

/** Changes fields of the session. Values that are there already cause no rendering. */
export function patchVoiceSession(patch: Partial<VoiceSession>): void {
  const session = useVoiceSessionStore.getState()
  const fields = Object.keys(patch) as (keyof VoiceSession)[]
  if (fields.some((field) => !Object.is(patch[field], session[field]))) useVoiceSessionStore.setState(patch)
}

/** Forgets the room that was left; what is known about the service, the devices and the panels stays. */
export function resetVoiceSession(): void {
  useVoiceSessionStore.setState(({ available, chatOpen, unreachable, micIssue, cameraIssue, denoise }) => ({
    ...INITIAL_SESSION,
    available,
    chatOpen,
    unreachable,
    micIssue,
    cameraIssue,
    denoise: denoise === 'failed' ? 'failed' : 'off',
  }))
}

/** Whether the user is in a room or call, or joining one. */
export const selectIsInVoice = ({ status, channelId }: VoiceSession): boolean => status !== 'idle' && channelId !== null

export function selectSpeaking(userId: Snowflake | null | undefined): (session: VoiceSession) => boolean {
  return (session) => (userId ? session.speaking[userId] === true : false)
}

export function selectMedia(userId: Snowflake | null | undefined): (session: VoiceSession) => ParticipantMedia {
  return (session) => (userId ? session.media[userId] : undefined) ?? NO_PARTICIPANT_MEDIA
}

/** Whether two records look the same in a tile. A replaced track is another picture, which must be attached again. */
export function sameParticipantMedia(a: ParticipantMedia, b: ParticipantMedia): boolean {
  return (
    a.camera === b.camera &&
    a.screen === b.screen &&
    a.screenAudio === b.screenAudio &&
    a.cameraTrack === b.cameraTrack &&
    a.screenTrack === b.screenTrack &&
    a.streamWidth === b.streamWidth &&
    a.streamHeight === b.streamHeight &&
    a.streamFps === b.streamFps &&
    a.streamStartedAt === b.streamStartedAt
  )
}

// Recordings whose notice the user has accepted, until the page is closed.
const acknowledgedRecordings = new Set<Snowflake>()
onAccountChange(() => acknowledgedRecordings.clear())

export function acknowledgeRecording(recordingId: Snowflake): void {
  acknowledgedRecordings.add(recordingId)
}

export function isRecordingAcknowledged(recordingId: Snowflake): boolean {
  return acknowledgedRecordings.has(recordingId)
}
