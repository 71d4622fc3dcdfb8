/** Where each kind of notification leads, and the icon that marks it. */

import type { NotificationType, UserNotification } from '@kelva/contract/records'
import type { IconName } from '@kelva/ui'
import { threadPath } from '../communities/threadPath'
import { isInAppPath } from '../routes/inAppPath'

/**
 * Null means that the notification leads nowhere.
 */
type Route = (notification: UserNotification) => string | null

/** A text as a part of an address. What cannot be one, such as "..", counts as absent. */
function segment(value: unknown): string | null {
  // The pattern refuses '', '.' and '..', since URL parsing would resolve dot segments and change
  // the path. A lone surrogate is refused because `encodeURIComponent` throws on it. Everything
  // else is encoded: 'a/b?c' becomes 'a%2Fb%3Fc' and stays one segment.
  const isUsable = typeof value === 'string' && !/^\.{0,2}$/.test(value) && value.isWellFormed()
  return isUsable ? encodeURIComponent(value) : null
}

/**
 * Accepts strings only: '12' passes, while the number 12 and '4x' give null.
 */
const digits = (value: unknown) => (typeof value === 'string' && /^\d+$/.test(value) ? value : null)

const communityRoute: Route = ({ community }) => (community ? `/c/${community.id}` : null)

/**
 * Without a community the channel is opened as a conversation, and the message is left out of the
 * path.
 */
const messageRoute: Route = ({ community, channel, message }) => {
  if (!channel) return null
  if (!community) return `/messages/${channel.id}`
  const isThread = channel.type === 'THREAD_PUBLIC' || channel.type === 'THREAD_PRIVATE'
  // A thread opens under its parent channel, also without the message. With a null `parentId` it
  // falls through and is addressed like a channel, as in `/c/5/8/9`.
  if (isThread && channel.parentId) return threadPath(community.id, channel.parentId, channel.id)
  return `/c/${community.id}/${channel.id}${message ? `/${message.id}` : ''}`
}

/**
 * Falls back to the friends list when the actor is missing or the name cannot be a segment.
 */
const acceptedRoute: Route = ({ actor }) => {
  const username = segment(actor?.username)
  return username ? `/u/${username}` : '/friends'
}

const inviteRoute: Route = (notification) => {
  const code = segment(notification.extra.inviteCode)
  // An unusable code leads to the community, or to null when there is none either.
  return code ? `/invite/${code}` : communityRoute(notification)
}

const eventRoute: Route = ({ community, event }) =>
  community && event ? `/c/${community.id}/events/${event.id}` : '/events'

const boardRoute: Route = ({ community, extra }) => {
  const boardId = segment(extra.boardId)
  const cardId = segment(extra.cardId)
  // The board is required, but a missing card only drops the query.
  return community && boardId ? `/c/${community.id}/boards/${boardId}${cardId ? `?card=${cardId}` : ''}` : null
}

/**
 * The recording is optional: without its id the path still opens the channel.
 */
const recordingRoute: Route = ({ community, channel, extra }) => {
  const recordingId = segment(extra.recordingId)
  return community && channel
    ? `/c/${community.id}/${channel.id}${recordingId ? `?recording=${recordingId}` : ''}`
    : null
}

const orderRoute: Route = ({ extra }) => {
  const orderId = digits(extra.orderId)
  return orderId ? `/market/orders/${orderId}` : '/market'
}

const salonRoute: Route = ({ extra }) => {
  const salonId = digits(extra.salonId)
  // Unlike an order, which falls back to `/market`, a salon without a valid id leads nowhere.
  return salonId && `/cinema/${salonId}`
}

const arenaRoute: Route = ({ extra }) => {
  const room = digits(extra.sessionId)
  const conversation = digits(extra.channelId)
  // The kind counts only together with its own id. 'squad_formed' with channel '7' and session '4'
  // opens `/messages/7`; without a valid channel it would open `/arena/team/4`.
  if (extra.kind === 'rating_pending' && room) return `/arena?rate=${room}`
  if (extra.kind === 'squad_formed' && conversation) return `/messages/${conversation}`
  return room ? `/arena/team/${room}` : '/arena'
}

/**
 * The server supplies the whole path here, so `isInAppPath` has to accept it before it is used;
 * otherwise the result is null.
 */
const announcementRoute: Route = ({ extra }) =>
  typeof extra.url === 'string' && isInAppPath(extra.url) ? extra.url : null

/**
 * The Record type demands an entry for each NotificationType, so a new type in the contract does
 * not compile until it has an icon and a route.
 */
const KINDS: Readonly<Record<NotificationType, { icon: IconName; route: Route }>> = {
  MENTION: { icon: 'mention', route: messageRoute },
  REPLY: { icon: 'reply', route: messageRoute },
  FRIEND_REQUEST: { icon: 'friends', route: () => '/friends?tab=pending' },
  FRIEND_ACCEPTED: { icon: 'friends', route: acceptedRoute },
  COMMUNITY_INVITE: { icon: 'invite', route: inviteRoute },
  EVENT_STARTING: { icon: 'calendar', route: eventRoute },
  EVENT_CREATED: { icon: 'calendar', route: eventRoute },
  ROLE_GRANTED: { icon: 'roles', route: communityRoute },
  REPORT_RESOLVED: { icon: 'shield', route: communityRoute },
  DM: { icon: 'messages', route: () => '/messages' },
  BOARD_ASSIGNED: { icon: 'grid', route: boardRoute },
  BOARD_COMMENT: { icon: 'grid', route: boardRoute },
  BOARD_DUE: { icon: 'clock', route: boardRoute },
  RECORDING_READY: { icon: 'voice', route: recordingRoute },
  RECORDING_FAILED: { icon: 'voice', route: recordingRoute },
  ZEL_EXPIRING: { icon: 'clock', route: () => '/market' },
  ZEL_CLAWBACK: { icon: 'info', route: () => '/market' },
  MARKET_ORDER: { icon: 'gift', route: orderRoute },
  CINEMA: { icon: 'film', route: salonRoute },
  ARENA: { icon: 'gamepad', route: arenaRoute },
  SYSTEM: { icon: 'info', route: announcementRoute },
}

/** The server may send kinds that this build does not know. */
const findKind = (type: string) => (Object.hasOwn(KINDS, type) ? KINDS[type as NotificationType] : undefined)

/** The in-app path that the notification opens; null when it leads nowhere. A build may lack the page. */
export function notificationRoute(notification: UserNotification): string | null {
  // The routes read fields of `extra` directly and would throw on null, so an empty object takes
  // its place. With it, ARENA still leads to `/arena`. An unknown type gives null.
  return findKind(notification.type)?.route({ ...notification, extra: notification.extra ?? {} }) ?? null
}

/**
 * Needs only the type; an unknown one gets 'info'.
 */
export function notificationIcon({ type }: Pick<UserNotification, 'type'>): IconName {
  return findKind(type)?.icon ?? 'info'
}
