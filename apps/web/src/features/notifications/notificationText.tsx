/** What a notification says: its title with the names in bold, and the line that tells the place. */

import type { LocaleCode, UserNotification } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import type { ReactNode } from 'react'
import { localeTag } from '../../core/texts/format'
import { TaggedText } from '../../core/texts/TaggedText'

/**
 * Titles mark their bold parts with b tags in the translation; this map supplies the element for
 * them. It stands outside the functions, so all titles share one object.
 */
const BOLD = { b: <b /> }
const DEFAULT_MINUTES_TO_EVENT = 15
const DEFAULT_MINUTES_WATCHED = 60
/**
 * Kinds that have an item text of their own, as `ARENA_widen`. Any other kind gets the plain
 * `ARENA` text. The array is typed as unknown so that `includes` accepts an unchecked value from
 * `extra`.
 */
const ARENA_KINDS: readonly unknown[] = [
  'listing_request',
  'listing_accepted',
  'guest_invite',
  'party_invite',
  'widen',
  'match_found',
  'rating_pending',
  'squad_invite',
  'squad_formed',
]

/**
 * The fields of `extra` have no guaranteed type, so each passes through one of these two guards. A
 * number, null or record becomes an empty text, which callers treat as absent.
 */
const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
/**
 * Numbers in text form are not converted: minutes of '5' give the default 15.
 */
const numberOf = (value: unknown, otherwise: number): number => (typeof value === 'number' ? value : otherwise)

/**
 * A missing or unreadable time gives an empty text, not "Invalid Date". The day is that of the
 * viewer's time zone: noon UTC on 2025-03-05 reads "5 March" in English and "5 Mart" otherwise.
 */
function dayAndMonth(time: unknown, language: LocaleCode): string {
  const date = new Date(textOf(time))
  if (Number.isNaN(date.getTime())) return ''
  return date.toLocaleDateString(language === 'en' ? 'en-GB' : 'tr-TR', { day: 'numeric', month: 'long' })
}

/**
 * The key lacks its `item.` prefix, which notificationTitle adds. It also decides there whether
 * the notification's own title is used and whether all of it is bold.
 */
interface Words {
  key: string
  values?: Record<string, string | number>
}

/** The text of the `item` group for a notification, with what goes into it. */
function titleWords(notification: UserNotification, t: TFunction, language: LocaleCode): Words {
  const { type } = notification
  const extra = notification.extra ?? {}
  // The `||` also replaces an empty display name, so a sentence does not start with a gap.
  const actor = notification.actor?.displayName || t('item.someone')
  const community = notification.community?.name ?? ''
  const event = notification.event?.name ?? ''
  const channel = notification.channel?.name ?? ''
  const card = textOf(extra.cardTitle)
  // A function, so only the cases that show an amount format it. In Turkish 1500 becomes "1.500";
  // a missing amount shows as 0.
  const amount = () => numberOf(extra.amount, 0).toLocaleString(localeTag(language))

  switch (type) {
    case 'MENTION':
    case 'REPLY':
    case 'FRIEND_REQUEST':
    case 'FRIEND_ACCEPTED':
      return { key: type, values: { actor } }
    case 'COMMUNITY_INVITE':
      return { key: type, values: { actor, community } }
    case 'EVENT_STARTING': {
      if (extra.phase === 'start') return { key: 'EVENT_STARTED', values: { event } }
      // i18next chooses the plural form by `count`, so this value must stay a number and keep its
      // name.
      return { key: 'EVENT_SOON', values: { event, count: numberOf(extra.minutes, DEFAULT_MINUTES_TO_EVENT) } }
    }
    case 'EVENT_CREATED':
      return { key: type, values: { community, event } }
    case 'ROLE_GRANTED':
      return { key: type, values: { community, role: textOf(extra.roleName) } }
    case 'DM':
      return { key: type, values: { count: numberOf(extra.count, 0) } }
    case 'BOARD_ASSIGNED':
    case 'BOARD_COMMENT':
      return { key: type, values: { actor, card } }
    case 'BOARD_DUE':
      return { key: extra.phase === 'overdue' ? 'BOARD_OVERDUE' : 'BOARD_DUE_SOON', values: { card } }
    case 'RECORDING_READY':
    case 'RECORDING_FAILED':
      // The name stored in `extra` goes first; the channel's present name is only the substitute.
      return { key: type, values: { channel: textOf(extra.channelName) || channel } }
    case 'ZEL_EXPIRING':
      return { key: type, values: { amount: amount(), date: dayAndMonth(extra.expiresAt, language) } }
    case 'ZEL_CLAWBACK': {
      // The kind becomes part of a key, so only listed values get through. Another one, even
      // 'toString', ends as `ZEL_CLAWBACK_staff`, for which a text exists.
      const kind = extra.kind === 'invite' || extra.kind === 'adjust' ? extra.kind : 'staff'
      return { key: `ZEL_CLAWBACK_${kind}`, values: { amount: amount() } }
    }
    case 'MARKET_ORDER': {
      // Each status but these two reads as a failed order: 'LOST' gives `MARKET_ORDER_FAILED`.
      const isKnown = extra.status === 'FULFILLED' || extra.status === 'REFUNDED'
      return { key: `MARKET_ORDER_${isKnown ? extra.status : 'FAILED'}` }
    }
    case 'CINEMA':
      if (extra.kind === 'event_lobby') {
        return { key: 'CINEMA_event_lobby', values: { name: textOf(extra.salonName) || channel } }
      }
      if (extra.kind === 'no_copy') return { key: 'CINEMA_no_copy', values: { actor } }
      if (extra.kind === 'intermission_suggest') {
        return { key: 'CINEMA_intermission', values: { count: numberOf(extra.minutes, DEFAULT_MINUTES_WATCHED) } }
      }
      // Reached by a missing or unknown kind too, so a new kind shows as a nudge until it gets a
      // branch above.
      return { key: 'CINEMA_nudge', values: { actor } }
    case 'ARENA':
      return {
        key: ARENA_KINDS.includes(extra.kind) ? `ARENA_${extra.kind}` : 'ARENA',
        values: { actor, game: textOf(extra.gameName), team: textOf(extra.team) },
      }
    case 'REPORT_RESOLVED':
      return { key: type }
    // A type without a case here is still shown, by its own title if it has one, else by the
    // general `SYSTEM` text.
    default:
      return { key: 'SYSTEM' }
  }
}

