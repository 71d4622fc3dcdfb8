/** Sample records for tests of salons. */
import type { Playback, Salon, SalonMember, SalonView } from '@kelva/contract/cinema'

/**
 * The id is part of both names, so person('11') is displayed as "Kişi 11" and a test can find that
 * text.
 */
export const person = (id: string) => ({
  id,
  displayName: `Kişi ${id}`,
  username: `kisi${id}`,
  avatarUrl: null,
  avatarArt: null,
})

/**
 * The given fields are spread last and replace the defaults: playback({ status: 'lobby' }) still
 * has position 0 and rate 1.
 */
export const playback = (fields: Partial<Playback> = {}): Playback => ({
  salonId: '1',
  seq: 1,
  status: 'playing',
  positionMs: 0,
  refServerTs: 0,
  rate: 1,
  command: null,
  actorId: null,
  reason: null,
  waitingFor: [],
  waitUntil: null,
  intermissionEndsAt: null,
  ...fields,
})

/**
 * Ready, but with nothing compared: match is null, so hasSameFile is false until a test sets it.
 */
export const salonMember = (id: string, fields: Partial<SalonMember> = {}): SalonMember => ({
  user: person(id),
  readyState: 'ready',
  match: null,
  fileDurationMs: null,
  subtitleLabel: null,
  online: true,
  ...fields,
})

/**
 * One object serves all calls of salonView. The spread there copies the top level alone, so owner
 * and remoteUserIds are shared between views and must not be changed in place.
 */
const salon: Salon = {
  id: '1',
  type: 'friends',
  channelId: '9',
  communityId: null,
  name: null,
  title: null,
  sourceType: 'youtube',
  sourceRef: 'abcdefghijk',
  durationMs: null,
  owner: person('10'),
  ownerFingerprint: null,
  remotePolicy: 'all',
  remoteUserIds: [],
  duckEnabled: true,
  waitForAll: false,
  intermissionEveryMin: null,
  slowModeSec: 0,
  plannedBreakAt: null,
  plannedBreakMin: null,
  openMics: false,
  pollMessageId: null,
  maxMembers: 10,
  endedAt: null,
}

/** A salon of the people 10, who owns it, and 11. */
export const salonView = (fields: Partial<SalonView> = {}): SalonView => ({
  ...salon,
  playback: playback(),
  members: [salonMember('10'), salonMember('11')],
  memberCount: 2,
  me: { member: true },
  serverNow: 0,
  event: null,
  ...fields,
})
