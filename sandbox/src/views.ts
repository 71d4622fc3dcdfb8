/** The world's records as one person gets to see them. */
import type { CommunityDetail } from '@kelva/contract/communities'
import { UserFlags } from '@kelva/contract/permissions'
import type {
  Attachment,
  Channel,
  Community,
  CommunityUpdate,
  DmChannel,
  Emoji,
  LiveRecording,
  Member,
  MessagePoll,
  MessageReaction,
  PrivateCall,
  PublicUser,
  ReadyPayload,
  RecordingStatus,
  Relationship,
  ScheduledEvent,
  ServerMessage,
  Snowflake,
  Thread,
  ThreadSummary,
  User,
  UserPresence,
} from '@kelva/contract/records'
import { compareIdStrings, snowflakeTime } from '@kelva/contract/snowflake'
import { allows, channelRights, communityRights, findPlace, seesEvent } from './rights'
import type {
  Account,
  AttachmentState,
  ChannelState,
  CommunityState,
  ConversationState,
  EventState,
  MessageState,
  PollState,
  RecordingState,
  ThreadState,
  World,
} from './state'

/**
 * Counted in UTF-16 units, as `slice` does it. It shortens the quoted message in `messageView`,
 * not the message itself.
 */
const QUOTE_LENGTH = 200
/** More would be a conversation. */
const RULES_MESSAGES = 10
/**
 * How many people are sent along with a reaction or an event's interest; the full number travels
 * beside them.
 */
const SAMPLE_SIZE = 3

/** Returns which people have a live session; residents count as signed in. */
export type IsOnline = (userId: Snowflake) => boolean

/**
 * An identifier without an account still gives a user, so that old messages, events and recordings
 * can name somebody. `deactivated` is present only when it is true.
 */
export function userView(world: World, id: Snowflake): PublicUser {
  const account = world.accounts.get(id)
  if (!account) {
    return { id, username: 'silinmis', displayName: 'Silinmiş kullanıcı', avatarUrl: null, avatarArt: null }
  }
  // The fields are picked by name, so whatever else `account.user` holds, such as the pronouns and
  // bio that `profileView` reads, stays out of this view. A new public field has to be added here
  // and in the object below.
  const { username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot } = account.user
  return {
    ...{ id, username, displayName, avatarUrl, avatarArt, bannerUrl, bannerArt, accentColor, flags, bot },
    ...(account.deactivatedAt && { deactivated: true }),
  }
}

/**
 * Unlike `userView`, this passes on the whole of `account.user` together with private details such
 * as the e-mail address, so it may only go to the account's owner. The backup codes and the birth
 * date themselves are not sent, just whether they exist; any value but null counts as two-factor
 * being enabled.
 */
export function ownUserView(account: Account): User {
  return {
    ...account.user,
    email: account.email,
    emailVerified: account.emailVerified,
    twoFactorEnabled: account.backupCodes !== null,
    birthDateMissing: account.birthDate === null,
    ageBlock: account.ageBlock,
    status: account.status,
    customStatus: account.customStatus,
  }
}

/**
 * Somebody invisible gets exactly the same answer as somebody without a session, so that others
 * cannot tell the two apart. This also holds for one's own entry in READY; the chosen status is
 * found in `ownUserView`.
 */
export function presenceView(world: World, userId: Snowflake, isOnline: IsOnline): UserPresence {
  const account = world.accounts.get(userId)
  if (!account || !isOnline(userId) || account.status === 'invisible') {
    return { userId, status: 'offline', activities: [], customStatus: null }
  }
  const activities = account.settings.privacy.showActivity ? account.activities : []
  // Being idle replaces only `online`. Any other chosen status stays as it is, even when the
  // account is idle.
  const status = account.status === 'online' && account.idle ? 'idle' : account.status
  return { userId, status, activities, customStatus: account.customStatus }
}

/**
 * Also gives an answer for somebody who is not a member: no roles, no nickname, not pending and no
 * `joinedAt`. The roles are copied into a new array, so that changing the view leaves the
 * community's state alone.
 */
