/** Salons in which people watch one film together: what page and platform agree on. */
import type { IsoTime, Snowflake } from './records'

/** Every list by type keeps this order. */
export const SALON_TYPES = ['duo', 'friends', 'community'] as const
export type SalonType = (typeof SALON_TYPES)[number]

export type SalonSource = 'youtube' | 'local_file' | 'screen'
export type RemotePolicy = 'all' | 'selected' | 'owner'

export const CINEMA_LIMITS = {
  duoMembers: 2,
  friendsMembers: 10,
  /** Larger salons cannot turn into a screen share. */
  privateSourceMaxMembers: 10,
  /** Larger salons wait for nobody who buffers. */
  bufferPauseMaxMembers: 10,
  communityMembers: 200,
  communityMembersMin: 11,
  communityMembersMax: 500,
  /** Between a command to play and the moment the film runs, so that it reaches everybody in time. */
  playLeadMs: 300,
  countdownMs: 3000,
  seekDebounceMs: 250,
  /** A stall must last this long before it is reported. */
  bufferReportMs: 1500,
  bufferWaitMs: 20_000,
  driftCheckMs: 500,
  driftReportMs: 5000,
  /** Below it nothing is corrected. */
  driftOkMs: 150,
  /** Above it the player seeks. */
  driftSeekMs: 1000,
  /** Below it the speed returns to normal. */
  driftSettleMs: 50,
  rateSlow: 0.95,
  rateFast: 1.05,
  badgeWarnMs: 1000,
  clockSamples: 5,
  clockRefreshMs: 60_000,
  clockResyncRttMs: 400,
  systemMergeMs: 10_000,
  nameMax: 80,
  titleMax: 120,
  subtitleLabelMax: 40,
  maxDurationMs: 43_200_000,
  presenceTimeoutMs: 90_000,
  emptyEndMs: 600_000,
  watchTickMs: 15_000,
  /** The lobby of a planned showing opens this long before its event. */
  showingLobbyLeadMs: 900_000,
  showingSlowModeSec: 10,
  slowModeMaxSec: 21_600,
  seatsShown: 24,
  pauseRequestWindowMs: 300_000,
  /** Watching less leaves no entry in the history. */
  historyMinSeconds: 1200,
  intermissionDefaultMin: 10,
  intermissionMaxMin: 60,
  nudgeEveryMs: 60_000,
  reactionsShownMax: 20,
  reactionFloatMs: 2000,
  notesMax: 200,
  historyNotesMax: 50,
} as const

/** How many of each are allowed in which time. */
export const CINEMA_RATE_LIMITS = {
  command: { limit: 2, windowMs: 1000 },
  reaction: { limit: 1, windowMs: 1000 },
  pauseRequest: { limit: 1, windowMs: 300_000 },
  nudge: { limit: 1, windowMs: 60_000 },
  noCopy: { limit: 1, windowMs: 120_000 },
  report: { limit: 12, windowMs: 10_000 },
  ping: { limit: 20, windowMs: 10_000 },
  create: { limit: 10, windowMs: 3_600_000 },
  member: { limit: 30, windowMs: 60_000 },
  validate: { limit: 30, windowMs: 60_000 },
} as const

export const CINEMA_REACTIONS = ['\u2764\uFE0F', '😂', '😮', '👏', '🔥', '😢'] as const

// ── Records ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface CinemaUser {
  id: Snowflake
  displayName: string
  username: string
  avatarUrl: string | null
  avatarArt: string | null
  bot?: boolean
}

/** Shows whether two people have the same film, without revealing it. */
export interface FileFingerprint {
  durationMs: number
  sizeBytes: number
  /** 64 hexadecimal digits. */
  sampleHash: string
}

export interface Salon {
  id: Snowflake
  type: SalonType
  channelId: Snowflake
  communityId: Snowflake | null
  name: string | null
  title: string | null
  sourceType: SalonSource
  /** The video's identifier on the video site. */
  sourceRef: string | null
  durationMs: number | null
  owner: CinemaUser
  /** The fingerprint of the owner's own copy. */
  ownerFingerprint: FileFingerprint | null
  remotePolicy: RemotePolicy
  remoteUserIds: Snowflake[]
  /** Whether the film lowers its voice while people talk. */
  duckEnabled: boolean
  waitForAll: boolean
  intermissionEveryMin: number | null
  slowModeSec: number
  plannedBreakAt: number | null
  plannedBreakMin: number | null
  openMics: boolean
  pollMessageId: Snowflake | null
  maxMembers: number
  endedAt: IsoTime | null
}

