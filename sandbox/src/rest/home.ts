/** The home page: who is there, what is new and what comes next, read from the world as it is now. */

import { HOUR_MS } from '@kelva/contract/durations'
import type {
  HomeActiveItem,
  HomeConversation,
  HomeData,
  HomeFeedItem,
  HomeRecentCommunity,
} from '@kelva/contract/home'
import type { Snowflake, UserNotification, VoiceState } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { type Family, me } from '../http'
import type { Platform } from '../platform'
import { findPlace, seesEvent } from '../rights'
import type { Account, CommunityState, MessageState, ThreadState } from '../state'
import {
  communitySummary,
  conversationView,
  eventView,
  lastMessageOf,
  notificationCounts,
  presenceView,
  previewedChannels,
  shownText,
  unreadMessages,
  userView,
  visibleChannels,
} from '../views'

/**
 * Builds the whole home page anew for each request and changes nothing in the world. `homeOf`
 * gathers friends, communities and events once and passes them to the helpers for conversations,
 * current activity, the feed and recent communities. Each helper narrows the world to what this
 * person may see, sorts it and leaves out what doesn't apply. Cutting to the shown number comes
 * last, after sorting, so that the limits drop the least relevant entries.
 */
const FEED_AGE_MS = 7 * 24 * HOUR_MS
const SHOWN_PEOPLE = 4
const CONVERSATIONS = 6
const SUGGESTIONS = 6
const FEED_ITEMS = 12
const RECENT_COMMUNITIES = 5
/** What one can join or watch comes before what one can only talk about. */
const ACTIVE_ORDER = ['streaming', 'voice', 'event', 'playing']

export const home: Family = (app, platform) => {
  app.get('/users/@me/home', (c) => c.json(homeOf(platform, me(c))))
}

function homeOf(platform: Platform, account: Account): HomeData {
  const { world, isOnline } = platform
  const { id: userId, displayName } = account.user
  const relations = [...account.relations.values()]
  const friends = world.friendIds(userId)
  // Used three times: for the list, for its count and as the source of current activity.
  const online = friends
    .map((id) => ({ user: userView(world, id), presence: presenceView(world, id, isOnline) }))
    .filter(({ presence }) => presence.status !== 'offline')
  const communities = world.communitiesOf(userId)
  // Kept uncut, because the summary counts unread conversations beyond the few that are shown.
  const conversations = conversationsOf(platform, account)
  // Active events stay in for today's count; the list of upcoming ones drops them again below.
  const events = [...world.events.values()]
    .filter((event) => ['SCHEDULED', 'ACTIVE'].includes(event.status) && seesEvent(world, event, userId))
    .sort((a, b) => Date.parse(a.startsAt) - Date.parse(b.startsAt) || compareIdStrings(a.id, b.id))
  // The day is the one in the person's own time zone: 22:30 UTC on the 1st is already the 2nd in
  // Istanbul. The `en-CA` form includes the year, so equal text means the same date.
  const day = (time: number) => new Date(time).toLocaleDateString('en-CA', { timeZone: account.settings.timezone })
  // Suggestions rank by how many friends are members, then by size, and the friend count is
  // dropped once sorted. `noFriends` looks at all friends, so it stays false when they are merely
  // offline.
  return {
    greeting: { name: displayName },
    summary: {
      mentions: notificationCounts(account).mentions,
      eventsToday: events.filter((event) => day(Date.parse(event.startsAt)) === day(platform.now())).length,
      unreadDms: conversations.filter(({ community, unreadCount }) => !community && unreadCount > 0).length,
      pendingFriendRequests: relations.filter(({ type }) => type === 'PENDING_IN').length,
    },
    state: { noFriends: friends.length === 0, noCommunities: communities.length === 0 },
    onlineFriends: online,
    friendsOnlineCount: online.length,
    conversations: conversations.slice(0, CONVERSATIONS),
    active: activeNow(platform, account, online),
    upcomingEvents: events
      .filter((event) => event.status === 'SCHEDULED')
      .map((event) => eventView(world, event, userId)),
    suggestedCommunities: [...world.communities.values()]
      .filter((community) => community.discoverable && !community.members.has(userId))
      .map((community) => ({
        summary: communitySummary(world, community, isOnline),
        friends: friends.filter((id) => community.members.has(id)).length,
      }))
      .sort((a, b) => b.friends - a.friends || b.summary.memberCount - a.summary.memberCount)
      .slice(0, SUGGESTIONS)
      .map(({ summary }) => summary),
    feed: feedOf(platform, account, friends),
    recentCommunities: communities
      .map((community) => recentCommunity(platform, account, community))
      .sort((a, b) => compareIdStrings(b.lastMessageId, a.lastMessageId))
      .slice(0, RECENT_COMMUNITIES)
      .map(({ recent }) => recent),
  }
}