export function memberView(world: World, community: CommunityState, userId: Snowflake): Member {
  const member = community.members.get(userId)
  return {
    communityId: community.id,
    user: userView(world, userId),
    roleIds: [...(member?.roleIds ?? [])],
    nickname: member?.nickname ?? null,
    avatarUrl: null,
    timeoutUntil: member?.timeoutUntil ?? null,
    pending: member?.pending ?? false,
    joinedAt: member?.joinedAt,
  }
}

/**
 * Real members are counted one by one, and the community's `crowd` is added as plain numbers. With
 * 5 members, 2 of them online, and a crowd of 100 with 20 online, the result is 105 and 22. As
 * `presenceView` decides, invisible members do not raise the online count.
 */
export function countsOf(world: World, community: CommunityState, isOnline: IsOnline) {
  const online = [...community.members.keys()].filter((id) => presenceView(world, id, isOnline).status !== 'offline')
  return {
    memberCount: community.members.size + community.crowd.members,
    onlineCount: online.length + community.crowd.online,
  }
}

/** The channel as one person gets it. What they may not read is not unread for them. */
export const channelView = (world: World, channel: ChannelState, userId: Snowflake): Channel => ({
  ...channel,
  lastMessageId: findPlace(world, channel.id, userId) ? channel.lastMessageId : null,
})

/**
 * `communityView` also builds its voice states and recordings on this list, so a change to the
 * rule here changes what people learn about those too.
 */
export const visibleChannels = (world: World, communityId: Snowflake, userId: Snowflake) =>
  world.channelsOf(communityId).filter((channel) => allows(channelRights(world, channel, userId), 'VIEW_CHANNEL'))

/** The channels whose messages overviews may show: those of an age-restricted one are only shown inside of it. */
export const previewedChannels = (world: World, communityId: Snowflake, userId: Snowflake) =>
  visibleChannels(world, communityId, userId).filter((channel) => !channel.nsfw)

/** Whether nobody is kept out of a channel. */
export const isOpenToAll = ({ overwrites }: ChannelState) => !overwrites.some(({ deny }) => BigInt(deny) & 1n)

/** What the community has written in its channel for the rules, for people who may not come in yet. */
export function rulesOf(world: World, { rulesChannelId }: CommunityState): string {
  const channel = world.channels.get(rulesChannelId ?? '')
  // The text is meant for people outside, so a rules channel that is age-restricted or closed to
  // somebody gives nothing at all, not even an excerpt.
  if (!channel || channel.nsfw || !isOpenToAll(channel)) return ''
  // `content || []` drops messages without text, because `flatMap` turns an empty array into
  // nothing while a string stays whole. The limit comes afterwards, so ten means ten messages with
  // text, beginning with the oldest.
  const texts = world.messagesOf(channel.id).flatMap(({ content }) => content || [])
  return texts.slice(0, RULES_MESSAGES).join('\n\n')
}

/** The emoji as every member gets them. */
export const emojiViews = ({ emojis }: CommunityState): Emoji[] =>
  emojis.map(({ creatorId: _creator, createdAt: _created, ...emoji }) => emoji)

/** What everybody in a community learns of it, without anything that depends on the viewer. */
export function communityFields(world: World, community: CommunityState, isOnline: IsOnline) {
  // Named one by one, because the community's state holds more than members should receive. A new
  // field that everybody may know has to be added here and in the returned object.
  const { id, name, slug, description, iconUrl, iconArt, bannerUrl, bannerArt, verified } = community
  const { ownerId, systemChannelId, defaultNotifications } = community
  return {
    ...{ id, name, slug, description, iconUrl, iconArt, bannerUrl, bannerArt, verified },
    ...{ ownerId, systemChannelId, defaultNotifications },
    ...countsOf(world, community, isOnline),
    emojis: emojiViews(community),
  } satisfies CommunityUpdate
}

