/** Salons and their members as they begin. */
import type { Playback } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import type { SalonMemberState, SalonState } from '../state'

/** The film before anybody has started it. */
export const firstPlayback = (salonId: Snowflake, status: 'scheduled' | 'lobby', now: number): Playback => ({
  salonId,
  seq: 1,
  status,
  positionMs: 0,
  refServerTs: now,
  rate: 1,
  command: null,
  actorId: null,
  reason: null,
  waitingFor: [],
  waitUntil: null,
  intermissionEndsAt: null,
})

/**
 * These have no default, so the caller must supply them.
 */
type Given = 'id' | 'type' | 'channelId' | 'communityId' | 'ownerId' | 'sourceType' | 'maxMembers' | 'openedAt'

/**
 * The given values are spread last and win over the defaults, even one passed explicitly as
 * undefined. A salon that should not begin in the lobby must therefore bring its own playback. The
 * maps are made anew on each call, so two salons never share them by default.
 */
export const newSalon = (salon: Pick<SalonState, Given> & Partial<SalonState>): SalonState => ({
  name: null,
  title: null,
  sourceRef: null,
  durationMs: null,
  eventId: null,
  ownerFingerprint: null,
  remotePolicy: 'all',
  remoteUserIds: [],
  duckEnabled: true,
  waitForAll: true,
  intermissionEveryMin: null,
  slowModeSec: 0,
  plannedBreakAt: null,
  plannedBreakMin: null,
  openMics: false,
  endedAt: null,
  playback: firstPlayback(salon.id, 'lobby', salon.openedAt),
  members: new Map(),
  watchedMs: new Map(),
  pauseRequests: new Map(),
  emptySince: null,
  sinceBreakMs: 0,
  figures: { driftMs: new Map(), bufferPauses: 0, beforeBreak: 0, afterBreak: 0 },
  ...salon,
})

/**
 * Nothing is known yet about the member's copy of the film. The caller passes seenAt, as no clock
 * is read here.
 */
export const newMember = (userId: Snowflake, seenAt: number): SalonMemberState => ({
  userId,
  readyState: 'waiting',
  fingerprint: null,
  match: null,
  subtitleLabel: null,
  isBuffering: false,
  driftMs: null,
  seenAt,
})
