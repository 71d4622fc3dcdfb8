/** Leave to read private conversations: asked for by one person, opened by another, over after an hour. */

import type { Snowflake } from '@kelva/contract/records'
import { snowflakeTime } from '@kelva/contract/snowflake'
import {
  type ContentAccessGrant,
  GRANT_LIFETIME_MS,
  type GrantNotice,
  type GrantStatus,
  type PrivateConversation,
} from '@kelva/contract/staff/content'
import type { GrantRequest } from '@kelva/contract/staff/contentRequests'
import type { z } from 'zod'
import type { Platform } from '../platform'
import { conflict, forbidden, invalid, notFound } from '../refusals'
import { audienceOf } from '../rights'
import type { Account, MessageState, World } from '../state'
import { lastMessageOf, userView } from '../views'
import { findWritten, isPublicPlace, placeOf } from './content'
import type { Target } from './state'

/**
 * Keeps requests to read a private conversation and decides who may read because of them.
 * `askForAccess` finds the message in question, stores a PENDING grant and gives `staff.hold` two
 * callbacks: `carryOut` makes the grant ACTIVE, `dropped` makes it REJECTED, both by changing the
 * same object that lies in `world.staff.grants`. Expiry is not stored but worked out on reading:
 * `grantView` and `requireOpenGrant` both go through `grantStatus`. `closeGrant` ends an open
 * grant early, while `recordNotice` also works after the end, because it asks only for a past
 * activation.
 */
export interface GrantState {
  id: Snowflake
  /** A grant whose time is over still says that it is open here; use `grantStatus`. */
  status: Exclude<GrantStatus, 'EXPIRED'>
  channelId: Snowflake
  anchorId: Snowflake
  reason: string
  reportId: Snowflake | null
  legalReference: string | null
  requestedBy: Snowflake
  createdAt: number
  activatedAt: number | null
  notice: GrantNotice | null
}

/**
 * Null until the grant is activated, so a waiting or rejected one has no end.
 */
const endOf = ({ activatedAt }: GrantState) => (activatedAt === null ? null : activatedAt + GRANT_LIFETIME_MS)

/**
 * The end belongs to the time after it: at exactly `activatedAt + GRANT_LIFETIME_MS` the answer is
 * EXPIRED. The `!` holds because `carryOut` sets ACTIVE and `activatedAt` together. Other states
 * pass through, so a CLOSED grant stays CLOSED when its time is over.
 */
export const grantStatus = (grant: GrantState, now: number): GrantStatus =>
  grant.status === 'ACTIVE' && endOf(grant)! <= now ? 'EXPIRED' : grant.status

/** Those who talk there; for a channel its name says enough. */
const participantsOf = (world: World, channelId: Snowflake) => world.conversations.get(channelId)?.memberIds ?? []

export const grantTarget = (world: World, { id, channelId }: GrantState): Target => {
  const { communityName, channelName } = placeOf(world, channelId)
  const names = participantsOf(world, channelId).map((userId) => `@${userView(world, userId).username}`)
  return { type: 'CONTENT_GRANT', id, label: names.join(', ') || `${communityName} › #${channelName}` }
}

export function grantView(platform: Platform, grant: GrantState, viewer: Account): ContentAccessGrant {
  const { world } = platform
  // What is taken out here goes to the client in another form. The rest is spread as it is, so a
  // field added to `GrantState` is sent too unless it is taken out here. The worked-out status has
  // to follow the spread, or the stored one would win.
  const { channelId, requestedBy, createdAt, activatedAt, ...fields } = grant
  const status = grantStatus(grant, platform.now())
  const expiresAt = endOf(grant)
  return {
    ...fields,
    status,
    place: placeOf(world, channelId),
    participants: participantsOf(world, channelId).map((userId) => userView(world, userId)),
    requestedBy: userView(world, requestedBy),
    createdAt: world.iso(createdAt),
    activatedAt: activatedAt === null ? null : world.iso(activatedAt),
    expiresAt: expiresAt === null ? null : world.iso(expiresAt),
    canView: status === 'ACTIVE' && requestedBy === viewer.user.id,
  }
}

export function requireGrant(world: World, grantId: Snowflake): GrantState {
  const grant = world.staff.grants.get(grantId)
  if (!grant) throw notFound('Erişim isteği bulunamadı.')
  return grant
}

/** The grant, if it is open to this person now. */
export function requireOpenGrant(platform: Platform, grantId: Snowflake, viewer: Account): GrantState {
  const grant = requireGrant(platform.world, grantId)
  // Somebody else's grant and one that is over get the same refusal. The clock is read on each
  // call, so a grant can end between two reads.
  if (grant.requestedBy === viewer.user.id && grantStatus(grant, platform.now()) === 'ACTIVE') return grant
  throw forbidden('Bu erişim sana açık değil ya da süresi doldu.', 'GRANT_CLOSED')
}

