/** Every kind of notification: its icon, its link, its text, and the line that names the place. */

import type { LocaleCode, NotificationType, UserNotification } from '@kelva/contract/records'
import { joinFacts } from '@kelva/shared/writingDirection'
import type { IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import type texts from '../../../../../locales/tr/notifications.json'
import { threadPath } from '../../core/communities/threadPath'
import { isInAppPath } from '../../core/routes/inAppPath'
import { localeTag } from '../../core/texts/format'
import { TaggedText } from '../../core/texts/TaggedText'
import { DEFAULT_MINUTES_TO_EVENT } from './systemContent'

const BOLD = { b: <b /> }
const DEFAULT_MINUTES_WATCHED = 60

type Extra = UserNotification['extra']
/**
 * i18next picks the plural suffix from the count, so "X_one" and "X_other" are both named "X"
 * here.
 */
type WithoutPlural<Key> = Key extends `${infer Name}_${'one' | 'other'}` ? Name : Key
type ItemText = WithoutPlural<keyof (typeof texts)['item']>

/**
 * One row of the table below. Its functions must cope with absent records and with values of an
 * unexpected type in extra.
 */
interface Kind {
  icon: IconName
  /** The in-app path that it opens; null when there is none. */
  route: (notification: UserNotification) => string | null
  /**
   * Either a fixed key or one chosen from extra. The type admits only keys that exist in the
   * Turkish texts.
   */
  title: ItemText | ((extra: Extra) => ItemText)
  /** The number in the title. */
  count?: (extra: Extra) => number
  /** The server may send a title of its own. */
  hasOwnTitle?: boolean
  isBold?: boolean
  place?: (notification: UserNotification, t: TFunction) => string
}

/**
 * These two narrow the loosely typed values of extra. A wrong type counts as absent and isn't
 * converted: minutes of "5" gives the default, not 5.
 */
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
const numberOf = (value: unknown, otherwise: number): number => (typeof value === 'number' ? value : otherwise)

const isInThread = ({ channel }: UserNotification) =>
  channel?.type === 'THREAD_PUBLIC' || channel?.type === 'THREAD_PRIVATE'

// ── Links ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** A text as a part of an address. Impossible ones, such as "..", count as absent. */
function segment(value: unknown): string | null {
  // The pattern refuses "", "." and "..", since encoding leaves dots alone and a browser would
  // resolve them as steps in the path. encodeURIComponent throws on a lone surrogate, hence
  // isWellFormed. "a/b?c" becomes "a%2Fb%3Fc" and stays one segment.
  const isUsable = typeof value === 'string' && !/^\.{0,2}$/.test(value) && value.isWellFormed()
  return isUsable ? encodeURIComponent(value) : null
}

/**
 * Accepts ids only as strings of digits, which need no encoding: "12" passes, while "4x" and the
 * number 12 give null.
 */
const digits = (value: unknown) => (typeof value === 'string' && /^\d+$/.test(value) ? value : null)

const communityRoute: Kind['route'] = ({ community }) => (community ? `/c/${community.id}` : null)

/**
 * Without a community the channel is a private conversation. A thread opens beside its parent, as
 * in /c/5/7/threads/8; if the parent is unknown, it is addressed like a channel, /c/5/8/9. Only
 * this last form carries the message id.
 */
const messageRoute: Kind['route'] = (notification) => {
  const { community, channel, message } = notification
  if (!channel) return null
  if (!community) return `/messages/${channel.id}`
  if (isInThread(notification) && channel.parentId) return threadPath(community.id, channel.parentId, channel.id)
  return `/c/${community.id}/${channel.id}${message ? `/${message.id}` : ''}`
}

const acceptedRoute: Kind['route'] = ({ actor }) => {
  const username = segment(actor?.username)
  return username ? `/u/${username}` : '/friends'
}

/**
 * An unusable code, such as "..", falls back to the community, and to null if that is absent too.
 */
const inviteRoute: Kind['route'] = (notification) => {
  const code = segment(notification.extra.inviteCode)
  return code ? `/invite/${code}` : communityRoute(notification)
}

const eventRoute: Kind['route'] = ({ community, event }) =>
  community && event ? `/c/${community.id}/events/${event.id}` : '/events'

/**
 * The board is required, the card optional: without a usable cardId the link still opens the
 * board.
 */
const boardRoute: Kind['route'] = ({ community, extra }) => {
  const boardId = segment(extra.boardId)
  const cardId = segment(extra.cardId)
  return community && boardId ? `/c/${community.id}/boards/${boardId}${cardId ? `?card=${cardId}` : ''}` : null
}

const recordingRoute: Kind['route'] = ({ community, channel, extra }) => {
  const recordingId = segment(extra.recordingId)
  return community && channel
    ? `/c/${community.id}/${channel.id}${recordingId ? `?recording=${recordingId}` : ''}`
    : null
}

const orderRoute: Kind['route'] = ({ extra }) => {
  const orderId = digits(extra.orderId)
  return orderId ? `/market/orders/${orderId}` : '/market'
}

/**
 * digits never gives an empty string, so the result is either a full path or null.
 */
const salonRoute: Kind['route'] = ({ extra }) => {
  const salonId = digits(extra.salonId)
  return salonId && `/cinema/${salonId}`
}

/**
 * The specific kinds come first and need their own id. With channel 7 and session 4,
 * "squad_formed" opens /messages/7; without a usable channel id it goes on to /arena/team/4, and
 * without either id to /arena.
 */
const arenaRoute: Kind['route'] = ({ extra }) => {
  const room = digits(extra.sessionId)
  const conversation = digits(extra.channelId)
  if (extra.kind === 'rating_pending' && room) return `/arena?rate=${room}`
  if (extra.kind === 'squad_formed' && conversation) return `/messages/${conversation}`
  return room ? `/arena/team/${room}` : '/arena'
}

/**
 * The url is used as it stands, so isInAppPath has to accept it first; "//other.example" starts
 * with a slash but leads to another host and gives null.
 */
const announcementRoute: Kind['route'] = ({ extra }) =>
  typeof extra.url === 'string' && isInAppPath(extra.url) ? extra.url : null

// ── Texts ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const ARENA_TITLES = [
  'ARENA_listing_request',
  'ARENA_listing_accepted',
  'ARENA_guest_invite',
  'ARENA_party_invite',
  'ARENA_widen',
  'ARENA_match_found',
  'ARENA_rating_pending',
  'ARENA_squad_invite',
  'ARENA_squad_formed',
] as const

