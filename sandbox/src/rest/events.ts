/** Events that communities plan, and who wants to come. */
import { z } from 'zod'
import { LIMITS } from '../../../apps/web/src/core/domain/limits'
import { compareIdStrings } from '../../../apps/web/src/core/domain/snowflake'
import { type AuditAction, SYSTEM_CHANNEL_FLAGS } from '../../../apps/web/src/core/domain/tables'
import type { Snowflake } from '../../../apps/web/src/core/records'
import { body, type Family, id, me, pageLimit, pageOf, param, query, text } from '../http'
import type { Platform } from '../platform'
import { postMessage } from '../posting'
import { invalid, missingPermission, unknown } from '../refusals'
import { allows, requireCommunity, seesEvent } from '../rights'
import type { CommunityState, EventState } from '../state'
import { eventView, userView } from '../views'
import { readyAttachment } from './attachments'

const dateTime = z.iso.datetime({ offset: true, error: 'Geçerli bir tarih gir.' })
const fields = z.object({
  name: text(LIMITS.eventNameLength, 1),
  description: text(LIMITS.eventDescriptionLength),
  type: z.enum(['VOICE', 'STAGE', 'VIDEO', 'EXTERNAL']),
  channelId: id.nullish(),
  location: text(100).nullish(),
  startsAt: dateTime,
  endsAt: dateTime.nullish(),
  coverAttachmentId: id.nullish(),
  coverArt: z.string().max(32).nullish(),
})

const creation = fields.partial({ description: true, type: true })

const STATUSES: Record<string, string[]> = {
  upcoming: ['SCHEDULED', 'ACTIVE'],
  scheduled: ['SCHEDULED'],
  active: ['ACTIVE'],
  completed: ['COMPLETED'],
  cancelled: ['CANCELED'],
}
const listQuery = z.object({
  status: z.enum(Object.keys(STATUSES)).default('upcoming'),
  interested: z.enum(['true', 'false']).optional(),
  from: z.string().optional(),
  to: z.string().optional(),
  cursor: z.string().optional(),
  limit: pageLimit(),
})

/** Events do not outlive the channel in which they take place. */
export function cancelEventsOf(platform: Platform, community: CommunityState, channelId: Snowflake) {
  for (const event of platform.world.events.values()) {
    if (event.channelId !== channelId) continue
    event.channelId = null
    if (event.status !== 'COMPLETED') event.status = 'CANCELED'
    platform.toCommunity(community, 'EVENT_UPDATE', (userId: Snowflake) => eventView(platform.world, event, userId))
  }
}