/** What the settings of a community show and change. */
export function communityDetail(world: World, community: CommunityState, isOnline: IsOnline): CommunityDetail {
  // The emojis are taken out again, while the counts from `communityFields` stay in the detail.
  const { emojis: _emojis, ...fields } = communityFields(world, community, isOnline)
  const { longDescription, tags, category, links, rulesChannelId, systemChannelFlags } = community
  const { afkChannelId, afkTimeout, preferredLocale, discoverable } = community
  return {
    ...fields,
    ...{ longDescription, tags, category, links, rulesChannelId, systemChannelFlags },
    ...{ afkChannelId, afkTimeout, preferredLocale, discoverable },
  }
}

/** How many events the viewer finds in the community. */
export function eventCounts(world: World, communityId: Snowflake, userId: Snowflake) {
  // Events that the viewer may not see are left out before counting, so that the numbers do not
  // betray them. Events with any status other than the two below count in neither number.
  const visible = [...world.events.values()].filter(
    (event) => event.communityId === communityId && seesEvent(world, event, userId),
  )
  return {
    activeEventsCount: visible.filter((event) => event.status === 'ACTIVE').length,
    upcomingEventsCount: visible.filter((event) => event.status === 'SCHEDULED').length,
  }
}

/** The community as READY and COMMUNITY_CREATE deliver it. */
export function communityView(world: World, community: CommunityState, userId: Snowflake, isOnline: IsOnline) {
  const channels = visibleChannels(world, community.id, userId)
  // `world.voice` and `world.recordings` cover all communities. This set narrows them to the
  // present one and, at the same time, to channels that the viewer may see; without it, READY
  // would tell who sits in a hidden channel.
  const visible = new Set(channels.map((channel) => channel.id))
  return {
    ...communityFields(world, community, isOnline),
    ...eventCounts(world, community.id, userId),
    member: memberView(world, community, userId),
    roles: [...community.roles.values()],
    channels: channels.map((channel) => channelView(world, channel, userId)),
    voiceStates: [...world.voice.values()].filter((state) => visible.has(state.channelId)),
    recordings: [...world.recordings.values()]
      .filter((recording) => visible.has(recording.channelId) && LIVE_STATUSES.includes(recording.status))
      .map((recording) => liveRecordingView(world, recording)),
  } satisfies Community
}

/**
 * A recording in `processing` is no longer live, so it vanishes from the community's view before
 * its file is ready.
 */
export const LIVE_STATUSES: readonly RecordingStatus[] = ['starting', 'recording']

/** The recording as everybody in the channel sees it while it runs. */
export function liveRecordingView(world: World, recording: RecordingState): LiveRecording {
  const { id, channelId, communityId, mode, status, startedAt, startedBy } = recording
  const starter = { id: startedBy, name: userView(world, startedBy).displayName }
  return { id, channelId, communityId, mode, status, startedAt, startedBy: starter }
}

/** The recording in its community's list, with what the viewer may do to it. */
export function recordingView(world: World, recording: RecordingState, may: { stop: boolean; delete: boolean }) {
  // The path and the community's identifier are taken out, and the remaining fields pass through.
  // With both rights, `recording` gives `canStop` alone, `processing` gives neither, and `ready`
  // gives `canDelete` alone: a recording that is still being made or processed cannot be deleted.
  const { path: _path, communityId: _community, ...fields } = recording
  const isLive = LIVE_STATUSES.includes(recording.status)
  return {
    ...fields,
    startedBy: userView(world, recording.startedBy),
    canStop: isLive && may.stop,
    canDelete: !isLive && recording.status !== 'processing' && may.delete,
    mimeType: recording.status === 'ready' ? `${recording.mode}/webm` : null,
  }
}

/** A channel as notifications name it. */
export const channelBrief = ({ id, type, name }: ChannelState) => ({ id, type, name })

/** A community as notifications name it. */
export const communityBrief = ({ id, name, iconUrl, iconArt }: CommunityState) => ({ id, name, iconUrl, iconArt })

