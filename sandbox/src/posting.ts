/** Writing messages: into the world's records, and from there to everyone who may read them. */
import type { AllowedMentions } from '@kelva/contract/integrationRequests'
import { extractMentions } from '@kelva/contract/markup'
import type { ServerMessage, Snowflake } from '@kelva/contract/records'
import type { Platform } from './platform'
import { allows, audienceOf, findListedPlace, findPlace } from './rights'
import type { MessageState, PollState, World } from './state'
import {
  channelView,
  communityBrief,
  conversationView,
  messageView,
  placeSummary,
  threadSummary,
  threadView,
  userView,
} from './views'

/**
 * Counted in UTF-16 units and applied last in excerpt, after names are filled in and marks are
 * stripped, so the limit holds for the text as shown.
 */
const PREVIEW_LENGTH = 200
/**
 * One bit of Post.flags, tested with a bitwise and, so other flags may be set beside it: 20 (16 +
 * 4) is silent, 15 is not.
 */
const FLAG_SILENT = 16
/** The setting that counts in all communities. */
const GLOBAL_SETTING = '0'

/**
 * Every field may be left out; addMessage fills in the defaults, for example an empty text, no
 * flags and a reply that pings.
 */
export interface Post {
  content?: string
  type?: string
  nonce?: string | null
  replyTo?: Snowflake | null
  replyPing?: boolean
  attachmentIds?: Snowflake[]
  flags?: number
  poll?: PollState | null
  mediaTsMs?: number
  meta?: Record<string, unknown> | null
  webhook?: { id: Snowflake; name: string; avatar: string | null }
  embeds?: MessageState['embeds']
  /** Set for webhooks, which have no permissions that would decide whom they may mention. */
  allowedMentions?: AllowedMentions
}

/** Whom a text mentions; mass mentions count only for those who may use them. */
export function readMentions(content: string, mayMentionEveryone: boolean) {
  // Only the mass mention depends on the permission. User and role ids come back unchecked, and
  // notificationReasons later drops whoever cannot read the place.
  const { users, roles, everyone, here } = extractMentions(content)
  return { mentions: users, mentionRoles: roles, mentionEveryone: mayMentionEveryone && (everyone || here) }
}

/** The same for a webhook, which itself says whom its text may notify. */
function readAllowedMentions(content: string, { parse, users, roles }: AllowedMentions) {
  // The users and roles lists only narrow what the text already mentions and never add anyone. A
  // text that mentions 1 and 2, with an empty parse and users [2, 3], gives [2].
  const { mentions, mentionRoles, mentionEveryone } = readMentions(content, parse.includes('everyone'))
  return {
    mentions: parse.includes('users') ? mentions : mentions.filter((id) => users.includes(id)),
    mentionRoles: parse.includes('roles') ? mentionRoles : mentionRoles.filter((id) => roles.includes(id)),
    mentionEveryone,
  }
}