export const events: Family = (app, platform) => {
  const view = (event: EventState, userId: Snowflake) => eventView(platform.world, event, userId)
  const sees = (event: EventState, userId: Snowflake) => seesEvent(platform.world, event, userId)
  const tell = (event: EventState, t: string, data?: unknown) => {
    const members = platform.world.communities.get(event.communityId)?.members.keys() ?? []
    platform.gateway.send(members, t, (userId: Snowflake) =>
      sees(event, userId) ? (data ?? view(event, userId)) : undefined,
    )
  }
  const notify = (event: EventState, userId: Snowflake, type: 'EVENT_CREATED' | 'EVENT_STARTING', extra = {}) => {
    const { community } = view(event, userId)
    const about = { id: event.id, name: event.name, location: event.location }
    platform.notify(userId, { type, tab: 'events', community, event: about, extra })
  }
  const log = (
    event: EventState,
    userId: Snowflake,
    action: AuditAction,
    change: { before?: object; after?: object },
  ) => {
    const community = platform.world.communities.get(event.communityId)
    if (community) platform.log(community, userId, action, event.id, change)
  }
  const requireEvent = (eventId: Snowflake, userId: Snowflake) => {
    const event = platform.world.events.get(eventId)
    if (!event || !sees(event, userId)) throw unknown('EVENT')
    return event
  }
  const requireManaged = (eventId: Snowflake, userId: Snowflake) => {
    const event = requireEvent(eventId, userId)
    if (!view(event, userId).me.canManage) throw missingPermission('MANAGE_EVENTS')
    return event
  }

  const page = (asked: z.infer<typeof listQuery>, userId: Snowflake, communityId?: Snowflake) => {
    const found = [...platform.world.events.values()]
      .filter((event) => (!communityId || event.communityId === communityId) && sees(event, userId))
      .filter((event) => STATUSES[asked.status]?.includes(event.status))
      // Those that somebody deleted are listed no more.
      .filter((event) => event.status !== 'CANCELED' || (!event.channelId && event.type !== 'EXTERNAL'))
      .filter((event) => asked.interested !== 'true' || event.interested.has(userId))
      .filter((event) => !asked.from || Date.parse(event.startsAt) >= Date.parse(asked.from))
      .filter((event) => !asked.to || Date.parse(event.startsAt) < Date.parse(asked.to))
      .sort((a, b) => Date.parse(a.startsAt) - Date.parse(b.startsAt) || compareIdStrings(a.id, b.id))
    const { items, next } = pageOf(found, asked.cursor, asked.limit)
    return { events: items.map((event) => view(event, userId)), nextCursor: next }
  }

  app.get('/users/@me/events', (c) => c.json(page(query(c, listQuery), me(c).user.id)))

  app.get('/communities/:id/events', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId)
    return c.json(page(query(c, listQuery), userId, community.id))
  })

  const cover = (given: { coverAttachmentId?: string | null }, userId: Snowflake) =>
    given.coverAttachmentId ? readyAttachment(platform, given.coverAttachmentId, userId).url : null

  const requireSense = (event: Pick<EventState, 'type' | 'channelId' | 'location' | 'startsAt' | 'endsAt'>) => {
    if (event.type === 'EXTERNAL' ? !event.location : !event.channelId)
      throw invalid('Etkinliğin yerini seç.', 'channelId')
    if (event.endsAt && Date.parse(event.endsAt) <= Date.parse(event.startsAt)) {
      throw invalid('Bitiş, başlangıçtan sonra olmalı.', 'endsAt')
    }
  }

  app.post('/communities/:id/events', async (c) => {
    const { id: userId } = me(c).user
    const { community, rights } = requireCommunity(platform.world, param(c, 'id'), userId)
    if (!allows(rights, 'CREATE_EVENTS') && !allows(rights, 'MANAGE_EVENTS')) throw missingPermission('CREATE_EVENTS')
    const { coverAttachmentId, ...given } = await body(c, creation)
    if (Date.parse(given.startsAt) <= platform.now()) throw invalid('Başlangıç gelecekte olmalı.', 'startsAt')
    const event: EventState = {
      id: platform.world.newId(),
      communityId: community.id,
      status: 'SCHEDULED',
      startedAt: null,
      coverUrl: cover({ coverAttachmentId }, userId),
      creatorId: userId,
      interested: new Set([userId]),
      description: '',
      type: 'VOICE',
      ...given,
      channelId: given.channelId ?? null,
      location: given.location ?? null,
      endsAt: given.endsAt ?? null,
      coverArt: given.coverArt ?? null,
    }
    requireSense(event)
    platform.world.events.set(event.id, event)
    tell(event, 'EVENT_CREATE')
    log(event, userId, 'EVENT_CREATE', { after: { name: event.name } })
    for (const memberId of community.members.keys()) {
      if (memberId !== userId && sees(event, memberId)) notify(event, memberId, 'EVENT_CREATED')
    }
    return c.json(view(event, userId))
  })

  app.get('/events/:id', (c) => {
    const { id: userId } = me(c).user
    return c.json(view(requireEvent(param(c, 'id'), userId), userId))
  })

  app.patch('/events/:id', async (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    const { coverAttachmentId, ...patch } = await body(c, fields.partial())
    requireSense({ ...event, ...patch })
    const before = { ...event }
    Object.assign(event, patch)
    if (coverAttachmentId !== undefined) event.coverUrl = cover({ coverAttachmentId }, userId)
    tell(event, 'EVENT_UPDATE')
    log(event, userId, 'EVENT_UPDATE', { before, after: patch })
    return c.json(view(event, userId))
  })

  app.post('/events/:id/start', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    if (event.status !== 'SCHEDULED') throw invalid('Bu etkinlik başlatılamaz.')
    Object.assign(event, { status: 'ACTIVE', startedAt: platform.world.iso() })
    tell(event, 'EVENT_UPDATE')
    const community = platform.world.communities.get(event.communityId)
    const isQuiet = (community?.systemChannelFlags ?? 0) & SYSTEM_CHANNEL_FLAGS.SUPPRESS_EVENT_MESSAGES
    if (community?.systemChannelId && !isQuiet) {
      postMessage(platform, community.systemChannelId, userId, { type: 'SYSTEM_EVENT_START', content: event.name })
    }
    for (const interested of event.interested) notify(event, interested, 'EVENT_STARTING', { phase: 'start' })
    return c.json(view(event, userId))
  })

  app.post('/events/:id/end', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    if (event.status !== 'ACTIVE') throw invalid('Bu etkinlik sürmüyor.')
    Object.assign(event, { status: 'COMPLETED', endsAt: platform.world.iso() })
    tell(event, 'EVENT_UPDATE')
    return c.json(view(event, userId))
  })

  app.delete('/events/:id', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    event.status = 'CANCELED'
    tell(event, 'EVENT_DELETE', { id: event.id, communityId: event.communityId })
    log(event, userId, 'EVENT_DELETE', { before: { name: event.name } })
    return c.body(null, 204)
  })

  app.get('/events/:id/interested', (c) => {
    const event = requireEvent(param(c, 'id'), me(c).user.id)
    const { after, limit } = query(c, z.object({ after: id.optional(), limit: pageLimit() }))
    const community = platform.world.communities.get(event.communityId)
    const all = [...event.interested]
      .filter((userId) => !after || compareIdStrings(userId, after) > 0)
      .sort(compareIdStrings)
    const users = all.slice(0, limit).map((userId) => ({
      user: userView(platform.world, userId),
      nickname: community?.members.get(userId)?.nickname ?? null,
    }))
    return c.json({ users, next: all.length > users.length ? users.at(-1)?.user.id : null })
  })

  app.on(['PUT', 'DELETE'], '/events/:id/interested', (c) => {
    const { id: userId } = me(c).user
    const event = requireEvent(param(c, 'id'), userId)
    const interested = c.req.method === 'PUT'
    if (interested !== event.interested.has(userId)) {
      if (interested) event.interested.add(userId)
      else event.interested.delete(userId)
      const data = { eventId: event.id, userId, interestedCount: event.interested.size }
      tell(event, interested ? 'EVENT_USER_ADD' : 'EVENT_USER_REMOVE', data)
    }
    return c.json({ interested, interestedCount: event.interested.size })
  })
}