/** The running salon of a conversation or channel, as everybody there sees it. */
export interface ChannelSalon extends Salon {
  memberCount: number
  memberIds: Snowflake[]
}

export type PlaybackStatus = 'scheduled' | 'lobby' | 'countdown' | 'playing' | 'paused' | 'intermission' | 'ended'

/** What everybody's player should do; each state replaces the ones with a lower `seq`. Times are the server's, in ms. */
export interface Playback {
  salonId: Snowflake
  seq: number
  status: PlaybackStatus
  /** The film's position at `refServerTs`. */
  positionMs: number
  refServerTs: number
  rate: number
  command: 'play' | 'pause' | 'seek' | 'start' | 'resume' | null
  actorId: Snowflake | null
  reason: string | null
  /** Whom a pause for buffering waits for, and until when. */
  waitingFor: Snowflake[]
  waitUntil: number | null
  intermissionEndsAt: number | null
}

export type ReadyState = 'waiting' | 'loading' | 'ready' | 'mismatch'

export interface SalonMember {
  user: CinemaUser
  readyState: ReadyState
  /** How the member's file compares with the owner's; `match` and `same_file` are alike. */
  match: string | null
  fileDurationMs: number | null
  subtitleLabel: string | null
  online: boolean
}

export interface SalonMembersUpdate {
  salonId: Snowflake
  upsert?: SalonMember[]
  remove?: Snowflake[]
  memberCount: number
  /** How far members are from the film's expected position, in ms. */
  drift?: Record<Snowflake, number>
}

/** How often each reaction was sent since the last time. */
export interface SalonReactions {
  salonId: Snowflake
  counts: Record<string, number>
}

/** A moment of the film that somebody wrote about in the salon's chat. */
export interface SalonNote {
  messageId: Snowflake
  mediaTsMs: number
  authorId: Snowflake | null
  preview: string
}

export interface SalonView extends Salon {
  playback: Playback
  members: SalonMember[]
  memberCount: number
  me: { member: boolean }
  serverNow: number
  event: { id: Snowflake; name: string; startsAt: IsoTime } | null
  pauseRequests?: number
}

export interface WatchedEntry {
  id: Snowflake
  title: string | null
  sourceType: SalonSource
  watchedAt: IsoTime
  watchedSeconds: number
  notes: SalonNote[]
  members: CinemaUser[]
}

// ── Rules ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** The status at `serverNow`: a countdown that has run out counts as playing. */
export function projectPlaybackStatus(
  { status, refServerTs }: Pick<Playback, 'status' | 'refServerTs'>,
  serverNow: number,
): PlaybackStatus {
  return status === 'countdown' && serverNow >= refServerTs ? 'playing' : status
}

/** The film's position for everybody at `serverNow`. */
export function expectedPositionMs(
  { status, positionMs, refServerTs, rate }: Pick<Playback, 'status' | 'positionMs' | 'refServerTs' | 'rate'>,
  serverNow: number,
  durationMs?: number | null,
): number {
  const runs = status === 'playing' || status === 'countdown'
  const position = positionMs + (runs ? Math.max(0, serverNow - refServerTs) * rate : 0)
  return Math.max(0, Math.round(durationMs ? Math.min(position, durationMs) : position))
}

/** A member with a different file counts too: they have been warned, and may start anyway. */
export const countsAsReady = ({ readyState }: Pick<SalonMember, 'readyState'>): boolean =>
  readyState === 'ready' || readyState === 'mismatch'

/** Whether the person may command playback. */
export function hasRemote(
  salon: Pick<Salon, 'sourceType' | 'remotePolicy' | 'remoteUserIds'> & { ownerId: Snowflake },
  userId: Snowflake,
): boolean {
  if (userId === salon.ownerId) return true
  if (salon.sourceType === 'screen' || salon.remotePolicy === 'owner') return false
  return salon.remotePolicy === 'all' || salon.remoteUserIds.includes(userId)
}