/** Puts a message into the records without telling anyone. */
export function addMessage(world: World, placeId: Snowflake, authorId: Snowflake | null, post: Post, at = world.now()) {
  const content = post.content ?? ''
  // Rights are looked up only for an author. A post without one has no place here, so its mass
  // mentions count only when allowedMentions permits them.
  const place = authorId ? findPlace(world, placeId, authorId) : undefined
  const thread = world.threads.get(placeId)
  // The type is the first that fits: the given one, then POLL, REPLY, DEFAULT. A poll that answers
  // a message is therefore stored as POLL, though its replyTo is kept and still pings.
  const message: MessageState = {
    id: world.newId(at),
    channelId: placeId,
    communityId: thread?.communityId ?? world.channels.get(placeId)?.communityId ?? null,
    type: post.type ?? (post.poll ? 'POLL' : post.replyTo ? 'REPLY' : 'DEFAULT'),
    authorId,
    authorName: post.webhook?.name ?? null,
    authorAvatar: post.webhook?.avatar ?? null,
    webhookId: post.webhook?.id ?? null,
    content,
    createdAt: world.iso(at),
    editedAt: null,
    pinned: false,
    ...(post.allowedMentions
      ? readAllowedMentions(content, post.allowedMentions)
      : readMentions(content, Boolean(place && allows(place.rights, 'MENTION_EVERYONE')))),
    flags: post.flags ?? 0,
    replyPing: post.replyPing ?? true,
    replyTo: post.replyTo ?? null,
    attachmentIds: post.attachmentIds ?? [],
    embeds: post.embeds ?? [],
    reactions: new Map(),
    poll: post.poll ?? null,
    threadId: null,
    meta: post.meta ?? null,
    nonce: post.nonce ?? null,
    notified: [],
  }
  if (post.mediaTsMs !== undefined) message.mediaTsMs = post.mediaTsMs
  // Ties each upload to its message. An id without a record is skipped here but stays in
  // attachmentIds.
  for (const id of message.attachmentIds) {
    const attachment = world.attachments.get(id)
    if (attachment) attachment.messageId = message.id
  }
  world.messagesOf(placeId).push(message)
  // A place id belongs to a conversation, a thread or a channel, and whichever record is found
  // first carries lastMessageId. Posting in a thread moves the thread's marker, not that of its
  // parent channel.
  const holder = world.conversations.get(placeId) ?? thread ?? world.channels.get(placeId)
  if (holder) holder.lastMessageId = message.id
  // Writing in a thread joins it. The has check keeps an existing member's muted setting from
  // being reset.
  if (thread && authorId && !thread.members.has(authorId)) thread.members.set(authorId, { muted: false })

  // The reasons are worked out once and serve three uses: the stored notified list, the unread
  // mention counts, and the notifications that postMessage sends. The author is never among them,
  // so markRead below does not undo a count made here.
  const reasons = notificationReasons(world, message)
  message.notified = [...reasons.keys()]
  for (const userId of reasons.keys()) countMention(world, userId, placeId)
  if (authorId) markRead(world, authorId, placeId, message.id)
  return { message, reasons }
}

/**
 * Clears the whole mention count, whichever message is given as the last one read. The state is
 * returned even when the account is unknown, but then it is stored nowhere.
 */
export function markRead(world: World, userId: Snowflake, channelId: Snowflake, messageId: Snowflake | null) {
  const state = { channelId, lastReadMessageId: messageId, mentionCount: 0 }
  world.accounts.get(userId)?.readStates.set(channelId, state)
  return state
}

/**
 * Stores a new object rather than changing the old one, and leaves lastReadMessageId alone. A
 * count of 2 becomes 3; someone with no state for the place yet starts at 1 with nothing read.
 */
function countMention(world: World, userId: Snowflake, channelId: Snowflake) {
  const states = world.accounts.get(userId)?.readStates
  const state = states?.get(channelId) ?? { channelId, lastReadMessageId: null, mentionCount: 0 }
  states?.set(channelId, { ...state, mentionCount: state.mentionCount + 1 })
}

type Reason = 'user' | 'reply' | 'role' | 'everyone'