export function communitySummary(world: World, community: CommunityState, isOnline: IsOnline) {
  const { id, slug, name, description, tags, iconUrl, iconArt, bannerUrl, bannerArt, verified, category } = community
  const counts = countsOf(world, community, isOnline)
  return { id, slug, name, description, tags, iconUrl, iconArt, bannerUrl, bannerArt, verified, category, ...counts }
}

/**
 * Removes what is not for the viewer and passes on the rest. A new field of `AttachmentState`
 * therefore reaches everybody who sees the message, unless it is taken out here as well.
 */
export function attachmentView(attachment: AttachmentState): Attachment {
  const { ownerId: _owner, purpose: _purpose, key: _key, bytes: _bytes, messageId: _message, ...view } = attachment
  return view
}

/**
 * `me` looks through the whole list and not just the sample, so it is right even when the viewer
 * was the tenth to react. The sample holds the first three people in stored order.
 */
function reactionViews(message: MessageState, viewerId: Snowflake): MessageReaction[] {
  return [...message.reactions].map(([emoji, userIds]) => ({
    emoji,
    count: userIds.length,
    me: userIds.includes(viewerId),
    sample: userIds.slice(0, SAMPLE_SIZE),
  }))
}

/**
 * `totalVotes` counts people, not choices. If one person picks A and B and another picks A, then A
 * has 2 votes, B has 1, and the total is 2. With several choices allowed, the options can thus add
 * up to more than the total.
 */
export function pollCounts(poll: PollState) {
  const options = poll.options.map(({ id }) => ({
    id,
    votes: [...poll.votes.values()].filter((chosen) => chosen.includes(id)).length,
  }))
  return { options, totalVotes: poll.votes.size }
}

export function pollView(world: World, poll: PollState, viewerId: Snowflake): MessagePoll {
  // The counts come in the order of `poll.options`, which is why the index below finds the right
  // one.
  const counts = pollCounts(poll)
  return {
    question: poll.question,
    options: poll.options.map((option, index) => ({ ...option, votes: counts.options[index]?.votes ?? 0 })),
    allowMultiselect: poll.allowMultiselect,
    expiresAt: poll.expiresAt,
    ended: pollEnded(world, poll),
    totalVotes: counts.totalVotes,
    myVotes: poll.votes.get(viewerId) ?? [],
  }
}

/**
 * Nothing has to run at the moment of expiry, because the time is compared whenever a view is
 * built. A poll is over at the very millisecond of `expiresAt`; one with null there ends only
 * through its `ended` flag. The time is that of the world's clock, not of the machine.
 */
export const pollEnded = (world: World, poll: PollState) =>
  poll.ended || (poll.expiresAt !== null && Date.parse(poll.expiresAt) <= world.now())

/**
 * The time of the last message is read from its identifier, which carries the moment of its
 * creation. A thread without messages keeps null.
 */
export function threadSummary(world: World, thread: ThreadState): ThreadSummary {
  return {
    id: thread.id,
    name: thread.name,
    archived: thread.archived,
    messageCount: replyCount(world, thread),
    lastMessageAt: thread.lastMessageId && world.iso(snowflakeTime(thread.lastMessageId)),
  }
}

/** What lists show of a message; a poll has only its question. */
export const shownText = ({ content, poll }: MessageState) => content || (poll?.question ?? '')

export const isForumPost = (world: World, thread: ThreadState) => world.channels.get(thread.parentId)?.type === 'FORUM'

/** A forum post's first message is the post itself, not a reply. */
function replyCount(world: World, thread: ThreadState): number {
  // System messages are not replies. A forum post with four messages, one of them from the system,
  // has 3 - 1 = 2 replies, while any other thread would have 3. The lower limit of 0 covers a
  // forum post that has no written message yet.
  const written = world.messagesOf(thread.id).filter((message) => !message.type.startsWith('SYSTEM_')).length
  return Math.max(0, written - (isForumPost(world, thread) ? 1 : 0))
}

