/** What the notification centre of a sample person holds: the messages that called them, and news of every other kind. */

import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import type { UserNotification } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { messageContext } from './posting'
import type { Account, CommunityState, World } from './state'
import { communityBrief, userView } from './views'

type News = Pick<UserNotification, 'type' | 'tab'> & Partial<UserNotification> & { ago: number; isRead?: boolean }

export function writeNotifications(world: World, account: Account, start: number) {
  const news = [...otherNews(world, account), ...callingMessages(world, account, start)]
  account.notifications = news
    .map(({ ago, isRead = false, ...fields }) => {
      const at = start - ago
      const readAt = isRead ? world.iso(at + 10 * MINUTE_MS) : null
      return { id: world.newId(at), extra: {}, createdAt: world.iso(at), readAt, ...fields }
    })
    .sort((a, b) => compareIdStrings(a.id, b.id))
}

/** Mentions and replies. Those in conversations that have been read since count as read. */
function callingMessages(world: World, account: Account, start: number): News[] {
  const me = account.user.id
  const calling = [...world.messages.values()].flat().filter((message) => message.notified.includes(me))
  return calling.map((message) => {
    const isMention = message.mentions.includes(me)
    const readUpTo = account.readStates.get(message.channelId)?.lastReadMessageId ?? '0'
    return {
      ago: start - Date.parse(message.createdAt),
      type: isMention ? 'MENTION' : 'REPLY',
      tab: isMention ? 'mentions' : 'replies',
      ...messageContext(world, message, me),
      extra: { reason: isMention ? 'user' : 'reply' },
      isRead: compareIdStrings(message.id, readUpTo) <= 0,
    }
  })
}

function otherNews(world: World, account: Account): News[] {
  const person = (username: string) => userView(world, world.accountByName(username)?.user.id ?? '')
  const community = (name: string) => [...world.communities.values()].find((one) => one.name === name)!
  const event = (name: string) => {
    const { id, location, channelId, communityId } = [...world.events.values()].find((one) => one.name === name)!
    const channel = world.channels.get(channelId ?? '')
    return {
      event: { id, name, location },
      channel: channel && { id: channel.id, type: channel.type, name: channel.name },
      community: communityBrief(world.communities.get(communityId)!),
    }
  }
  const runners = community('Gece Koşucuları')
  const coffee = community('Kod Kahvesi')
  return [
    { ago: 30 * MINUTE_MS, type: 'EVENT_STARTING', tab: 'events', ...event('Akşam Lobisi'), extra: { phase: 'start' } },
    {
      ago: 5 * HOUR_MS,
      type: 'COMMUNITY_INVITE',
      tab: 'system',
      actor: person('emre'),
      community: communityBrief(runners),
      extra: { inviteCode: inviteTo(world, runners) },
    },
    {
      ago: 20 * MINUTE_MS,
      isRead: true,
      type: 'CINEMA',
      tab: 'system',
      actor: person('elif'),
      extra: { kind: 'nudge', salonId: [...world.salons.keys()][0] },
    },
    { ago: DAY_MS, type: 'FRIEND_REQUEST', tab: 'system', actor: person('irem') },
    { ago: 1.2 * DAY_MS, isRead: true, type: 'EVENT_CREATED', tab: 'events', ...event('Kahve Buluşması') },
    {
      ago: 2 * DAY_MS,
      isRead: true,
      type: 'DM',
      tab: 'system',
      extra: { count: 3, from: ['Baran Çelik', { displayName: 'Zeynep Öztürk' }] },
    },
    {
      ago: 3 * DAY_MS,
      isRead: true,
      type: 'SYSTEM',
      tab: 'system',
      extra: {
        title: 'Sessiz saatler geldi',
        body: 'Geceleri rahatsız edilmemek için saatlerini seç.',
        url: '/settings/notifications',
      },
    },
    {
      ago: 4 * DAY_MS,
      isRead: true,
      type: 'REPORT_RESOLVED',
      tab: 'system',
      community: communityBrief(coffee),
      extra: { body: 'Mesaj kaldırıldı. Haber verdiğin için teşekkürler.' },
    },
    { ago: 20 * DAY_MS, isRead: true, type: 'FRIEND_ACCEPTED', tab: 'system', actor: person('zeynep') },
    ...rolesOf(world, account),
  ]
}

function inviteTo(world: World, community: CommunityState): string {
  const code = 'gecekosusu'
  world.invites.set(code, {
    code,
    channelId: world.channelsOf(community.id).find(({ type }) => type === 'TEXT')?.id ?? '',
    communityId: community.id,
    inviterId: community.ownerId,
    maxAgeSec: 0,
    maxUses: 0,
    temporary: false,
    uses: 0,
    createdAt: community.createdAt,
    expiresAt: null,
  })
  return code
}

function rolesOf(world: World, account: Account): News[] {
  return world.communitiesOf(account.user.id).flatMap((community) => {
    const [roleId] = community.members.get(account.user.id)?.roleIds ?? []
    const roleName = community.roles.get(roleId ?? '')?.name
    if (!roleName) return []
    const fields = { community: communityBrief(community), extra: { roleName } }
    return [{ ago: 40 * DAY_MS, isRead: true, type: 'ROLE_GRANTED', tab: 'system', ...fields }]
  })
}
