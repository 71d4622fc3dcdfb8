/** Threads and forum posts: starting, listing, changing, following. */

import { LIMITS } from '@kelva/contract/limits'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { toLowerTr } from '@kelva/shared/folding'
import { z } from 'zod'
import { body, type Family, me, pageLimit, pageOf, param, query, text } from '../http'
import { enforceRules } from '../moderation/automod'
import { postMessage, threadChanged } from '../posting'
import { conflict, invalid, missingPermission, unknown } from '../refusals'
import { allows, type Place, requirePlace } from '../rights'
import type { ThreadState } from '../state'
import { threadView, userView } from '../views'
import { allTextOf, messageDraft, requireWriting, toPost } from './messages'

/**
 * Runs threads under channels and posts in forums, from starting and listing to changing, deleting
 * and following them. Both kinds are the same ThreadState in world.threads, with their messages
 * stored under the thread's own id. Every route first resolves the place for the user, which
 * settles what they may see and do there. New threads are built by start, which stores them
 * silently; the routes then send the events, and the order of those steps matters where an event
 * depends on the stored state.
 */
const name = text(LIMITS.threadNameLength, 1)
const autoArchiveMinutes = z.number().optional()
const appliedTags = z.array(z.string().min(1).max(64)).max(LIMITS.tagsPerPost).default([])
const STARTERS = ['DEFAULT', 'REPLY', 'POLL', 'VOICE_NOTE', 'ANNOUNCEMENT']