/**
 * A Map finds only its own entries; in a plain object, a kind such as "constructor" would find an
 * inherited member.
 */
const CINEMA_TITLES: ReadonlyMap<unknown, ItemText> = new Map([
  ['event_lobby', 'CINEMA_event_lobby'],
  ['no_copy', 'CINEMA_no_copy'],
  ['intermission_suggest', 'CINEMA_intermission'],
])

/**
 * An absent or unreadable time gives an empty text instead of "Invalid Date". The day is that of
 * the device's time zone.
 */
function dayAndMonth(time: unknown, language: LocaleCode): string {
  const date = new Date(textOf(time))
  if (Number.isNaN(date.getTime())) return ''
  return date.toLocaleDateString(language === 'en' ? 'en-GB' : 'tr-TR', { day: 'numeric', month: 'long' })
}

/** All values for titles; each text uses what it needs. */
function titleValues(
  { actor, community, channel, event, extra }: UserNotification,
  t: TFunction,
  language: LocaleCode,
) {
  // An empty display name counts as missing, hence || and not ??. Names in extra take precedence
  // over those of the channel record. The amount is formatted here, so 1500 reads "1.500" in
  // Turkish.
  return {
    actor: actor?.displayName || t('item.someone'),
    community: community?.name ?? '',
    event: event?.name ?? '',
    channel: textOf(extra.channelName) || (channel?.name ?? ''),
    name: textOf(extra.salonName) || (channel?.name ?? ''),
    role: textOf(extra.roleName),
    card: textOf(extra.cardTitle),
    game: textOf(extra.gameName),
    team: textOf(extra.team),
    amount: numberOf(extra.amount, 0).toLocaleString(localeTag(language)),
    date: dayAndMonth(extra.expiresAt, language),
  }
}

