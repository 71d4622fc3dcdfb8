/** Events that communities plan, and who wants to come. */

import {
  CommunityEventsQuery,
  EventCreateRequest,
  EventInterestedQuery,
  EventUpdateRequest,
  MyEventsQuery,
} from '@kelva/contract/eventRequests'
import { EVENT_CHANNEL_TYPES, EVENT_LIMITS } from '@kelva/contract/events'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import type { AuditAction } from '@kelva/contract/tables'
import type { z } from 'zod'
import { body, type Family, me, pageOf, param, query } from '../http'
import { invalid, missingPermission, unknown } from '../refusals'
import { allows, findPlace, requireCommunity, seesEvent } from '../rights'
import type { EventState } from '../state'
import { eventCounts, eventView, userView } from '../views'
import { readyAttachment } from './attachments'

/**
 * Lists, creates, edits, starts, ends and deletes events, and records who is interested. Handlers
 * for a single event go through `requireEvent` for visibility, and those that manage it through
 * `requireManaged` as well. A new or edited event is checked as a complete state for start, place
 * and end before its fields reach the world. Telling people, and the start and end themselves, are
 * handed to `platform.events`. This table turns the status asked for in a list into the stored
 * ones.
 */
const STATUSES: Record<z.infer<typeof CommunityEventsQuery>['status'], readonly EventState['status'][]> = {
  upcoming: ['SCHEDULED', 'ACTIVE'],
  scheduled: ['SCHEDULED'],
  active: ['ACTIVE'],
  completed: ['COMPLETED'],
  cancelled: ['CANCELED'],
}