export function notificationTitle(notification: UserNotification, t: TFunction, language: LocaleCode): ReactNode {
  const { type, extra } = notification
  const { key, values } = titleWords(notification, t, language)
  // The key is tested, not the type, so that types which fell to the default may bring a title
  // too. That title is rendered as plain text: tags in it appear as typed.
  const ownTitle = key === 'SYSTEM' || key === 'REPORT_RESOLVED' ? textOf(extra?.title) : ''
  const title = ownTitle || <TaggedText t={t} i18nKey={`item.${key}`} values={values} components={BOLD} />
  // These titles are bold as a whole. Market orders are recognised by type, since their key
  // carries the status.
  return key === 'SYSTEM' || type === 'MARKET_ORDER' ? <b>{title}</b> : title
}

/** The people whom a summary names, each by a text or by a record. */
function senderNames(from: unknown): string {
  // Texts and records with a displayName may be mixed; other entries become empty and are dropped
  // below. ['Ada', { displayName: 'Can' }, null, 7] gives "Ada, Can".
  const names = Array.isArray(from) ? from.map((one) => textOf(one) || textOf(one?.displayName)) : []
  return names.filter(Boolean).join(', ')
}

/**
 * Empty and missing parts leave no separator behind.
 */
const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ')

/** One line about the place or the matter; empty when there is nothing to add. */
export function notificationContext(notification: UserNotification, t: TFunction): string {
  const { type, channel, event } = notification
  const extra = notification.extra ?? {}
  const community = notification.community?.name
  switch (type) {
    case 'MENTION':
    case 'REPLY': {
      if (!channel) return ''
      if (!community) return t('context.dm')
      const isThread = channel.type === 'THREAD_PUBLIC' || channel.type === 'THREAD_PRIVATE'
      // A thread whose parent has no name is written like a channel: "#konu · Pixel" instead of
      // "konu · #genel · Pixel".
      return isThread && channel.parentName
        ? t('context.thread', { thread: channel.name, parent: channel.parentName, community })
        : t('context.channel', { channel: channel.name, community })
    }
    case 'EVENT_STARTING':
    case 'EVENT_CREATED':
      // The channel takes precedence over the location, which shows only for events without a
      // named channel.
      return joined(community, channel?.name || event?.location)
    case 'DM': {
      const names = senderNames(extra.from)
      // Without names the empty text itself is returned, so no "from" line appears with nobody in
      // it.
      return names && t('context.from', { names })
    }
    case 'REPORT_RESOLVED':
    case 'SYSTEM':
      return textOf(extra.body)
    case 'RECORDING_READY':
    case 'RECORDING_FAILED':
      return community ?? ''
    case 'BOARD_ASSIGNED':
    case 'BOARD_COMMENT':
    case 'BOARD_DUE': {
      const board = textOf(extra.boardName)
      return joined(community, board && t('context.board', { board }))
    }
    default:
      return ''
  }
}