/**
 * A thread whose parent has no known name is described like a channel, "#konu · Pixel", rather
 * than with a gap.
 */
const messagePlace: Kind['place'] = (notification, t) => {
  const { channel, community } = notification
  if (!channel) return ''
  if (!community) return t('context.dm')
  return isInThread(notification) && channel.parentName
    ? t('context.thread', { thread: channel.name, parent: channel.parentName, community: community.name })
    : t('context.channel', { channel: channel.name, community: community.name })
}

/**
 * The location appears only when there is no channel name: "Pixel · genel" for an event in a
 * channel, "Moda" for one that has just a location.
 */
const eventPlace: Kind['place'] = ({ community, channel, event }) =>
  joinFacts(community?.name, channel?.name || event?.location)

const boardPlace: Kind['place'] = ({ community, extra }, t) => {
  const board = textOf(extra.boardName)
  return joinFacts(community?.name, board && t('context.board', { board }))
}

/** The people in a summary, each given as a text or as a record. */
const senders: Kind['place'] = ({ extra: { from } }, t) => {
  // Entries of neither form become empty and are dropped: "Ada", a record named "Can", null and 7
  // give "Ada, Can". The optional access is needed for null.
  const names = Array.isArray(from) ? from.map((one) => textOf(one) || textOf(one?.displayName)) : []
  const list = names.filter(Boolean).join(', ')
  return list && t('context.from', { names: list })
}

const communityPlace: Kind['place'] = ({ community }) => community?.name ?? ''
const ownText: Kind['place'] = ({ extra }) => textOf(extra.body)

// ── The table ───────────────────────────────────────────────────────────────────────────────────────────────────────

const KINDS: Readonly<Record<NotificationType, Kind>> = {
  MENTION: { icon: 'mention', route: messageRoute, title: 'MENTION', place: messagePlace },
  REPLY: { icon: 'reply', route: messageRoute, title: 'REPLY', place: messagePlace },
  FRIEND_REQUEST: { icon: 'friends', route: () => '/friends?tab=pending', title: 'FRIEND_REQUEST' },
  FRIEND_ACCEPTED: { icon: 'friends', route: acceptedRoute, title: 'FRIEND_ACCEPTED' },
  COMMUNITY_INVITE: { icon: 'invite', route: inviteRoute, title: 'COMMUNITY_INVITE' },
  EVENT_STARTING: {
    icon: 'calendar',
    route: eventRoute,
    // Only "start" means that the event has begun; a missing phase gives the text with the
    // minutes.
    title: ({ phase }) => (phase === 'start' ? 'EVENT_STARTED' : 'EVENT_SOON'),
    count: ({ minutes }) => numberOf(minutes, DEFAULT_MINUTES_TO_EVENT),
    place: eventPlace,
  },
  EVENT_CREATED: { icon: 'calendar', route: eventRoute, title: 'EVENT_CREATED', place: eventPlace },
  ROLE_GRANTED: { icon: 'roles', route: communityRoute, title: 'ROLE_GRANTED' },
  REPORT_RESOLVED: {
    icon: 'shield',
    route: communityRoute,
    title: 'REPORT_RESOLVED',
    hasOwnTitle: true,
    place: ownText,
  },
  DM: {
    icon: 'messages',
    route: () => '/messages',
    title: 'DM',
    count: ({ count }) => numberOf(count, 0),
    place: senders,
  },
  BOARD_ASSIGNED: { icon: 'grid', route: boardRoute, title: 'BOARD_ASSIGNED', place: boardPlace },
  BOARD_COMMENT: { icon: 'grid', route: boardRoute, title: 'BOARD_COMMENT', place: boardPlace },
  BOARD_DUE: {
    icon: 'clock',
    route: boardRoute,
    title: ({ phase }) => (phase === 'overdue' ? 'BOARD_OVERDUE' : 'BOARD_DUE_SOON'),
    place: boardPlace,
  },
  RECORDING_READY: { icon: 'voice', route: recordingRoute, title: 'RECORDING_READY', place: communityPlace },
  RECORDING_FAILED: { icon: 'voice', route: recordingRoute, title: 'RECORDING_FAILED', place: communityPlace },
  ZEL_EXPIRING: { icon: 'clock', route: () => '/market', title: 'ZEL_EXPIRING' },
  ZEL_CLAWBACK: {
    icon: 'info',
    route: () => '/market',
    // Only listed values enter the key, because one made from an unknown kind would have no text.
    // "toString", for example, gives the staff text.
    title: ({ kind }) => `ZEL_CLAWBACK_${kind === 'invite' || kind === 'adjust' ? kind : 'staff'}`,
  },
  MARKET_ORDER: {
    icon: 'gift',
    route: orderRoute,
    // Every status other than these two, even a missing one, is told as a failure.
    title: ({ status }) => `MARKET_ORDER_${status === 'FULFILLED' || status === 'REFUNDED' ? status : 'FAILED'}`,
    isBold: true,
  },
  CINEMA: {
    icon: 'film',
    route: salonRoute,
    title: ({ kind }) => CINEMA_TITLES.get(kind) ?? 'CINEMA_nudge',
    count: ({ minutes }) => numberOf(minutes, DEFAULT_MINUTES_WATCHED),
  },
  ARENA: {
    icon: 'gamepad',
    route: arenaRoute,
    // Compared with the known titles, so an unknown or missing kind gets the general text. A new
    // kind needs an entry in ARENA_TITLES as well as its translation.
    title: ({ kind }) => ARENA_TITLES.find((title) => title === `ARENA_${kind}`) ?? 'ARENA',
  },
  SYSTEM: {
    icon: 'info',
    route: announcementRoute,
    title: 'SYSTEM',
    hasOwnTitle: true,
    isBold: true,
    place: ownText,
  },
}