export const threads: Family = (app, platform) => {
  // The id of an ordinary channel resolves to a place too, but one without a thread, so it is
  // refused here. The place is returned along with the thread because callers need its rights.
  const requireThread = (threadId: Snowflake, userId: Snowflake) => {
    const place = requirePlace(platform.world, threadId, userId)
    if (!place.thread) throw unknown('THREAD')
    return { place, thread: place.thread }
  }
  const view = (thread: ThreadState, userId: Snowflake) => threadView(platform.world, thread, userId)

  // Stores the thread without telling anybody: the caller must send THREAD_CREATE itself, after
  // finishing whatever belongs to the thread. The fields given are spread last and override the
  // defaults, such as the public type. The owner is a member from the beginning, unmuted.
  const start = (place: Place, ownerId: Snowflake, fields: Partial<ThreadState> & { name: string }) => {
    const { channel } = place
    if (!channel) throw invalid('Burada akış başlatılamaz.')
    const thread: ThreadState = {
      id: platform.world.newId(),
      type: 'THREAD_PUBLIC',
      communityId: channel.communityId,
      parentId: channel.id,
      ownerId,
      archived: false,
      locked: false,
      lastMessageId: null,
      rateLimitPerUser: 0,
      appliedTags: [],
      members: new Map([[ownerId, { muted: false }]]),
      ...fields,
    }
    platform.world.threads.set(thread.id, thread)
    return thread
  }

  app.post('/channels/:id/messages/:mid/threads', async (c) => {
    const { id: userId } = me(c).user
    const place = requirePlace(platform.world, param(c, 'id'), userId, 'CREATE_PUBLIC_THREADS', 'READ_MESSAGE_HISTORY')
    const given = await body(c, z.object({ name, autoArchiveMinutes }))
    const message = platform.world.messagesOf(place.id).find((one) => one.id === param(c, 'mid'))
    if (!message) throw unknown('MESSAGE')
    // A message carries at most one thread. The link set below keeps this rule, and deleting the
    // thread clears it again.
    if (message.threadId) throw conflict('Bu mesajın zaten bir akışı var.')
    // Messages inside a thread cannot start another one, and types outside STARTERS, such as
    // system notices, cannot start any.
    if (!STARTERS.includes(message.type) || place.thread) throw invalid('Bu mesajdan akış başlatılamaz.')
    const thread = start(place, userId, { name: given.name, parentMessageId: message.id })
    // Linked from both sides, parentMessageId on the thread and threadId on the message, before
    // the event goes out.
    message.threadId = thread.id
    threadChanged(platform, thread.id, 'THREAD_CREATE')
    return c.json(view(thread, userId))
  })

  app.post('/channels/:id/threads', async (c) => {
    const account = me(c)
    const { id: userId } = account.user
    const given = await body(
      c,
      z.object({
        name,
        type: z.enum(['public', 'private']).default('public'),
        autoArchiveMinutes,
        appliedTags,
        message: messageDraft.optional(),
      }),
    )
    // No right to create is asked for yet, because which one applies depends on the kind of
    // channel and on the type requested.
    const place = requirePlace(platform.world, param(c, 'id'), userId, 'READ_MESSAGE_HISTORY')
    // A forum takes posts in place of plain threads. startPost is defined further down, which
    // works because this handler runs after the whole function has finished.
    if (place.channel?.type === 'FORUM') return c.json(startPost(account, place, given))
    const needed = given.type === 'private' ? 'CREATE_PRIVATE_THREADS' : 'CREATE_PUBLIC_THREADS'
    if (!allows(place.rights, needed)) throw missingPermission(needed)
    const thread = start(place, userId, {
      name: given.name,
      type: given.type === 'private' ? 'THREAD_PRIVATE' : 'THREAD_PUBLIC',
    })
    threadChanged(platform, thread.id, 'THREAD_CREATE')
    // Only a public thread is announced by a message in the channel; a notice about a private one
    // would show its name to people outside it.
    if (given.type === 'public') {
      const meta = { threadId: thread.id, name: thread.name }
      postMessage(platform, place.id, userId, { type: 'SYSTEM_THREAD_CREATED', content: thread.name, meta })
    }
    return c.json(view(thread, userId))
  })

  // Checks everything before it stores anything: tags, the message, the right to write, a repeated
  // request and the rules of the place. A refusal at any of these points leaves no thread without
  // an opening message behind.
  const startPost = (
    account: ReturnType<typeof me>,
    place: Place,
    given: { name: string; appliedTags: string[]; message?: z.infer<typeof messageDraft> },
  ) => {
    const { channel } = place
    // A place without tags offers an empty list, so any tag given there is refused as invalid.
    const offered = channel?.availableTags?.map((tag) => tag.id) ?? []
    if (given.appliedTags.some((tag) => !offered.includes(tag))) throw invalid('Geçersiz etiket.', 'appliedTags')
    if (channel?.forumRequireTag && !given.appliedTags.length) throw invalid('En az bir etiket seç.', 'appliedTags')
    if (!given.message) throw invalid('Gönderinin bir metni ya da eki olmalı.', 'message')
    if (!allows(place.rights, 'SEND_MESSAGES')) throw missingPermission('SEND_MESSAGES')
    requireWriting(platform, place, account, given.message, true)
    // A client that sends the same post again with the same nonce gets the existing one back. The
    // match needs the same forum, the same author and the nonce on the opening message; without a
    // nonce nothing counts as repeated.
    const repeated = [...platform.world.threads.values()].find((thread) => {
      const opening = thread.parentId === place.id ? platform.world.messagesOf(thread.id)[0] : undefined
      return given.message?.nonce && opening?.nonce === given.message.nonce && opening.authorId === account.user.id
    })
    if (repeated) return view(repeated, account.user.id)
    // Comes after the search for a repeat, so a post sent twice is judged once, and before start,
    // so a post that is refused here is never stored. The title is checked together with the text.
    enforceRules(platform, place, account.user.id, `${given.name}\n${allTextOf(given.message)}`)
    const thread = start(place, account.user.id, { name: given.name, appliedTags: given.appliedTags })
    // The opening message is stored before the thread is announced, so that those who hear of the
    // post find its text there.
    postMessage(platform, thread.id, account.user.id, toPost(platform, given.message))
    threadChanged(platform, thread.id, 'THREAD_CREATE')
    return view(thread, account.user.id)
  }

  // A private thread is listed for its members and for those who may manage threads. The sort puts
  // the latest activity first, and a thread without messages is placed by its own id, that is, by
  // when it was started.
  const threadsOf = (place: Place, userId: Snowflake, archived: boolean) =>
    [...platform.world.threads.values()]
      .filter((thread) => thread.parentId === place.id && thread.archived === archived)
      .filter(
        (thread) =>
          thread.type === 'THREAD_PUBLIC' || thread.members.has(userId) || allows(place.rights, 'MANAGE_THREADS'),
      )
      .sort((a, b) => compareIdStrings(b.lastMessageId ?? b.id, a.lastMessageId ?? a.id))

  // Values in a query arrive as text, so the words themselves are accepted and compared with
  // 'true' later.
  const flag = z.enum(['true', 'false']).default('false')

  app.get('/channels/:id/threads', (c) => {
    const { id: userId } = me(c).user
    const place = requirePlace(platform.world, param(c, 'id'), userId)
    const asked = query(c, z.object({ archived: flag, before: z.string().optional(), limit: pageLimit() }))
    const all = threadsOf(place, userId, asked.archived === 'true')
    // The page begins after the thread named in before. For threads 9, 7 and 4 with before 7, the
    // index is 1 and the slice from 2 leaves 4. An id that is not in the list gives -1, so the
    // slice starts at 0 and the first page comes again.
    const older = asked.before ? all.slice(all.findIndex((thread) => thread.id === asked.before) + 1) : all
    const page = older.slice(0, asked.limit)
    return c.json({
      threads: page.map((thread) => view(thread, userId)),
      nextCursor: older.length > page.length ? page.at(-1)?.id : null,
    })
  })

  app.get('/channels/:id/posts', (c) => {
    const { id: userId } = me(c).user
    const place = requirePlace(platform.world, param(c, 'id'), userId)
    const asked = query(
      c,
      z.object({
        sort: z.enum(['activity', 'new', 'replies']).default('activity'),
        tag: z.string().max(64).optional(),
        q: text(100).default(''),
        archived: flag,
        cursor: z.string().max(120).optional(),
        limit: pageLimit(25, 50),
      }),
    )
    const words = toLowerTr(asked.q)
    const posts = threadsOf(place, userId, asked.archived === 'true')
      .filter((thread) => !asked.tag || thread.appliedTags.includes(asked.tag))
      .filter((thread) => {
        // The first message of a post counts as its opening and is searched along with the title.
        // A post whose messages are empty is searched by title alone.
        const opening = platform.world.messagesOf(thread.id)[0]?.content ?? ''
        return toLowerTr(`${thread.name}\n${opening}`).includes(words)
      })
      .map((thread) => view(thread, userId))
    // 'activity' needs no step here, because threadsOf has already sorted that way.
    if (asked.sort === 'new') posts.sort((a, b) => compareIdStrings(b.id, a.id))
    // Posts with equally many messages are ordered newest first, which keeps the order fixed from
    // one page to the next.
    if (asked.sort === 'replies') posts.sort((a, b) => b.messageCount - a.messageCount || compareIdStrings(b.id, a.id))
    const { items, next } = pageOf(posts, asked.cursor, asked.limit)
    return c.json({ posts: items, nextCursor: next })
  })

  app.get('/threads/:id', (c) => {
    const { id: userId } = me(c).user
    return c.json(view(requireThread(param(c, 'id'), userId).thread, userId))
  })

  app.patch('/threads/:id', async (c) => {
    const { id: userId } = me(c).user
    const { place, thread } = requireThread(param(c, 'id'), userId)
    // removeDefault matters for appliedTags: a patch that does not mention the tags must leave the
    // field out, or the default empty list could clear the tags of the thread.
    const patch = await body(
      c,
      z.object({
        name: name.optional(),
        archived: z.boolean().optional(),
        locked: z.boolean().optional(),
        appliedTags: appliedTags.removeDefault().optional(),
        autoArchiveMinutes,
      }),
    )
    if (!Object.keys(patch).length) throw invalid('Değiştirilecek alan yok.')
    const manages = allows(place.rights, 'MANAGE_THREADS')
    // The owner may change their own thread while it is not locked. The locked field itself always
    // needs the right to manage, even when it is sent as false, so an owner can neither lock nor
    // unlock without it.
    if (!manages && (thread.ownerId !== userId || thread.locked || patch.locked !== undefined)) {
      throw missingPermission('MANAGE_THREADS')
    }
    Object.assign(thread, patch)
    threadChanged(platform, thread.id)
    return c.json(view(thread, userId))
  })

  app.delete('/threads/:id', (c) => {
    const { id: userId } = me(c).user
    const { place, thread } = requireThread(param(c, 'id'), userId)
    if (thread.ownerId !== userId && !allows(place.rights, 'MANAGE_THREADS')) throw missingPermission('MANAGE_THREADS')
    // Kept aside because both are needed for the steps after the thread has been removed.
    const { id: threadId, parentId } = thread
    // Sent while the thread still exists, since the event is addressed to the thread's own id.
    platform.toPlace(threadId, 'THREAD_DELETE', { id: threadId, parentId })
    platform.world.threads.delete(threadId)
    platform.world.messages.delete(threadId)
    // The message that started the thread must lose its link, or it would keep pointing to a
    // thread that is gone and a new one could not be started from it. The second event tells the
    // parent channel. Threads that began without a message have no such starter.
    const starter = platform.world.messagesOf(parentId).find((message) => message.threadId === threadId)
    if (starter) {
      starter.threadId = null
      platform.toPlace(parentId, 'MESSAGE_UPDATE', { id: starter.id, channelId: parentId, thread: null })
    }
    return c.body(null, 204)
  })

  // ── Following ───────────────────────────────────────────────────────────────────────────────────────────────────

  const membersChanged = (thread: ThreadState, change: { added?: Snowflake; removed?: Snowflake }) =>
    platform.toPlace(thread.id, 'THREAD_MEMBERS_UPDATE', {
      threadId: thread.id,
      memberCount: thread.members.size - (change.removed ? 1 : 0),
      addedUserIds: change.added ? [change.added] : [],
      removedUserIds: change.removed ? [change.removed] : [],
    })

  app.get('/channels/:id/thread-members', (c) => {
    const { thread } = requireThread(param(c, 'id'), me(c).user.id)
    const { limit } = query(c, z.object({ limit: pageLimit(100) }))
    // Members are listed in the order in which they joined, cut at the limit.
    return c.json([...thread.members.keys()].slice(0, limit).map((userId) => userView(platform.world, userId)))
  })

  app.put('/channels/:id/thread-members/@me', (c) => {
    const { id: userId } = me(c).user
    const { thread } = requireThread(param(c, 'id'), userId)
    // Following twice changes nothing: an existing member keeps their muted setting, and no second
    // event goes out.
    if (!thread.members.has(userId)) {
      thread.members.set(userId, { muted: false })
      membersChanged(thread, { added: userId })
    }
    return c.body(null, 204)
  })

  app.delete('/channels/:id/thread-members/@me', (c) => {
    const { id: userId } = me(c).user
    const { thread } = requireThread(param(c, 'id'), userId)
    // Sent before the change: a person who leaves a private thread cannot see it any more.
    if (thread.members.has(userId)) membersChanged(thread, { removed: userId })
    // The event above already counts this person out: with 5 members it reports 4, and this line
    // makes the stored number agree. For somebody who was no member, no event is sent and the
    // delete does nothing.
    thread.members.delete(userId)
    return c.body(null, 204)
  })

  app.patch('/channels/:id/thread-members/@me', async (c) => {
    const { id: userId } = me(c).user
    const { thread } = requireThread(param(c, 'id'), userId)
    const { muted } = await body(c, z.object({ muted: z.boolean() }))
    // Read before the next line, which adds the user in any case. Setting muted therefore also
    // makes a person a member, and the others are told only if they were not one before.
    const joined = thread.members.has(userId)
    thread.members.set(userId, { muted })
    if (!joined) membersChanged(thread, { added: userId })
    return c.json({ joined: true, muted })
  })
}