/** Everyone whom a message notifies, with the most personal reason. */
function notificationReasons(world: World, message: MessageState): Map<Snowflake, Reason> {
  // The first reason recorded for a person stays, so the steps below must run from the most
  // personal to the least: user, reply, role, everyone. Someone mentioned by name and through a
  // role is listed once, as 'user'.
  const reasons = new Map<Snowflake, Reason>()
  if (message.type.startsWith('SYSTEM_')) return reasons
  const community = message.communityId ? world.communities.get(message.communityId) : undefined
  // Only readers of the place can be notified. Mentioning someone outside this set has no effect,
  // and neither does mentioning oneself, because the author is taken out.
  const audience = new Set(audienceOf(world, message.channelId))
  audience.delete(message.authorId ?? '')
  const call = (userId: Snowflake | null | undefined, reason: Reason) => {
    if (userId && audience.has(userId) && !reasons.has(userId)) reasons.set(userId, reason)
  }
  // The places whose settings may silence a mass or role mention. One of them is enough: a channel
  // cannot turn back on what the community or the global setting suppresses. Missing ids, such as
  // the parent of something that is no thread, are skipped in ignores.
  const targets = [
    message.channelId,
    world.threads.get(message.channelId)?.parentId,
    message.communityId,
    GLOBAL_SETTING,
  ]
  const ignores = (userId: Snowflake, mentions: 'suppressRoles' | 'suppressEveryone') => {
    const settings = world.accounts.get(userId)?.notificationSettings
    return targets.some((id) => id && settings?.get(id)?.[mentions])
  }
  for (const userId of message.mentions) call(userId, 'user')
  // If the answered message is gone or has no author, call receives nothing and does nothing. The
  // suppress settings are not asked here or for direct mentions; they concern only roles and
  // everyone.
  if (message.replyTo && message.replyPing) {
    call(world.messagesOf(message.channelId).find((other) => other.id === message.replyTo)?.authorId, 'reply')
  }
  // Outside a community there are no members to go through, so role mentions notify nobody there.
  for (const roleId of message.mentionRoles) {
    for (const member of community?.members.values() ?? []) {
      if (member.roleIds.includes(roleId) && !ignores(member.userId, 'suppressRoles')) call(member.userId, 'role')
    }
  }
  if (message.mentionEveryone) {
    for (const userId of audience) if (!ignores(userId, 'suppressEveryone')) call(userId, 'everyone')
  }
  return reasons
}

/** Writes a message and informs everyone: readers, mentioned people, and people who list its thread. */
export function postMessage(platform: Platform, placeId: Snowflake, authorId: Snowflake | null, post: Post) {
  const { world } = platform
  const thread = world.threads.get(placeId)
  // A message wakes an archived thread, and readers learn of that before they receive the message.
  // A locked thread stays archived; this function does not refuse the message itself.
  if (thread?.archived && !thread.locked) {
    thread.archived = false
    threadChanged(platform, thread.id)
  }
  // Comes before MESSAGE_CREATE, so that a member who had closed the conversation has it back in
  // the list when the message arrives.
  reopenConversation(platform, placeId)
  const { message, reasons } = addMessage(world, placeId, authorId, post)
  // The view is built anew for each reader. The ids in mentionedUserIds are those really notified,
  // not everyone the text names.
  platform.toPlace(placeId, 'MESSAGE_CREATE', (userId: Snowflake) => ({
    ...messageView(world, message, userId),
    mentionedUserIds: message.notified,
  }))
  // Sent after addMessage, so that the summary is built from a thread that already holds the new
  // message.
  if (thread) threadSummaryChanged(platform, thread.id)
  // A silent message only skips these notifications. The mention counts were already raised in
  // addMessage, and mentionedUserIds still names the people.
  for (const [userId, reason] of message.flags & FLAG_SILENT ? [] : reasons) {
    // Replies have a type and tab of their own; user, role and everyone share MENTION, and only
    // extra.reason tells them apart.
    platform.notify(userId, {
      type: reason === 'reply' ? 'REPLY' : 'MENTION',
      tab: reason === 'reply' ? 'replies' : 'mentions',
      ...messageContext(world, message, userId),
      extra: { reason },
    })
  }
  return message
}

