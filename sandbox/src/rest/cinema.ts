/** Salons, and the films that people have watched together. */

import { CINEMA_LIMITS, CINEMA_RATE_LIMITS, SALON_TYPES, type WatchedEntry } from '@kelva/contract/cinema'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { parseYouTubeId } from '@kelva/contract/videoLinks'
import { z } from 'zod'
import { newestPoll, notesOf, noteView, personView, salonView } from '../cinema/salonViews'
import { videoOf } from '../cinema/videos'
import { body, type Family, id, me, param, query, text } from '../http'
import { fileReport, salonSnapshot } from '../moderation/reports'
import { invalid, unknown } from '../refusals'
import { requirePlace } from '../rights'
import type { WatchedState } from '../state'
import { messageView } from '../views'

const HISTORY_PAGE = 20

const { nameMax, titleMax, subtitleLabelMax, slowModeMaxSec, intermissionMaxMin, maxDurationMs } = CINEMA_LIMITS
const remotePolicy = z.enum(['all', 'selected', 'owner'])
const remoteUserIds = z.array(id).max(CINEMA_LIMITS.communityMembersMax)
/**
 * The interval between breaks is 60 or, with null, switched off. Other numbers are refused.
 */
const intermissionEveryMin = z.literal(60).nullable()
const minutes = z.number().int().min(1).max(intermissionMaxMin)

/**
 * sourceRef is optional here because just the YouTube source needs it; the handler that opens a
 * salon insists on it for that case.
 */
const salonPlan = z.object({
  channelId: id,
  type: z.enum(SALON_TYPES),
  sourceType: z.enum(['youtube', 'local_file', 'screen']),
  sourceRef: z.string().max(11).optional(),
  title: text(titleMax).optional(),
  remotePolicy,
  remoteUserIds,
  duckEnabled: z.boolean(),
  waitForAll: z.boolean(),
  intermissionEveryMin,
  name: text(nameMax).optional(),
  eventId: id.optional(),
})

/**
 * Any subset may be sent, and a key left out stays out of the result, so assigning it keeps the
 * salon's value. Type and source are not listed, and zod strips unknown keys, so they cannot be
 * changed this way.
 */
const salonPatch = z
  .object({
    remotePolicy,
    remoteUserIds,
    duckEnabled: z.boolean(),
    waitForAll: z.boolean(),
    intermissionEveryMin,
    slowModeSec: z.number().int().min(0).max(slowModeMaxSec),
    plannedBreakAt: z.number().int().nullable(),
    plannedBreakMin: minutes,
    openMics: z.boolean(),
  })
  .partial()

/**
 * The hash must be 64 lowercase hexadecimal digits, and sizes and durations start at 1. A subtitle
 * label may be null as well as absent, so the two can be told apart.
 */
const readiness = z.object({
  readyState: z.enum(['waiting', 'loading', 'ready']),
  fingerprint: z
    .object({
      durationMs: z.number().int().min(1),
      sizeBytes: z.number().int().min(1),
      sampleHash: z.string().regex(/^[0-9a-f]{64}$/),
    })
    .optional(),
  subtitleLabel: text(subtitleLabelMax).nullish(),
  durationMs: z.number().int().min(1).max(maxDurationMs).optional(),
})

/**
 * The salon rules live in platform.cinema. A handler picks the check that fits the action
 * (require, requireMember, requireRemote or requireOwned) and hands the salon it returns to the
 * method that does the work.
 */