/** The thread as one person gets it: without its messages where they may not read them. */
export function threadView(world: World, thread: ThreadState, viewerId: Snowflake): Thread {
  // `members` is a collection of everybody's memberships, so it is taken out here; the view gives
  // just its size and the viewer's own entry.
  const { members, ...fields } = thread
  const isReadable = findPlace(world, thread.id, viewerId) !== undefined
  // Has to stand after `...fields` in the result, since `fields` still contains the thread's real
  // `lastMessageId`. The time of the last message is derived from this value too, so it is also
  // null for somebody who may not read the thread.
  const lastMessageId = isReadable ? thread.lastMessageId : null
  const membership = members.get(viewerId)
  const written = world.messagesOf(thread.id).filter((message) => !message.type.startsWith('SYSTEM_'))
  // A forum post shows its first message, any other thread its latest.
  const shown = isReadable ? written.at(isForumPost(world, thread) ? 0 : -1) : undefined
  // Undefined when nothing is shown, whether because the viewer may not read the thread or because
  // nobody has written in it. The preview as a whole is null then.
  const image = shown && firstImage(world, shown)
  return {
    ...fields,
    lastMessageId,
    messageCount: replyCount(world, thread),
    memberCount: members.size,
    lastMessageAt: lastMessageId && world.iso(snowflakeTime(lastMessageId)),
    preview: shown
      ? {
          messageId: shown.id,
          author: shown.authorId ? userView(world, shown.authorId) : null,
          content: shownText(shown),
          image: image ? { url: image.url, art: image.art ?? null, spoiler: image.spoiler ?? false } : null,
          reactionCount: [...shown.reactions.values()].reduce((sum, users) => sum + users.length, 0),
        }
      : null,
    me: { joined: Boolean(membership), muted: membership?.muted ?? false },
  }
}

/**
 * Goes by the order in which the files are attached. Identifiers whose attachment no longer exists
 * are passed over.
 */
const firstImage = (world: World, message: MessageState) =>
  message.attachmentIds
    .map((id) => world.attachments.get(id))
    .find((attachment) => attachment?.contentType.startsWith('image/'))

/**
 * Reactions, the poll and `saved` depend on the viewer, so a view built for one person must not be
 * sent to another.
 */
export function messageView(world: World, message: MessageState, viewerId: Snowflake): ServerMessage {
  // Takes out the raw identifiers and maps that are replaced by views below, and `notified`, which
  // is not sent at all. Everything left in `fields` goes to the viewer, so a new internal field of
  // a message has to be taken out here.
  const { authorId, replyTo, attachmentIds, reactions: _, poll, threadId, notified: __, ...fields } = message
  // Searches the message's own channel only. When the quoted message is gone, the reference keeps
  // its identifier but has no author, an empty text and `deleted: true`.
  const quoted = replyTo ? world.messagesOf(message.channelId).find((other) => other.id === replyTo) : undefined
  const thread = threadId ? world.threads.get(threadId) : undefined
  return {
    ...fields,
    author: authorId ? userView(world, authorId) : null,
    reference: replyTo
      ? {
          id: replyTo,
          author: quoted?.authorId ? userView(world, quoted.authorId) : null,
          content: quoted?.content.slice(0, QUOTE_LENGTH) ?? '',
          deleted: !quoted,
        }
      : null,
    attachments: attachmentIds.flatMap((id) => {
      const attachment = world.attachments.get(id)
      // An attachment that no longer exists is left out, and the message is still delivered with
      // the others.
      return attachment ? [attachmentView(attachment)] : []
    }),
    reactions: reactionViews(message, viewerId),
    poll: poll && pollView(world, poll, viewerId),
    thread: thread ? threadSummary(world, thread) : null,
    saved: world.accounts.get(viewerId)?.saved.has(message.id) ?? false,
  }
}

