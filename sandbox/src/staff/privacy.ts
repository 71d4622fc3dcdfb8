/** What people have asked about their data, and the accounts that an authority wants kept. */

import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import type { PrivacyFilter } from '@kelva/contract/staff/choices'
import { type LegalHold, PRIVACY_DEADLINE_DAYS, type PrivacyRequest } from '@kelva/contract/staff/privacy'
import type { LegalHoldRequest, PrivacyRequestCreate, PrivacyRequestUpdate } from '@kelva/contract/staff/requests'
import type { z } from 'zod'
import type { Platform } from '../platform'
import { conflict, notFound, unknown } from '../refusals'
import type { Account, World } from '../state'
import { userView } from '../views'

/**
 * Stores privacy requests and legal holds in world.staff with times as numbers and people as
 * identifiers, and converts both to the contract's shape when they are shown. The due date is not
 * stored but worked out from receivedAt whenever it is needed. A request is added, then changed in
 * place, and both steps are logged. A hold is placed at once, but askForRelease merely hands over
 * a carryOut that ends it later. Nothing here deletes a record: closedAt and releasedAt tell what
 * is over.
 */
export interface PrivacyRequestState
  extends Omit<PrivacyRequest, 'user' | 'receivedAt' | 'dueAt' | 'closedAt' | 'handledBy'> {
  userId: Snowflake | null
  receivedAt: number
  closedAt: number | null
  handledBy: Snowflake | null
}

/**
 * While the hold is active both releasedBy and releasedAt are null, and they are set together. One
 * account can have several active holds if their references differ.
 */
export interface HoldState {
  id: Snowflake
  userId: Snowflake
  reference: string
  reason: string
  createdBy: Snowflake
  createdAt: number
  releasedBy: Snowflake | null
  releasedAt: number | null
}

// ── Requests ────────────────────────────────────────────────────────────────────────────────────────────────────────

export const dueAt = ({ receivedAt }: PrivacyRequestState) => receivedAt + PRIVACY_DEADLINE_DAYS * DAY_MS

/** Oldest first. */
export function privacyRequests(world: World, filter: PrivacyFilter): PrivacyRequestState[] {
  // Every overdue request is also open. The comparison is strict, so a request due at this very
  // millisecond is not overdue yet.
  const fits: Record<PrivacyFilter, (request: PrivacyRequestState) => boolean> = {
    open: ({ closedAt }) => closedAt === null,
    overdue: (request) => request.closedAt === null && dueAt(request) < world.now(),
    closed: ({ closedAt }) => closedAt !== null,
    all: () => true,
  }
  // The values come in the order they were added, so a request entered late with an early
  // receivedAt still stands last.
  return [...world.staff.privacyRequests.values()].filter(fits[filter])
}

export function privacyRequestView({ world, staff }: Platform, request: PrivacyRequestState): PrivacyRequest {
  // Takes the stored forms out of the record, so that the spread below passes on neither userId
  // nor raw times.
  const { userId, receivedAt, closedAt, handledBy, ...fields } = request
  return {
    ...fields,
    user: staff.person(userId),
    receivedAt: world.iso(receivedAt),
    dueAt: world.iso(dueAt(request)),
    closedAt: closedAt === null ? null : world.iso(closedAt),
    handledBy: staff.person(handledBy),
  }
}

export function addPrivacyRequest(
  { world, staff }: Platform,
  actor: Account,
  { username, receivedAt, ...given }: z.infer<typeof PrivacyRequestCreate>,
) {
  // Looked up before anything is stored, so an unknown name leaves no request behind. Without a
  // username the request belongs to no account.
  const userId = username ? requireAccount(world, username).user.id : null
  // A receivedAt one hour ahead becomes the present, one from last week is kept and brings the due
  // date forward by a week, and a missing one counts as now.
  const request: PrivacyRequestState = {
    id: world.newId(),
    ...given,
    status: 'OPEN',
    userId,
    resolution: null,
    // The browser's clock may be ahead, but nothing can have been received in the future.
    receivedAt: Math.min(receivedAt ? Date.parse(receivedAt) : world.now(), world.now()),
    closedAt: null,
    handledBy: null,
  }
  world.staff.privacyRequests.set(request.id, request)
  // The log gets these two fields, not the requester's name or address.
  const { kind, channel } = given
  staff.log(actor, 'PRIVACY_REQUEST_CREATE', { type: 'PRIVACY_REQUEST', id: request.id }, { kind, channel })
  return request
}