/** A message in a few plain words. */
function excerpt(world: World, content: string): string {
  // Roles are kept per community, so they are merged into one map by id for the role mentions
  // below.
  const roles = new Map([...world.communities.values()].flatMap((community) => [...community.roles]))
  return content
    .replace(/<@!?(\d+)>/g, (_, id) => `@${userView(world, id).displayName}`)
    .replace(/<@&(\d+)>/g, (_, id) => `@${roles.get(id)?.name ?? 'rol'}`)
    .replace(/<#(\d+)>/g, (_, id) => `#${world.channels.get(id)?.name ?? 'kanal'}`)
    .replace(/\|\|.+?\|\|/gs, '▒▒▒')
    .replace(/\*+|~~|`+/g, '')
    .slice(0, PREVIEW_LENGTH)
}

/** What a notification tells about the message that it is about. */
export function messageContext(world: World, message: MessageState, userId: Snowflake) {
  const community = message.communityId ? world.communities.get(message.communityId) : undefined
  const place = placeSummary(world, message.channelId, userId)
  // A restricted place only empties the preview; actor, community and channel are still told.
  const isRestricted = world.channels.get(place?.parentId ?? message.channelId)?.nsfw
  return {
    actor: message.authorId ? userView(world, message.authorId) : null,
    community: community ? communityBrief(community) : null,
    channel: place
      ? {
          id: place.id,
          type: place.type,
          name: place.name ?? '',
          parentId: place.parentId,
          parentName: 'parentName' in place ? place.parentName : null,
        }
      : null,
    message: { id: message.id, preview: isRestricted ? '' : excerpt(world, message.content) },
  }
}

/** A closed conversation comes back to its members' lists with the next message. */
function reopenConversation(platform: Platform, id: Snowflake) {
  const conversation = platform.world.conversations.get(id)
  for (const userId of conversation?.memberIds ?? []) {
    const closed = platform.world.accounts.get(userId)?.closedConversations
    // The delete call both tests and reopens: it yields true only if the member had closed the
    // conversation, so the others get no event.
    if (!conversation || !closed?.delete(id)) continue
    platform.toUser(userId, 'CHANNEL_CREATE', conversationView(platform.world, conversation, userId))
  }
}

/** Reports changed fields of a message to its readers; reactions and votes have events of their own. */
export function messageChanged(platform: Platform, message: MessageState, ...fields: (keyof ServerMessage)[]) {
  // Callers change the record first and then name the fields. Naming 'content' and 'editedAt'
  // sends id, channelId and those two, each taken from the reader's own view.
  platform.toPlace(message.channelId, 'MESSAGE_UPDATE', (userId: Snowflake) => {
    const view = messageView(platform.world, message, userId)
    const changed: Partial<ServerMessage> = Object.fromEntries(fields.map((field) => [field, view[field]]))
    return { id: message.id, channelId: message.channelId, ...changed }
  })
}

/**
 * Tells two audiences: readers of the thread get the full view, and readers of its parent see the
 * new summary on the starting message. An unknown thread is passed over in silence.
 */
export function threadChanged(
  platform: Platform,
  threadId: Snowflake,
  event: 'THREAD_CREATE' | 'THREAD_UPDATE' = 'THREAD_UPDATE',
) {
  const thread = platform.world.threads.get(threadId)
  if (!thread) return
  platform.toPlace(threadId, event, (userId: Snowflake) => threadView(platform.world, thread, userId))
  threadSummaryChanged(platform, threadId)
}

/** The message that a thread was started from shows the thread's state. */
function threadSummaryChanged(platform: Platform, threadId: Snowflake) {
  const { world } = platform
  const thread = world.threads.get(threadId)
  // A thread may have no starting message, or it may be gone; then there is nothing to update.
  const starter = thread && world.messagesOf(thread.parentId).find((message) => message.id === thread.parentMessageId)
  if (!starter || !thread) return
  // The summary does not depend on the reader, so one object serves everyone instead of a function
  // per user.
  const data = { id: starter.id, channelId: starter.channelId, thread: threadSummary(world, thread) }
  platform.toPlace(starter.channelId, 'MESSAGE_UPDATE', data)
}

export function channelChanged(
  platform: Platform,
  channelId: Snowflake,
  event: 'CHANNEL_CREATE' | 'CHANNEL_UPDATE' = 'CHANNEL_UPDATE',
) {
  const channel = platform.world.channels.get(channelId)
  if (!channel) return
  // The audience is found with findListedPlace instead of the default test, which is why this goes
  // to the gateway directly and not through toPlace.
  const audience = audienceOf(platform.world, channelId, findListedPlace)
  platform.gateway.send(audience, event, (userId: Snowflake) => channelView(platform.world, channel, userId))
}