/**
 * A name stored on the message wins over the account's present one; with neither name nor author
 * the result is empty.
 */
const authorName = (platform: Platform, message: MessageState) =>
  message.authorName ?? (message.authorId ? userView(platform.world, message.authorId).displayName : '')

/**
 * System messages are skipped, so a preview shows what somebody actually wrote.
 */
const lastWritten = (platform: Platform, placeId: Snowflake) =>
  platform.world.messagesOf(placeId).findLast((message) => !message.type.startsWith('SYSTEM_'))

/** Every conversation, and of channels and followed threads those with something unread; the latest first. */
function conversationsOf(platform: Platform, account: Account): HomeConversation[] {
  const { world } = platform
  const { id: userId } = account.user
  // A place without settings counts as not muted.
  const isMuted = (id: Snowflake) => account.notificationSettings.get(id)?.muted ?? false
  const about = (placeId: Snowflake) => {
    const message = lastWritten(platform, placeId)
    return {
      unreadCount: unreadMessages(world, account, placeId).length,
      lastMessage: message
        ? { authorName: authorName(platform, message), text: shownText(message), createdAt: message.createdAt }
        : null,
    }
  }

  // These stay listed even when everything is read; only those that have no message yet or were
  // closed are left out.
  const direct = world
    .conversationsOf(userId)
    .filter(({ id, lastMessageId }) => lastMessageId && !account.closedConversations.has(id))
    .map((conversation): HomeConversation => {
      const { id, type, name, recipients } = conversationView(world, conversation, userId)
      // A conversation without a name is titled with the names of its recipients.
      const title = name || recipients.map((user) => user.displayName).join(', ')
      const kind = type === 'DM' ? 'dm' : 'group_dm'
      return { kind, channel: { id, name: title }, recipients, title, ...about(id) }
    })
  const shared = world.communitiesOf(userId).flatMap((community): HomeConversation[] => {
    // A muted community hides all its channels and threads, whatever their own settings say.
    if (isMuted(community.id)) return []
    const summary = communitySummary(world, community, platform.isOnline)
    const channels = previewedChannels(world, community.id, userId)
    // Being a member of the thread is not enough: the person must still be able to find it, and
    // its parent must be among the previewed channels.
    const threads = [...world.threads.values()].filter(
      (thread: ThreadState) =>
        thread.members.has(userId) &&
        findPlace(world, thread.id, userId) &&
        channels.some(({ id }) => id === thread.parentId),
    )
    // Muted places go before the mapping, which searches the messages of each place; unread ones
    // can only be picked after it, once the count exists.
    return [...channels.filter(({ type }) => type === 'TEXT'), ...threads]
      .filter(({ id }) => !isMuted(id))
      .map(({ id, name, type, parentId }) => ({
        kind: type.startsWith('THREAD') ? 'thread' : 'channel',
        channel: { id, name, parentId },
        community: summary,
        recipients: [],
        title: community.name,
        ...about(id),
      }))
      .filter(({ unreadCount }) => unreadCount > 0)
  })
  // A place without any message gets '0', which sorts below real ids and so comes last.
  const place = ({ channel }: HomeConversation) => lastMessageOf(world, channel.id) ?? '0'
  return [...direct, ...shared].sort((a, b) => compareIdStrings(place(b), place(a)))
}

/** The room that somebody sits in, for those who may see it. */
function voiceRoom(platform: Platform, state: VoiceState | undefined, viewerId: Snowflake): HomeActiveItem['voice'] {
  const { world } = platform
  // The viewer's rights decide here, not those of the person in the room.
  const place = state && findPlace(world, state.channelId, viewerId)
  // A call outside any community gives null as well, so it never shows up as a room.
  if (!place?.channel || !place.community) return null
  const states = [...world.voice.values()].filter((one) => one.channelId === place.id)
  // The count covers everybody while the list is cut: six people in a room give a count of 6 and
  // four faces.
  return {
    channel: { id: place.id, name: place.channel.name },
    community: { id: place.community.id, name: place.community.name },
    participantCount: states.length,
    participants: states.slice(0, SHOWN_PEOPLE).map((one) => userView(world, one.userId)),
  }
}