/** Why one person may not write to another, or null. */
export function messageRefusal(world: World, from: Snowflake, to: Snowflake): 'blocked' | 'refused' | null {
  const target = world.accounts.get(to)
  // Comes first, so that people are told of a block they set themselves. A block by the other side
  // is answered below with `refused`, the same as a missing or deactivated account or a privacy
  // setting, so it cannot be recognised.
  if (world.accounts.get(from)?.relations.get(to)?.type === 'BLOCKED') return 'blocked'
  if (!target || target.deactivatedAt || target.relations.get(from)?.type === 'BLOCKED') return 'refused'
  // Friends get through before any privacy setting is read, but not past a block, which was
  // checked before.
  if (world.friends(from, to)) return null
  const { dmFrom } = target.settings.privacy
  if (dmFrom === 'friends') return 'refused'
  const shared = world.sharedCommunities(from, to)
  // With shared communities, one that allows messages is enough, and one without a setting counts
  // as allowing them: `false` in one and nothing in the other still means welcome. If all of them
  // say `false`, the answer is no, even with `everyone`. That value decides only when no community
  // is shared.
  const isWelcome = shared.length
    ? shared.some((community) => target.communityPrivacy.get(community.id)?.allowDms !== false)
    : dmFrom === 'everyone'
  return isWelcome ? null : 'refused'
}

export function conversationView(world: World, conversation: ConversationState, viewerId: Snowflake): DmChannel {
  const { id, type, lastMessageId, name, iconUrl, ownerId } = conversation
  // The viewer is not among the recipients, so each side of a conversation gets a different view
  // of it.
  const others = conversation.memberIds.filter((memberId) => memberId !== viewerId)
  const recipients = others.map((memberId) => userView(world, memberId))
  const base = { id, communityId: null, recipients, lastMessageId }
  if (type === 'GROUP_DM') return { ...base, type, name, iconUrl, ownerId, arena: conversation.arena ?? null }
  // Undefined when the viewer is the only member; no check is made then, and `reason` stays null.
  const other = others[0]
  const refusal = other ? messageRefusal(world, viewerId, other) : null
  const deactivated = other && world.accounts.get(other)?.deactivatedAt
  // `messageRefusal` reports a deactivated account merely as `refused` or, after one's own block,
  // `blocked`. The more exact reason replaces either of them here.
  const reason = deactivated ? 'deactivated' : refusal
  return { ...base, type, canMessage: reason === null, reason }
}

export function relationshipView(world: World, ownerId: Snowflake, otherId: Snowflake): Relationship | undefined {
  // Reads the owner's side of the relation, which may differ from the other person's: a block is
  // stored with whoever set it. Without an entry the result is undefined, which `readyPayload`
  // drops from its list.
  const relation = world.accounts.get(ownerId)?.relations.get(otherId)
  if (!relation) return
  const mutualCommunityCount = world.sharedCommunities(ownerId, otherId).length
  return { user: userView(world, otherId), ...relation, mutualCommunityCount }
}

export function eventView(world: World, event: EventState, viewerId: Snowflake): ScheduledEvent {
  const { creatorId, interested, ...fields } = event
  const community = world.communities.get(event.communityId)
  const channel = event.channelId ? world.channels.get(event.channelId) : undefined
  // The creator may manage the event without holding the right. For anybody else the community has
  // to exist and grant MANAGE_EVENTS.
  const canManage =
    creatorId === viewerId || Boolean(community && allows(communityRights(world, community, viewerId), 'MANAGE_EVENTS'))
  return {
    ...fields,
    channel: channel ? { id: channel.id, name: channel.name } : null,
    interestedCount: interested.size,
    interestedSample: [...interested].slice(0, SAMPLE_SIZE).map((id) => userView(world, id)),
    creator: userView(world, creatorId),
    community: {
      id: event.communityId,
      name: community?.name ?? '',
      iconUrl: community?.iconUrl ?? null,
      iconArt: community?.iconArt ?? null,
    },
    me: { interested: interested.has(viewerId), canManage },
  }
}

