/** The composer's suggestions while somebody writes a command, a name, a channel or an emoji. */

import type { Channel, ChannelType, Member, Snowflake, User } from '@kelva/contract/records'
import { foldForSearch } from '@kelva/shared/folding'
import type { AutocompleteItem, EmojiItem, IconName } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { createElement } from 'react'
import { channelsOfCommunity } from '../../../core/realtime/channelIndex'
import { isThread, selectHasChannelPermission } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'
import { highestRole, selectPersonView } from '../../../core/realtime/views'
import { compareNames } from '../../../core/texts/compareNames'
import { COMMUNITY_EMOJI_PREFIX } from '../emoji/reactionKeys'
import type { SlashCommandName } from './slashCommands'

export interface Suggestion extends AutocompleteItem {
  /** The text for the draft. */
  insert: string
  /** Its markup when the message is sent. */
  markup?: string
}

const MAX_SUGGESTIONS = 10
const MAX_PEOPLE = 8
const MAX_ROLES = 4
const EMOJI_SIZE = 20
const CHANNEL_ICONS: Partial<Record<ChannelType, IconName>> = {
  VOICE: 'voice-channel',
  ANNOUNCEMENT: 'announcement',
  FORUM: 'forum',
}

type FoldedNames = readonly string[]

/** 2 when a name begins with the query, 1 when one contains it. Everything begins with an empty query. */
function rankOf(names: FoldedNames, query: string): number {
  if (names.some((name) => name.startsWith(query))) return 2
  return names.some((name) => name.includes(query)) ? 1 : 0
}

/** The first few in order, without sorting thousands. */
function firstOf<Item>(items: Iterable<Item>, count: number, compare: (a: Item, b: Item) => number): Item[] {
  const first: Item[] = []
  for (const item of items) {
    const last = first.at(-1)
    if (first.length === count && last && compare(item, last) >= 0) continue
    const position = first.findIndex((other) => compare(item, other) < 0)
    first.splice(position < 0 ? first.length : position, 0, item)
    if (first.length > count) first.pop()
  }
  return first
}

export function suggestCommands(query: string, available: readonly SlashCommandName[], t: TFunction): Suggestion[] {
  const wanted = foldForSearch(query)
  return available
    .filter((command) => command.startsWith(wanted))
    .map((command) => ({
      id: command,
      title: `/${command}`,
      description: t(`commands.${command}`),
      icon: 'apps',
      insert: `/${command}`,
    }))
}

export function suggestChannels(state: GatewayState, query: string, communityId: Snowflake): Suggestion[] {
  const wanted = foldForSearch(query)
  const ranked = new Map<Channel, number>()
  for (const channel of channelsOfCommunity(state.channels, communityId)) {
    if (!channel.name || channel.type === 'CATEGORY' || isThread(channel)) continue
    const rank = rankOf([foldForSearch(channel.name)], wanted)
    if (rank > 0 && selectHasChannelPermission(state, channel.id, 'VIEW_CHANNEL')) ranked.set(channel, rank)
  }
  return firstOf(
    ranked.keys(),
    MAX_SUGGESTIONS,
    (a, b) => ranked.get(b)! - ranked.get(a)! || a.position - b.position,
  ).map(({ id, name, type }) => ({
    id,
    title: name,
    icon: CHANNEL_ICONS[type] ?? 'text-channel',
    insert: `#${name}`,
    markup: `<#${id}>`,
  }))
}

/** `found` are the matches of the emoji search, best first. */
export function suggestEmoji(found: readonly EmojiItem[]): Suggestion[] {
  return found
    .filter((emoji) => !emoji.locked)
    .slice(0, MAX_SUGGESTIONS)
    .map(({ id, name, native, src }) => ({
      id,
      title: `:${name}:`,
      leading: native ?? createElement('img', { src, alt: '', width: EMOJI_SIZE, height: EMOJI_SIZE }),
      insert: native ?? `:${name}:`,
      markup: native ? undefined : emojiMarkup({ id, name }),
    }))
}