/** What friends do right now, and events that are going on. A room shows once, with the first friend in it. */
function activeNow(platform: Platform, account: Account, online: HomeData['onlineFriends']): HomeActiveItem[] {
  const { world } = platform
  const { id: userId } = account.user
  // Remembers rooms already shown as a voice item; the first friend in the online list claims the
  // room.
  const rooms = new Set<Snowflake>()
  const ofFriends = online.flatMap(({ user, presence }): HomeActiveItem[] => {
    const state = world.voice.get(user.id)
    const voice = voiceRoom(platform, state, userId)
    const [first] = presence.activities
    const streaming = presence.activities.find(({ type }) => type === 'streaming')
    // A stream counts if the presence says so, or if the friend streams in a room the viewer may
    // see. This comes before the check on rooms, so a streaming friend gets an item even when the
    // room is already listed.
    if (streaming || (voice && state?.selfStream)) {
      const since = state?.streamStartedAt ?? streaming?.startedAt
      return [{ kind: 'streaming', user, presence, activity: streaming ?? first, since, voice }]
    }
    const playing = presence.activities.find(({ type }) => type === 'playing')
    // A friend who plays while in a room is shown as playing, with the room attached, and leaves
    // it free for the next friend to claim.
    if (voice && !playing && !rooms.has(voice.channel.id)) {
      rooms.add(voice.channel.id)
      return [{ kind: 'voice', user, presence, activity: first, since: state?.joinedAt, voice }]
    }
    // Also reached by friends whose room is taken. With an activity they still get an item of
    // their own; without one they are left out.
    const activity = playing ?? first
    if (!activity) return []
    return [{ kind: activity.type, user, presence, activity, since: activity.startedAt, voice }]
  })
  const events = [...world.events.values()]
    .filter((event) => event.status === 'ACTIVE' && seesEvent(world, event, userId))
    .map(
      (event): HomeActiveItem => ({
        kind: 'event',
        event: eventView(world, event, userId),
        since: event.startedAt,
      }),
    )
  // Position 0 becomes 1 and so on. A kind not in the list gives -1 + 1 = 0, which is falsy, so it
  // becomes 5 and goes last. Sorting is stable, so friends of the same kind keep their order.
  const order = ({ kind }: HomeActiveItem) => ACTIVE_ORDER.indexOf(kind) + 1 || ACTIVE_ORDER.length + 1
  return [...ofFriends, ...events].sort((a, b) => order(a) - order(b))
}

/**
 * Notification types not named here never reach the feed.
 */
const NOTIFIED_KINDS: Record<string, string> = {
  MENTION: 'mention',
  REPLY: 'reply',
  COMMUNITY_INVITE: 'invite',
  FRIEND_ACCEPTED: 'friend_accepted',
}