/** What lists of messages from many places say about a place. */
export function placeSummary(world: World, id: Snowflake, viewerId: Snowflake) {
  // Tries conversations, then threads, then channels, and gives undefined for an identifier that
  // is none of these. It does not check whether the viewer may see a thread or channel, so callers
  // have to settle that first.
  const conversation = world.conversations.get(id)
  if (conversation) return { ...conversationView(world, conversation, viewerId), parentId: null }
  const thread = world.threads.get(id)
  // For a thread this is the channel it belongs to, used for `parentName`; otherwise it is the
  // place itself.
  const channel = world.channels.get(thread?.parentId ?? id)
  if (thread) {
    const { type, name, parentId, communityId } = thread
    return { id, type, name, parentId, parentName: channel?.name ?? null, communityId }
  }
  return channel && { id, type: channel.type, name: channel.name, parentId: null, communityId: channel.communityId }
}

/**
 * Null both for a place that is unknown and for one where nothing has been written.
 */
export const lastMessageOf = (world: World, id: Snowflake) =>
  world.conversations.get(id)?.lastMessageId ??
  world.threads.get(id)?.lastMessageId ??
  world.channels.get(id)?.lastMessageId ??
  null

/** Messages that a person has not read, newest first. */
export function unreadMessages(world: World, account: Account, id: Snowflake): MessageState[] {
  // A place that was never opened has no read state. '0' lies below every real identifier, so all
  // its messages count as unread.
  const readUpTo = account.readStates.get(id)?.lastReadMessageId ?? '0'
  const unread: MessageState[] = []
  // Walks back from the newest message and stops at the first one already read: with messages 5, 7
  // and 9 read up to 7, the result holds just 9. This relies on `messagesOf` giving them oldest
  // first. `toReversed` makes a copy, so that the stored order is not turned round.
  for (const message of world.messagesOf(id).toReversed()) {
    if (compareIdStrings(message.id, readUpTo) <= 0) break
    unread.push(message)
  }
  return unread
}

/**
 * `all` counts every unread notification whatever its tab, so it can exceed the sum of the four
 * tabs if one belongs to none of them.
 */
export const notificationCounts = (account: Account) => {
  const unread = account.notifications.filter((notification) => !notification.readAt)
  const of = (tab: string) => unread.filter((notification) => notification.tab === tab).length
  return {
    all: unread.length,
    mentions: of('mentions'),
    replies: of('replies'),
    events: of('events'),
    system: of('system'),
  }
}

export const railOf = (account: Account) => ({
  order: account.settings.communityOrder,
  folders: account.settings.communityFolders,
})

/** The call with everybody who is in its room now. */
export const callView = (world: World, call: PrivateCall): PrivateCall => ({
  ...call,
  voiceStates: [...world.voice.values()].filter((state) => state.channelId === call.channelId),
})

/** The people whose presence a session gets, besides the members of its communities. */
export function acquaintances(world: World, userId: Snowflake): Set<Snowflake> {
  // Each conversation lists the user as well, which is why they are deleted from the set below.
  // `readyPayload` relies on this: it puts the user's own presence in front and would otherwise
  // send it twice.
  const partners = world.conversationsOf(userId).flatMap((conversation) => conversation.memberIds)
  const known = new Set([...world.friendIds(userId), ...partners])
  known.delete(userId)
  return known
}