/** The markup of a community's emoji. */
export function emojiMarkup({ id, name }: Pick<EmojiItem, 'id' | 'name'>): string {
  return `<:${name}:${id.slice(COMMUNITY_EMOJI_PREFIX.length)}>`
}

// ── People ──────────────────────────────────────────────────────────────────────────────────────────────────────────

interface Candidate extends Pick<Member, 'user' | 'nickname'> {
  roleIds?: readonly Snowflake[]
  avatarUrl?: string | null
}

export interface PeopleSources {
  communityId: Snowflake | undefined
  /** The others of a conversation outside of communities. */
  recipients: readonly User[]
  mentionEveryone: boolean
}

// A large community has thousands of members, and every key press looks at all of them.
const foldedMembers = new WeakMap<object, FoldedNames>()

function foldedNames({ user, nickname }: Candidate, source: object): FoldedNames {
  let names = foldedMembers.get(source)
  if (!names) {
    names = [nickname ?? '', user.displayName, user.username].filter(Boolean).map(foldForSearch)
    foldedMembers.set(source, names)
  }
  return names
}

function candidates(state: GatewayState, { communityId, recipients }: PeopleSources): Map<Snowflake, Candidate> {
  const people = new Map<Snowflake, Candidate>()
  const members = communityId ? Object.values(state.members[communityId] ?? {}) : []
  for (const member of members) if (!member.user.deactivated) people.set(member.user.id, member)
  const own = communityId ? state.communities[communityId]?.member : undefined
  if (own && !people.has(own.user.id)) people.set(own.user.id, own)
  for (const user of recipients) {
    if (!user.deactivated && !people.has(user.id)) people.set(user.id, { user, nickname: null })
  }
  return people
}

/** People, then roles, then everybody at once. */
export function suggestPeople(state: GatewayState, query: string, sources: PeopleSources, t: TFunction): Suggestion[] {
  const wanted = foldForSearch(query)
  const ranked = new Map<Candidate, number>()
  for (const person of candidates(state, sources).values()) {
    const rank = rankOf(foldedNames(person, 'roleIds' in person ? person : person.user), wanted)
    if (rank > 0) ranked.set(person, rank)
  }
  const shownName = ({ user, nickname }: Candidate) => nickname || user.displayName
  const people = firstOf(
    ranked.keys(),
    MAX_PEOPLE,
    (a, b) => ranked.get(b)! - ranked.get(a)! || compareNames(shownName(a), shownName(b)),
  ).map((candidate): Suggestion => {
    const { user, nickname, avatarUrl, roleIds = [] } = candidate
    const person = selectPersonView(state, user, { nickname })
    return {
      id: `u${user.id}`,
      title: person.name,
      description: `@${user.username}`,
      person: avatarUrl ? { ...person, avatar: { src: avatarUrl, art: null } } : person,
      color: highestRole(state.roles, roleIds)?.color,
      insert: `@${person.name}`,
      markup: `<@${user.id}>`,
    }
  })

  const { communityId, mentionEveryone } = sources
  const roles = (communityId ? (state.communities[communityId]?.roleIds ?? []) : [])
    .flatMap((id) => state.roles[id] ?? [])
    .filter(({ isEveryone, mentionable }) => !isEveryone && (mentionable || mentionEveryone))
    .filter(({ name }) => rankOf([foldForSearch(name)], wanted) > 0)
    .slice(0, MAX_ROLES)
    .map(
      ({ id, name, color }): Suggestion => ({
        id: `r${id}`,
        title: `@${name}`,
        description: t('autocomplete.role'),
        icon: 'roles',
        color,
        insert: `@${name}`,
        markup: `<@&${id}>`,
      }),
    )

  const everybody = (mentionEveryone ? (['everyone', 'here'] as const) : [])
    .filter((word) => word.startsWith(wanted))
    .map(
      (word): Suggestion => ({
        id: word,
        title: `@${word}`,
        description: t(`autocomplete.${word}`),
        icon: 'mention',
        insert: `@${word}`,
      }),
    )
  return [...people, ...roles, ...everybody].slice(0, MAX_SUGGESTIONS)
}