/** For kinds that this build does not know. */
const UNKNOWN_KIND: Kind = { ...KINDS.SYSTEM, route: () => null, place: undefined }

/**
 * hasOwn rather than a plain lookup: a type named "toString" would otherwise yield an inherited
 * function, which has no icon or route.
 */
const kindOf = ({ type }: Pick<UserNotification, 'type'>): Kind =>
  Object.hasOwn(KINDS, type) ? KINDS[type] : UNKNOWN_KIND

/**
 * extra can be null at run time, and the functions of the table destructure it. The copy leaves
 * the caller's record as it was.
 */
const withExtra = (notification: UserNotification): UserNotification => ({
  ...notification,
  extra: notification.extra ?? {},
})

export const notificationIcon = (notification: Pick<UserNotification, 'type'>): IconName => kindOf(notification).icon

/** The in-app path that the notification opens; null when there is none. A build may lack the page. */
export const notificationRoute = (notification: UserNotification): string | null =>
  kindOf(notification).route(withExtra(notification))

/**
 * Looks up the kind, resolves its text key and fills in the values. Where the kind allows it, a
 * non-empty title in extra replaces the translated text; being a plain string, it shows "<b>" as
 * characters, not as markup. isBold applies to both.
 */
export function notificationTitle(notification: UserNotification, t: TFunction, language: LocaleCode): ReactNode {
  const whole = withExtra(notification)
  const { title, count, hasOwnTitle, isBold } = kindOf(notification)
  // count is added only for kinds that have one, since its presence makes i18next look for plural
  // forms.
  const values = { ...titleValues(whole, t, language), ...(count && { count: count(whole.extra) }) }
  const key = typeof title === 'string' ? title : title(whole.extra)
  const words = (hasOwnTitle && textOf(whole.extra.title)) || (
    <TaggedText t={t} i18nKey={`item.${key}`} values={values} components={BOLD} />
  )
  return isBold ? <b>{words}</b> : words
}

/** One line about the place or the subject; empty when there is nothing to add. */
export const notificationContext = (notification: UserNotification, t: TFunction): string =>
  kindOf(notification).place?.(withExtra(notification), t) ?? ''