export const cinema: Family = (app, platform) => {
  const salons = platform.cinema

  app.post('/cinema/youtube/validate', async (c) => {
    const { id: userId } = me(c).user
    const { url } = await body(c, z.object({ url: z.string().max(2048) }))
    // Spent before the link is parsed, so links that turn out to be invalid use up the user's
    // allowance too.
    salons.spend(`validate:${userId}`, CINEMA_RATE_LIMITS.validate)
    const videoId = parseYouTubeId(url)
    if (!videoId) throw invalid('Bu bir YouTube video bağlantısı değil.', 'url')
    return c.json({ videoId, ...videoOf(videoId) })
  })

  app.post('/cinema/salons', async (c) => {
    const { id: userId } = me(c).user
    // Title and name are split off because what is kept of them depends on the source.
    const { sourceRef, title, name, ...plan } = await body(c, salonPlan)
    // Other sources have no video to describe them, so the given title is used, with an empty one
    // stored as null. sourceRef and name are not passed on.
    if (plan.sourceType !== 'youtube') {
      return c.json(salonView(platform.world, salons.open(userId, { ...plan, title: title || null })), 201)
    }
    // Requires the bare id: parsing must give back exactly what was sent. Anything that has to be
    // cut down to an id first is refused.
    if (!sourceRef || parseYouTubeId(sourceRef) !== sourceRef) throw invalid('Bir video seç.', 'sourceRef')
    // A name is kept for community salons alone. The title sent with a YouTube salon is not used;
    // the details come from videoOf.
    const showing = plan.type === 'community' ? { name: name || null } : {}
    return c.json(
      salonView(platform.world, salons.open(userId, { ...plan, ...showing, sourceRef, ...videoOf(sourceRef) })),
      201,
    )
  })

  app.get('/cinema/salons/:id', (c) => {
    const { id: userId } = me(c).user
    return c.json(salons.view(salons.require(param(c, 'id'), userId), userId))
  })

  app.patch('/cinema/salons/:id', async (c) => {
    const { id: userId } = me(c).user
    // Ownership is settled before the body is read, so anyone else is refused whatever they send.
    const salon = salons.requireOwned(param(c, 'id'), userId)
    const change = await body(c, salonPatch)
    // The present moment counts as past: at 1000, a break at 1000 is refused and one at 1001 is
    // accepted. Null skips the check and clears the planned break.
    if (change.plannedBreakAt && change.plannedBreakAt <= platform.now()) {
      throw invalid('Ara saati gelecekte olmalı.', 'plannedBreakAt')
    }
    // This is the live salon, not a copy, so salonChanged must follow for the others to learn of
    // it.
    Object.assign(salon, change)
    salons.salonChanged(salon)
    return c.json(salons.view(salon, userId))
  })

  app.post('/cinema/salons/:id/join', (c) => {
    const { id: userId } = me(c).user
    return c.json(salons.view(salons.join(param(c, 'id'), userId), userId))
  })

  app.post('/cinema/salons/:id/leave', (c) => {
    const { id: userId } = me(c).user
    salons.leave(salons.require(param(c, 'id'), userId), userId)
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/end', (c) => {
    const { id: userId } = me(c).user
    const salon = salons.require(param(c, 'id'), userId)
    // Ending twice is harmless. Once the salon has ended, anyone who can reach it gets the same
    // empty answer; ownership is demanded just while it still runs.
    if (!salon.endedAt) salons.end(salons.requireOwned(salon.id, userId), 'owner')
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/ready', async (c) => {
    const { salon, member } = salons.requireMember(param(c, 'id'), me(c).user.id)
    salons.ready(salon, member, await body(c, readiness))
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/start', async (c) => {
    const { id: userId } = me(c).user
    const { readyOnly } = await body(c, z.object({ readyOnly: z.boolean().default(false) }))
    // readyOnly is false when the body leaves it out.
    salons.start(salons.requireRemote(param(c, 'id'), userId), userId, readyOnly)
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/nudge/:userId', (c) => {
    const { id: userId } = me(c).user
    // Two users are involved: userId is the one who nudges, the path parameter the one who is
    // nudged.
    salons.nudge(salons.requireRemote(param(c, 'id'), userId), userId, param(c, 'userId'))
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/intermission', async (c) => {
    const { id: userId } = me(c).user
    const asked = await body(c, z.object({ action: z.enum(['start', 'end']), minutes: minutes.optional() }))
    const salon = salons.requireRemote(param(c, 'id'), userId)
    // Minutes matter just for starting, and reach startBreak as undefined when left out. With
    // 'end' they are ignored.
    if (asked.action === 'start') salons.startBreak(salon, userId, asked.minutes)
    else salons.endBreak(salon, userId)
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/source', async (c) => {
    const { id: userId } = me(c).user
    // Read for its validation alone. The one switch on offer is to the screen, so there is no
    // value to keep.
    await body(c, z.object({ sourceType: z.literal('screen') }))
    const salon = salons.requireOwned(param(c, 'id'), userId)
    salons.switchToScreen(salon)
    return c.json(salons.view(salon, userId))
  })

  app.get('/cinema/salons/:id/notes', (c) =>
    c.json({ notes: notesOf(platform.world, salons.require(param(c, 'id'), me(c).user.id)) }),
  )

  app.get('/cinema/salons/:id/poll', (c) => {
    const { id: userId } = me(c).user
    const poll = newestPoll(platform.world, salons.require(param(c, 'id'), userId))
    return c.json({ message: poll ? messageView(platform.world, poll, userId) : null })
  })

  app.post('/cinema/salons/:id/pause-request', (c) => {
    const { id: userId } = me(c).user
    salons.requestPause(salons.requireMember(param(c, 'id'), userId).salon, userId)
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/no-copy', (c) => {
    const { id: userId } = me(c).user
    salons.noCopy(salons.requireMember(param(c, 'id'), userId).salon, userId)
    return c.body(null, 204)
  })

  app.post('/cinema/salons/:id/report', async (c) => {
    const { id: userId } = me(c).user
    // Being able to reach the salon is enough to report it; membership is not asked for.
    const salon = salons.require(param(c, 'id'), userId)
    const { reason, details } = await body(
      c,
      z.object({ reason: z.enum(['copyright', 'other']), details: text(1000).default('') }),
    )
    if (reason === 'other' && !details) throw invalid('Ne olduğunu yaz.', 'details')
    // The report is aimed at the salon, so no user or community is named. The snapshot is taken at
    // filing time and put into the report.
    fileReport(platform, userId, {
      targetType: 'CINEMA_SALON',
      targetId: salon.id,
      targetUserId: null,
      community: null,
      reason: reason === 'copyright' ? 'COPYRIGHT' : 'OTHER',
      details,
      snapshot: salonSnapshot(platform.world, salon),
    })
    return c.body(null, 204)
  })

  app.get('/channels/:id/cinema', (c) => {
    const place = requirePlace(platform.world, param(c, 'id'), me(c).user.id)
    return c.json({ salon: salons.channelView(place.id) })
  })

  // ── Watched together ────────────────────────────────────────────────────────────────────────────────────────────

  const entryView = (entry: WatchedState): WatchedEntry => {
    // hiddenFor is taken out so that the answer does not reveal who hid the film. memberIds and
    // noteIds are replaced by full views.
    const { noteIds, memberIds, hiddenFor: _, channelId, ...fields } = entry
    // Notes are picked from the channel's present messages, so one that has since been removed is
    // missing from the list and leaves no gap.
    const notes = platform.world.messagesOf(channelId).filter(({ id: messageId }) => noteIds.includes(messageId))
    return { ...fields, notes: notes.map(noteView), members: memberIds.map((one) => personView(platform.world, one)) }
  }
  // filter makes a new array, so reversing it for display leaves the shared history in its own
  // order.
  const shownTo = (userId: Snowflake, channelId: Snowflake) =>
    platform.world.watched.filter((entry) => entry.channelId === channelId && !entry.hiddenFor.has(userId)).reverse()

  app.get('/cinema/history', (c) => {
    const { id: userId } = me(c).user
    const { channelId, before } = query(c, z.object({ channelId: id, before: id.optional() }))
    const all = shownTo(userId, requirePlace(platform.world, channelId, userId).id)
    // The cursor is exclusive: the entry named by before belonged to the previous page. With 45
    // visible entries the pages hold 20, 20 and 5, while total stays 45 because it is counted
    // before the cut.
    const older = before ? all.filter((entry) => compareIdStrings(entry.id, before) < 0) : all
    return c.json({ items: older.slice(0, HISTORY_PAGE).map(entryView), total: all.length })
  })

  app.delete('/cinema/history/:id', (c) => {
    const { id: userId } = me(c).user
    const entry = platform.world.watched.find((one) => one.id === param(c, 'id'))
    if (!entry) throw unknown('FILM')
    requirePlace(platform.world, entry.channelId, userId)
    // Hides the entry from this user alone; the others in the channel keep it. Since hiddenFor is
    // a set, repeating the request changes nothing.
    entry.hiddenFor.add(userId)
    return c.body(null, 204)
  })
}