/** The message that a request is about: named itself, by the moment in a conversation, or by a report. */
function anchorOf(world: World, { messageId, channelId, at, reportId }: z.infer<typeof GrantRequest>): MessageState {
  // A report that is given has to exist even if the message is named directly, because the grant
  // keeps its id.
  const report = reportId ? world.reports.get(reportId) : undefined
  if (reportId && !report) throw notFound('Şikayet bulunamadı.')
  // A named message goes before a moment. A channel without a moment does not count, and the
  // report has to lead to the message.
  if (!messageId && channelId && at) {
    const messages = world.messages.get(channelId) ?? []
    const moment = Date.parse(at)
    const distance = ({ createdAt }: MessageState) => Math.abs(Date.parse(createdAt) - moment)
    // The nearest message on either side wins: for 12:00, one from 11:58 (2 minutes) beats one
    // from 12:05 (5 minutes). On a tie the earlier in the list stays first. `toSorted` works on a
    // copy, so the world's own list keeps its order.
    const [found] = messages.toSorted((a, b) => distance(a) - distance(b))
    if (!found) throw notFound('Mesaj bulunamadı.')
    return found
  }
  // Also true without any report, as `undefined` is not 'MESSAGE'. That is why `report!` below
  // cannot fail.
  if (!messageId && report?.targetType !== 'MESSAGE') {
    throw invalid('Bu şikayet bir mesajla ilgili değil: bir mesaj ya da bir konuşma ve an seç.', 'messageId')
  }
  const found = findWritten(world, messageId ?? report!.targetId)
  if (!found) throw notFound('Mesaj bulunamadı.')
  return found
}

export function askForAccess(platform: Platform, actor: Account, asked: z.infer<typeof GrantRequest>) {
  const { world, staff } = platform
  const { id: anchorId, channelId } = anchorOf(world, asked)
  if (isPublicPlace(world, channelId)) {
    throw forbidden('Bu konuşma özel değil: Ara sekmesinden açabilirsin.', 'CONTENT_PUBLIC')
  }
  // Only a waiting request for the same message by the same person blocks. After a rejection, a
  // closing or an expiry the person can ask again.
  const isWaiting = [...world.staff.grants.values()].some(
    (known) => known.status === 'PENDING' && known.anchorId === anchorId && known.requestedBy === actor.user.id,
  )
  if (isWaiting) throw conflict('Bu mesaj için açtığın istek zaten onay bekliyor.')
  const grant: GrantState = {
    id: world.newId(),
    status: 'PENDING',
    channelId,
    anchorId,
    reason: asked.reason,
    reportId: asked.reportId ?? null,
    legalReference: asked.legalReference ?? null,
    requestedBy: actor.user.id,
    createdAt: world.now(),
    activatedAt: null,
    notice: null,
  }
  world.staff.grants.set(grant.id, grant)
  // Worked out once, so the log entry on approval has the label from the time of asking.
  const target = grantTarget(world, grant)
  const basis = grant.legalReference ?? `şikayet ${grant.reportId}`
  return staff.hold(actor, {
    action: 'CONTENT_ACCESS',
    target: { ...target, label: `${target.label} · ${basis}` },
    reason: asked.reason,
    // Those who take part in the conversation have no say in who else reads it.
    about: audienceOf(world, channelId),
    // The lifetime starts here, at the approval, and not when the request was made. The log names
    // the person who asked as the actor.
    carryOut: () => {
      Object.assign(grant, { status: 'ACTIVE', activatedAt: platform.now() })
      staff.log(actor, 'CONTENT_ACCESS_GRANT', target, { reason: grant.reason })
    },
    dropped: () => Object.assign(grant, { status: 'REJECTED' }),
  })
}

export function closeGrant(platform: Platform, actor: Account, grantId: Snowflake, note: string | null) {
  // Only the person who asked can close a grant, and only while it is open, so a second closing is
  // refused.
  const grant = requireOpenGrant(platform, grantId, actor)
  grant.status = 'CLOSED'
  platform.staff.log(actor, 'CONTENT_ACCESS_CLOSE', grantTarget(platform.world, grant), { reason: note })
}

export function recordNotice(
  platform: Platform,
  actor: Account,
  grantId: Snowflake,
  notice: GrantNotice,
  note?: string,
) {
  const grant = requireGrant(platform.world, grantId)
  // Waiting and rejected grants stop here; closed and expired ones pass. A later notice replaces
  // the earlier one.
  if (!grant.activatedAt) throw conflict('Bu erişim hiç açılmadı.')
  grant.notice = notice
  platform.staff.log(actor, 'CONTENT_NOTICE', grantTarget(platform.world, grant), { reason: note || null, notice })
}

/** Whom somebody has talked to in private and when, the latest first. */
export function conversationsOf(world: World, { user }: Account): PrivateConversation[] {
  return world
    .conversationsOf(user.id)
    .map(({ id, type, name, memberIds }) => {
      const last = lastMessageOf(world, id)
      // A conversation without messages has no last time. It counts as an empty text in the sort
      // below and so comes after those that have one.
      return {
        channelId: id,
        type,
        name,
        participants: memberIds.map((userId) => userView(world, userId)),
        lastMessageAt: last && world.iso(snowflakeTime(last)),
      }
    })
    .sort((a, b) => (b.lastMessageAt ?? '').localeCompare(a.lastMessageAt ?? ''))
}