export const events: Family = (app, platform) => {
  const view = (event: EventState, userId: Snowflake) => eventView(platform.world, event, userId)
  const sees = (event: EventState, userId: Snowflake) => seesEvent(platform.world, event, userId)
  const log = (
    event: EventState,
    userId: Snowflake,
    action: AuditAction,
    change: { before?: object; after?: object },
  ) => {
    // An event whose community is gone is passed over without an entry.
    const community = platform.world.communities.get(event.communityId)
    if (community) platform.log(community, userId, action, event.id, change)
  }
  // A hidden event is refused just like a missing one, so the answer doesn't reveal that it
  // exists.
  const requireEvent = (eventId: Snowflake, userId: Snowflake) => {
    const event = platform.world.events.get(eventId)
    if (!event || !sees(event, userId)) throw unknown('EVENT')
    return event
  }
  // The right is read from the same view that clients receive, so both agree on who can manage.
  // Visibility is tested first: somebody who can't see the event learns nothing of the missing
  // permission.
  const requireManaged = (eventId: Snowflake, userId: Snowflake) => {
    const event = requireEvent(eventId, userId)
    if (!view(event, userId).me.canManage) throw missingPermission('MANAGE_EVENTS')
    return event
  }

  // Without a `communityId` this covers the events of all communities, as far as the person sees
  // them.
  const page = (asked: z.infer<typeof CommunityEventsQuery>, userId: Snowflake, communityId?: Snowflake) => {
    // Events that are over are listed backwards from today.
    const direction = asked.status === 'completed' || asked.status === 'cancelled' ? -1 : 1
    // `from` is inclusive and `to` exclusive, so adjoining ranges never list an event twice. Equal
    // starts give a difference of 0, which falls through to the ids and keeps the order fixed
    // between pages. For finished events, starts of 1000 and 3000 compare as -1 * -2000 = 2000,
    // which puts the later one first.
    const found = [...platform.world.events.values()]
      .filter((event) => (!communityId || event.communityId === communityId) && sees(event, userId))
      .filter((event) => STATUSES[asked.status].includes(event.status))
      .filter((event) => asked.interested !== 'true' || event.interested.has(userId))
      .filter((event) => !asked.from || Date.parse(event.startsAt) >= Date.parse(asked.from))
      .filter((event) => !asked.to || Date.parse(event.startsAt) < Date.parse(asked.to))
      .sort((a, b) => direction * (Date.parse(a.startsAt) - Date.parse(b.startsAt) || compareIdStrings(a.id, b.id)))
    // Paging comes after filtering and sorting, and views are built just for the items of the
    // page.
    const { items, next } = pageOf(found, asked.cursor, asked.limit)
    return { events: items.map((event) => view(event, userId)), nextCursor: next }
  }

  app.get('/users/@me/events', (c) => c.json(page(query(c, MyEventsQuery), me(c).user.id)))

  app.get('/communities/:id/events', (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId)
    return c.json(page(query(c, CommunityEventsQuery), userId, community.id))
  })

  // Null and undefined both give no cover here; the edit handler tells them apart before it calls.
  const cover = (attachmentId: Snowflake | null | undefined, userId: Snowflake) =>
    attachmentId ? readyAttachment(platform, attachmentId, userId).url : null

  // A start slightly in the past is accepted, up to `lateStartMs`.
  const requireStart = (startsAt: string) => {
    if (Date.parse(startsAt) < platform.now() - EVENT_LIMITS.lateStartMs) {
      throw invalid('Başlangıç gelecekte olmalı.', 'startsAt')
    }
  }
  // An external event needs a location and must not name a channel. Any other type needs a channel
  // of the same community, of a kind that suits the type, which this person can find themselves.
  const requirePlace = ({ type, channelId, location, communityId }: EventState, userId: Snowflake) => {
    const channel = platform.world.channels.get(channelId ?? '')
    const isFitting =
      type === 'EXTERNAL'
        ? !channelId && location
        : channel?.communityId === communityId &&
          EVENT_CHANNEL_TYPES[type].includes(channel.type) &&
          findPlace(platform.world, channel.id, userId)
    if (!isFitting) throw invalid('Etkinliğin yerini seç.', 'channelId')
  }
  // An open end passes. A length of zero is refused, while one of exactly `longestMs` is still
  // accepted.
  const requireEnd = ({ startsAt, endsAt, status }: EventState) => {
    if (!endsAt) return
    const lasts = Date.parse(endsAt) - Date.parse(startsAt)
    if (lasts <= 0) throw invalid('Bitiş, başlangıçtan sonra olmalı.', 'endsAt')
    if (lasts > EVENT_LIMITS.longestMs) throw invalid('Bir etkinlik en fazla 7 gün sürebilir.', 'endsAt')
    // A running event began in the past, so an end after its start could still lie behind the
    // present.
    if (status === 'ACTIVE' && Date.parse(endsAt) <= platform.now()) {
      throw invalid('Devam eden bir etkinliğin bitişi gelecekte olmalı.', 'endsAt')
    }
  }

  // Either right is enough to create an event; the refusal names the lesser one.
  app.post('/communities/:id/events', async (c) => {
    const { id: userId } = me(c).user
    const { community, rights } = requireCommunity(platform.world, param(c, 'id'), userId)
    if (!allows(rights, 'CREATE_EVENTS') && !allows(rights, 'MANAGE_EVENTS')) throw missingPermission('CREATE_EVENTS')
    const { coverAttachmentId, ...given } = await body(c, EventCreateRequest)
    // The order of fields matters: the last three follow the spread, so that anything left out
    // becomes null and not undefined. The creator counts as interested from the start. An unusable
    // cover refuses the request while this object is being built.
    const event: EventState = {
      id: platform.world.newId(),
      communityId: community.id,
      status: 'SCHEDULED',
      startedAt: null,
      coverUrl: cover(coverAttachmentId, userId),
      coverArt: null,
      creatorId: userId,
      interested: new Set([userId]),
      ...given,
      channelId: given.channelId ?? null,
      location: given.location ?? null,
      endsAt: given.endsAt ?? null,
    }
    // All three checks come before the event is stored, so a refused one leaves no trace in the
    // world.
    requireStart(event.startsAt)
    requirePlace(event, userId)
    requireEnd(event)
    platform.world.events.set(event.id, event)
    platform.events.planned(event)
    platform.events.tell(event, 'EVENT_CREATE')
    log(event, userId, 'EVENT_CREATE', { after: { name: event.name } })
    for (const memberId of community.members.keys()) {
      if (memberId !== userId) platform.events.notify(event, memberId, 'EVENT_CREATED')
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
    if (event.status === 'COMPLETED' || event.status === 'CANCELED') throw invalid('Bu etkinlik bitti.')
    const { coverAttachmentId, ...patch } = await body(c, EventUpdateRequest)
    const before = { ...event }
    // The patch is tried on a copy, so a start, place or end that is refused leaves the stored
    // event as it was.
    const after: EventState = { ...event, ...patch }
    // Compared as moments, so the same time written differently is not a move.
    const movesStart = Date.parse(after.startsAt) !== Date.parse(event.startsAt)
    // The location is not part of this, so an external event that is already running can still
    // correct it.
    const movesPlace = after.type !== event.type || after.channelId !== event.channelId
    if (event.status !== 'SCHEDULED' && (movesStart || movesPlace)) {
      throw invalid('Başlamış bir etkinliğin yeri ve başlangıcı değişmez.')
    }
    // An unchanged start isn't tested again; otherwise an event whose start has passed could no
    // longer have its name edited.
    if (movesStart) requireStart(after.startsAt)
    if (movesPlace || after.location !== event.location) requirePlace(after, userId)
    // Runs on every edit, because moving the start alone can break the end: from 10:00 to 14:00
    // with an end at 12:00 gives a length of minus two hours.
    requireEnd(after)
    Object.assign(event, patch)
    // Undefined keeps the present cover, while null removes it.
    if (coverAttachmentId !== undefined) event.coverUrl = cover(coverAttachmentId, userId)
    platform.events.tell(event, 'EVENT_UPDATE', event.status)
    log(event, userId, 'EVENT_UPDATE', { before, after: patch })
    return c.json(view(event, userId))
  })

  app.post('/events/:id/start', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    // Only a scheduled event can start and only an active one can end, so repeating either request
    // is refused.
    if (event.status !== 'SCHEDULED') throw invalid('Bu etkinlik başlatılamaz.')
    platform.events.start(event, userId)
    return c.json(view(event, userId))
  })

  app.post('/events/:id/end', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    if (event.status !== 'ACTIVE') throw invalid('Bu etkinlik sürmüyor.')
    platform.events.end(event)
    return c.json(view(event, userId))
  })

  app.delete('/events/:id', (c) => {
    const { id: userId } = me(c).user
    const event = requireManaged(param(c, 'id'), userId)
    const { id, communityId } = event
    // Removed before the message goes out, so the counts in it are worked out on a world without
    // the event. They are made per viewer, since not everybody sees the same events.
    platform.world.events.delete(id)
    platform.events.send(event, 'EVENT_DELETE', (viewerId) => ({
      id,
      communityId,
      counts: eventCounts(platform.world, communityId, viewerId),
    }))
    log(event, userId, 'EVENT_DELETE', { before: { name: event.name } })
    return c.body(null, 204)
  })

  app.get('/events/:id/interested', (c) => {
    const event = requireEvent(param(c, 'id'), me(c).user.id)
    const { after, limit } = query(c, EventInterestedQuery)
    const community = platform.world.communities.get(event.communityId)
    // `after` is the last id already received. With ids 3, 7 and 9 and a limit of 2, the first
    // page is 3 and 7 with `next` 7; asking after 7 gives 9 and a null `next`.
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
    // Repeating a PUT or DELETE changes nothing and tells nobody, yet still answers with the
    // current count.
    if (interested !== event.interested.has(userId)) {
      if (interested) event.interested.add(userId)
      else event.interested.delete(userId)
      // Built after the change, so the count already includes it.
      const data = { eventId: event.id, userId, interestedCount: event.interested.size }
      platform.events.send(event, interested ? 'EVENT_USER_ADD' : 'EVENT_USER_REMOVE', () => data)
    }
    return c.json({ interested, interestedCount: event.interested.size })
  })
}