export function readyPayload(world: World, account: Account, sessionId: string, isOnline: IsOnline): ReadyPayload {
  const me = account.user.id
  const order = account.settings.communityOrder
  // Communities that the person has not arranged share the place behind the last arranged one, and
  // since sorting is stable they keep their order among themselves. With the order B, A and the
  // communities A, B, C, the result is B, A, C.
  const place = (id: Snowflake) => (order.includes(id) ? order.indexOf(id) : order.length)
  const communities = world.communitiesOf(me).sort((a, b) => place(a.id) - place(b.id))
  // A closed conversation is missing from the list, but its members still count as acquaintances,
  // because `acquaintances` looks at all conversations.
  const conversations = world
    .conversationsOf(me)
    .filter((conversation) => !account.closedConversations.has(conversation.id))
  // Voice states refer to people by identifier, so everybody in voice is added to `users`, even
  // strangers. Their presence is not sent; `presences` stays with the user and their
  // acquaintances.
  const voiceUsers = new Set([...world.voice.values()].map((state) => state.userId))
  const known = acquaintances(world, me)
  return {
    sessionId,
    user: ownUserView(account),
    settings: account.settings,
    users: [...new Set([...known, ...voiceUsers])].map((id) => userView(world, id)),
    relationships: [...account.relations.keys()].flatMap((id) => relationshipView(world, me, id) ?? []),
    presences: [me, ...known].map((id) => presenceView(world, id, isOnline)),
    privateChannels: conversations.map((conversation) => conversationView(world, conversation, me)),
    communities: communities.map((community) => communityView(world, community, me, isOnline)),
    readStates: [...account.readStates.values()].filter((state) => findPlace(world, state.channelId, me)),
    notificationSettings: [...account.notificationSettings.values()],
    unreadNotifications: notificationCounts(account).all,
    calls: [...world.calls.values()]
      .filter((call) => world.conversations.get(call.channelId)?.memberIds.includes(me))
      .map((call) => callView(world, call)),
  }
}

/**
 * The order here is the order of the badges in a profile. Each name must also be a key of
 * `UserFlags`, because `profileView` tests the bit of that name.
 */
const BADGES = ['STAFF', 'VERIFIED', 'VERIFIED_DEV', 'CREATOR', 'EARLY_MEMBER', 'MODERATOR_PROGRAM', 'BOT'] as const

/**
 * The position comes from the place in the array and is written last, so it would override one
 * stored with the picture.
 */
export const galleryView = ({ gallery }: Account) => gallery.map((picture, position) => ({ ...picture, position }))

export function profileView(
  world: World,
  viewer: Account,
  userId: Snowflake,
  communityId: string | undefined,
  isOnline: IsOnline,
) {
  const user = userView(world, userId)
  const account = world.accounts.get(userId)
  // Without an account, the profile is still complete: the user comes from the fallback of
  // `userView`, and the remaining fields become empty or null.
  const { pronouns, bio, tags = [], createdAt } = account?.user ?? {}
  const flags = user.flags ?? 0
  const shared = world.sharedCommunities(viewer.user.id, userId)
  // Starts from the friends of the person shown and keeps those who are also friends of the
  // viewer. Others are not sent, nor is their number.
  const friends = world.friendIds(userId).filter((id) => world.friends(viewer.user.id, id))
  const membership = (community: CommunityState) => {
    const member = community.members.get(userId)
    return member && { communityId: community.id, joinedAt: member.joinedAt, nickname: member.nickname }
  }
  // Looked up among the shared communities only. Asking with the identifier of any other community
  // gives `member: null`, so the viewer cannot find out this way who belongs to a community they
  // are not in.
  const asked = shared.find((community) => community.id === communityId)
  return {
    user: { ...user, deactivated: Boolean(account?.deactivatedAt) },
    pronouns: pronouns ?? '',
    bio: bio ?? '',
    tags,
    accentColor: user.accentColor ?? null,
    customStatus: account?.customStatus ?? null,
    createdAt,
    badges: BADGES.filter((name) => flags & UserFlags[name]),
    cosmetics: account?.cosmetics ?? null,
    connections: [...(account?.connections ?? [])]
      .filter(([, connection]) => connection.showOnProfile)
      .map(([provider, { handle, url, verified }]) => ({ provider, handle, url, verified })),
    gallery: account ? galleryView(account) : [],
    mutualFriends: friends.map((id) => userView(world, id)),
    mutualFriendsCount: friends.length,
    mutualCommunities: shared.map(({ id, name, iconUrl, iconArt }) => ({ id, name, iconUrl, iconArt })),
    mutualMemberships: shared.map(membership),
    member: asked ? { ...membership(asked), roleIds: asked.members.get(userId)?.roleIds ?? [] } : null,
    relationship: viewer.relations.get(userId)?.type ?? null,
    note: viewer.notes.get(userId) ?? null,
    presence: presenceView(world, userId, isOnline),
  }
}