/** What friends have been up to, and what concerns the person; the latest first. */
function feedOf(platform: Platform, account: Account, friends: Snowflake[]): HomeFeedItem[] {
  const { world } = platform
  const { id: userId } = account.user
  const now = platform.now()
  const summaryOf = (community: CommunityState | null | undefined) =>
    community ? communitySummary(world, community, platform.isOnline) : null

  const inVoice = friends.flatMap((friendId): HomeFeedItem[] => {
    const state = world.voice.get(friendId)
    const place = state && findPlace(world, state.channelId, userId)
    // Friends outside voice, or in a place the viewer can't find, add nothing.
    if (!state || !place?.channel) return []
    const { id, type, parentId, name } = place.channel
    const shared = {
      actor: userView(world, friendId),
      community: summaryOf(place.community),
      channel: { id, type, parentId, name },
    }
    // The id is made from the friend's, so the item keeps the same one each time the page is
    // loaded.
    const joined = { id: `voice:${friendId}`, kind: 'voice_join', at: state.joinedAt, ...shared }
    if (!state.selfStream) return [joined]
    const { activities } = presenceView(world, friendId, platform.isOnline)
    const detail = activities.find((activity) => activity.type === 'streaming')?.name ?? null
    // Without a recorded stream start, the time of joining stands in.
    const at = state.streamStartedAt ?? state.joinedAt
    return [joined, { id: `stream:${friendId}`, kind: 'stream_start', at, detail, ...shared }]
  })

  // A community that is neither discoverable nor shared with the viewer is left out, so a friend's
  // membership there isn't given away.
  const joinedCommunities = [...world.communities.values()]
    .filter((community) => community.discoverable || community.members.has(userId))
    .flatMap((community) =>
      friends.flatMap((friendId): HomeFeedItem[] => {
        const member = community.members.get(friendId)
        // An owner is in the member list too, but that is not reported as joining.
        if (!member || community.ownerId === friendId) return []
        const actor = userView(world, friendId)
        const id = `join:${community.id}:${friendId}`
        return [{ id, kind: 'community_join', actor, community: summaryOf(community), at: member.joinedAt }]
      }),
    )

  const told = account.notifications.flatMap((notification: UserNotification): HomeFeedItem[] => {
    const kind = NOTIFIED_KINDS[notification.type]
    const { id, actor, community, channel, createdAt: at } = notification
    // Notifications from blocked people are dropped, while those without an actor pass.
    if (!kind || (actor && account.relations.get(actor.id)?.type === 'BLOCKED')) return []
    // The community is looked up afresh, so one that no longer exists becomes null even though the
    // notification still names it.
    return [
      {
        id,
        kind,
        actor,
        at,
        community: community ? summaryOf(world.communities.get(community.id)) : null,
        channel: channel ? { ...channel, parentId: channel.parentId ?? null } : null,
      },
    ]
  })

  const events = [...world.events.values()].flatMap((event): HomeFeedItem[] => {
    // Rounded up, so 90 seconds ahead reads as 2 minutes and the last 30 seconds as 1. A start
    // that is now or past gives 0 or less and no longer counts as soon.
    const minutes = Math.ceil((Date.parse(event.startsAt) - now) / 60_000)
    const isSoon = event.status === 'SCHEDULED' && minutes > 0 && minutes <= 60
    if ((event.status !== 'ACTIVE' && !isSoon) || !seesEvent(world, event, userId)) return []
    const community = summaryOf(world.communities.get(event.communityId))
    const about = { community, event: { id: event.id, name: event.name } }
    // Dated with the present moment, since the start lies ahead; this also brings it to the top of
    // the feed.
    if (isSoon) return [{ id: `soon:${event.id}`, kind: 'event_starting', minutes, at: world.iso(), ...about }]
    return [{ id: `live:${event.id}`, kind: 'event_live', at: event.startedAt ?? event.startsAt, ...about }]
  })

  // Old entries go first, so a friend who joined a community more than a week ago takes no place
  // among the twelve.
  return [...inVoice, ...joinedCommunities, ...told, ...events]
    .filter(({ at }) => now - Date.parse(at) < FEED_AGE_MS)
    .sort((a, b) => Date.parse(b.at) - Date.parse(a.at))
    .slice(0, FEED_ITEMS)
}

function recentCommunity(platform: Platform, account: Account, community: CommunityState) {
  const { world } = platform
  const { id: userId } = account.user
  // Rooms are looked for in all visible channels, messages only in the previewed ones.
  const channels = visibleChannels(world, community.id, userId)
  const written = previewedChannels(world, community.id, userId).filter(
    ({ type }) => type === 'TEXT' || type === 'ANNOUNCEMENT',
  )
  // The busiest channel comes first, which lets `find` below pick the top one of a type. With 8
  // unread announcements and 3 unread texts, `topUnread` is the text channel with 3 and
  // `newAnnouncement` is true.
  const counted = written
    .map((channel) => ({ channel, count: unreadMessages(world, account, channel.id).length }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count)
  // Empty rooms are dropped, so the first entry is the fullest, or undefined when nobody is in
  // voice.
  const rooms = channels
    .map((channel) => ({
      channel,
      count: [...world.voice.values()].filter((state) => state.channelId === channel.id).length,
    }))
    .filter(({ count }) => count > 0)
    .sort((a, b) => b.count - a.count)
  // Takes the newest message by id across the channels. Channels with nothing written vanish in
  // the flattening, and if none is left the result stays null.
  const latest = written
    .flatMap((channel) => lastWritten(platform, channel.id) ?? [])
    .reduce<MessageState | null>((a, b) => (a && compareIdStrings(a.id, b.id) > 0 ? a : b), null)
  const named = (entry: (typeof counted)[number] | undefined) =>
    entry ? { channel: { name: entry.channel.name }, count: entry.count } : null
  // Mentions are summed over all written channels, with 0 for a channel that has no read state
  // yet.
  const recent: HomeRecentCommunity = {
    community: communitySummary(world, community, platform.isOnline),
    voice: named(rooms[0]),
    topUnread: named(counted.find(({ channel }) => channel.type === 'TEXT')),
    newAnnouncement: counted.some(({ channel }) => channel.type === 'ANNOUNCEMENT'),
    latest: latest ? { authorName: authorName(platform, latest), text: shownText(latest) } : null,
    unread: counted.length > 0,
    mentionCount: written.reduce((sum, { id }) => sum + (account.readStates.get(id)?.mentionCount ?? 0), 0),
  }
  // The id is only there for sorting in `homeOf`; '0' puts a community without messages behind the
  // others.
  return { recent, lastMessageId: latest?.id ?? '0' }
}