export function changePrivacyRequest(
  { world, staff }: Platform,
  actor: Account,
  requestId: Snowflake,
  { status, resolution }: z.infer<typeof PrivacyRequestUpdate>,
) {
  const request = world.staff.privacyRequests.get(requestId)
  if (!request) throw notFound('Başvuru bulunamadı.')
  // Read before the assignment below overwrites it, since the log needs both values.
  const old = request.status
  // Undefined leaves the answer as it is, while an empty text clears it to null.
  if (resolution !== undefined) request.resolution = resolution || null
  if (status) {
    // Going from DONE to REJECTED keeps the first closing time. Any status that does not close
    // sets closedAt back to null.
    const isClosed = status === 'DONE' || status === 'REJECTED'
    Object.assign(request, { status, closedAt: isClosed ? (request.closedAt ?? world.now()) : null })
  }
  // Whoever made the latest change counts as the handler, even if it touched just the answer.
  request.handledBy = actor.user.id
  // The answer is meant for the requester, so the log leaves it out.
  const change = {
    ...(status && { old, new: status }),
    ...(resolution !== undefined && { resolutionLength: resolution.length }),
  }
  // Parts that were not sent are missing from the entry: setting the answer to "Tamam" alone logs
  // a resolutionLength of 5 and no status.
  staff.log(actor, 'PRIVACY_REQUEST_UPDATE', { type: 'PRIVACY_REQUEST', id: requestId }, change)
}

function requireAccount(world: World, username: string): Account {
  // Erased accounts are passed over, and the username must match exactly, capitals included.
  const found = [...world.accounts.values()].find(({ user, erasedAt }) => !erasedAt && user.username === username)
  if (!found) throw unknown('USER')
  return found
}

// ── Legal holds ─────────────────────────────────────────────────────────────────────────────────────────────────────

const holdTarget = (world: World, { id, userId }: HoldState) =>
  ({ type: 'LEGAL_HOLD', id, label: `@${userView(world, userId).username}` }) as const

/**
 * The deletion date is read from the account at each call, so a change there shows up without
 * touching the hold.
 */
export function holdView({ world, staff }: Platform, hold: HoldState, viewer: Account): LegalHold {
  const { userId, createdBy, createdAt, releasedBy, releasedAt, ...fields } = hold
  return {
    ...fields,
    user: userView(world, userId),
    createdBy: staff.person(createdBy),
    createdAt: world.iso(createdAt),
    deletionScheduledAt: world.accounts.get(userId)?.deletionScheduledAt ?? null,
    pendingApproval: staff.pendingFor('LEGAL_HOLD', hold.id, viewer),
    releasedBy: staff.person(releasedBy),
    releasedAt: releasedAt === null ? null : world.iso(releasedAt),
  }
}

export function placeHold(
  { world, staff }: Platform,
  actor: Account,
  { username, reference, reason }: z.infer<typeof LegalHoldRequest>,
) {
  const userId = requireAccount(world, username).user.id
  // The same reference may be used for other accounts, and again for this one once the earlier
  // hold is released.
  const isKnown = [...world.staff.holds.values()].some(
    (hold) => hold.userId === userId && hold.reference === reference && !hold.releasedAt,
  )
  if (isKnown) throw conflict('Bu hesap bu dayanakla zaten saklanıyor.')
  const hold: HoldState = {
    id: world.newId(),
    userId,
    reference,
    reason,
    createdBy: actor.user.id,
    createdAt: world.now(),
    releasedBy: null,
    releasedAt: null,
  }
  world.staff.holds.set(hold.id, hold)
  staff.log(actor, 'LEGAL_HOLD_PLACE', holdTarget(world, hold), { reason, reference })
}

export function askForRelease({ world, staff }: Platform, actor: Account, holdId: Snowflake, reason: string) {
  const hold = world.staff.holds.get(holdId)
  // An unknown hold and a released one give the same answer.
  if (!hold || hold.releasedAt) throw notFound('Etkin yasal saklama bulunamadı.')
  const target = holdTarget(world, hold)
  // The approval's label also carries the reference, which tells several holds on one account
  // apart; the log entry keeps the plain username.
  return staff.hold(actor, {
    action: 'LEGAL_HOLD_RELEASE',
    target: { ...target, label: `${target.label} · ${hold.reference}` },
    reason,
    about: [hold.userId],
    // Runs when the release is carried out, so releasedAt is that moment and not the time of
    // asking. The actor is still the person who asked, and the label keeps the username from back
    // then.
    carryOut: () => {
      Object.assign(hold, { releasedBy: actor.user.id, releasedAt: world.now() })
      staff.log(actor, 'LEGAL_HOLD_RELEASE', target, { reason })
    },
  })
}
