/** The search field's suggestions for the filter under the caret. */

import type { User } from '@kelva/contract/records'
import { foldForSearch } from '@kelva/shared/folding'
import type { AutocompleteItem, IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { isThread } from '../../../core/realtime/permissions'
import { toBasicPersonView } from '../../../core/realtime/views'
import { channelFilterValue, type FilterToken, SEARCH_FILTER_KEYS, SEARCH_HAS_VALUES, tokenId } from './searchFilters'
import type { ChannelHit } from './searchHits'
import type { SearchHasKind } from './searchQuery'

const MAX_PEOPLE = 8
const MAX_CHANNELS = 10

/** The value of `dismissed` that means the list of filter words. */
export const FILTER_WORDS = 'filter-words'

export interface SearchSuggestion extends AutocompleteItem {
  /**
   * What a pick puts into the line: a keyword in the list of filter words, otherwise the value of
   * the filter under the caret.
   */
  value: string
}

export interface NamedUser {
  user: User
  name: string
}

export interface SuggestionSources {
  query: string
  token: FilterToken | null
  /** The token whose suggestions were closed, or `FILTER_WORDS`. */
  dismissed: string | null
  /** People who match the typed text, or the nearest ones while nothing is typed. */
  people: readonly NamedUser[]
  channels: readonly ChannelHit[]
  today: Date
  /** Translates the `search` texts. */
  t: TFunction
}

/**
 * Kinds without an entry, `link` and `embed`, fall back to the link icon.
 */
const HAS_ICONS: Readonly<Partial<Record<SearchHasKind, IconName>>> = {
  image: 'image',
  video: 'video',
  file: 'file',
  poll: 'poll',
}
/**
 * Threads are told apart by `isThread` before this table is asked, and a type without an entry
 * gets the text channel icon.
 */
const CHANNEL_ICONS: Readonly<Partial<Record<ChannelHit['type'], IconName>>> = {
  FORUM: 'forum',
  ANNOUNCEMENT: 'announcement',
}
/**
 * Each pair is a number of days before today and the last part of its `dates.` text key.
 */
const DAYS_AGO = [
  [0, 'today'],
  [1, 'yesterday'],
  [7, 'week'],
  [30, 'month'],
] as const

/**
 * Builds the rows from what the caller has already loaded and does no fetching itself. Each kind
 * of row has its own id prefix, so a user and a channel with the same identifier cannot clash.
 */
export function searchSuggestions(sources: SuggestionSources): SearchSuggestion[] {
  const { query, token, dismissed, people, channels, today, t } = sources
  // A closed token takes the same path as no token. As the line then has text in it, the result is
  // an empty list, so closing the values of a filter does not bring up the filter words in their
  // place.
  if (!token || tokenId(token) === dismissed) {
    if (query.trim() || dismissed === FILTER_WORDS) return []
    return SEARCH_FILTER_KEYS.map((key) => ({
      id: `k-${key}`,
      value: key,
      title: `${key}:`,
      description: t(`filters.${key}.hint`),
      icon: 'filter',
    }))
  }
  switch (token.key) {
    case 'from':
    case 'mentions':
      return peopleSuggestions(people)
    case 'in':
      // Channels without a name are dropped before the cut, so they do not use up any of the ten
      // places.
      return channels
        .filter(({ name }) => name)
        .slice(0, MAX_CHANNELS)
        .map((channel) => ({
          id: `c-${channel.id}`,
          value: channelFilterValue(channel.id, channel.name),
          title: `#${channel.name}`,
          description: channel.communityName,
          icon: isThread(channel) ? 'thread' : (CHANNEL_ICONS[channel.type] ?? 'text-channel'),
        }))
    case 'has': {
      // The typed text is matched against the start of both the English value and the folded
      // translation, so either language finds a kind.
      const wanted = foldForSearch(token.partial)
      return SEARCH_HAS_VALUES.filter(
        (value) => value.startsWith(wanted) || foldForSearch(t(`has.${value}`)).startsWith(wanted),
      ).map((value) => ({
        id: `h-${value}`,
        value,
        title: t(`has.${value}`),
        description: `has:${value}`,
        icon: HAS_ICONS[value] ?? 'link',
      }))
    }
    // Both choices are offered whatever has been typed so far.
    case 'pinned':
      return [true, false].map((value) => ({
        id: value ? 'p1' : 'p0',
        value: String(value),
        title: t(`pinned.${value}`),
        description: `pinned:${value}`,
        icon: 'pin',
      }))
    // The remaining keywords take a date, and typed digits narrow the list from the left. On
    // 2025-03-01 the four dates are 2025-03-01, 2025-02-28, 2025-02-22 and 2025-01-30; typing
    // `2025-02` leaves the middle two.
    default:
      return DAYS_AGO.map(([days, key]): SearchSuggestion => {
        const date = calendarDate(today, days)
        return { id: `d${days}`, value: date, title: t(`dates.${key}`), description: date, icon: 'calendar' }
      }).filter(({ value }) => value.startsWith(token.partial))
  }
}

function peopleSuggestions(people: readonly NamedUser[]): SearchSuggestion[] {
  // Keying by id removes repeated people before the cut, so nobody takes two of the eight places.
  // A repeated person keeps the first position but the last entry's data.
  const known = new Map(people.map((person) => [person.user.id, person]))
  return [...known.values()].slice(0, MAX_PEOPLE).map(({ user, name }) => ({
    id: `u-${user.id}`,
    value: user.username,
    title: name,
    description: `@${user.username}`,
    person: toBasicPersonView(user, name),
  }))
}

/** A day before `today` in the local calendar, as YYYY-MM-DD. */
function calendarDate(today: Date, daysAgo: number): string {
  // The constructor carries a day of zero or less back into the month before: 1 March 2025 less 7
  // days is day -6 of March, which is 22 February. The parts are read in local time because
  // `toISOString` would give the UTC day, which can differ around midnight.
  const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() - daysAgo)
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`
}
