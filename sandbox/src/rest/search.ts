/** Searching messages, files, people, communities and channels, always within what the asker may see. */

import { DAY_MS } from '@kelva/contract/durations'
import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { SuggestionsQuery } from '@kelva/contract/socialRequests'
import { foldForMatch, foldForSearch, toLowerTr } from '@kelva/shared/folding'
import { z } from 'zod'
import { type Family, id, me, pageLimit, query, text } from '../http'
import { invalid } from '../refusals'
import { allows, findPlace } from '../rights'
import type { Account, MessageState } from '../state'
import { attachmentView, communitySummary, messageView, placeSummary, userView, visibleChannels } from '../views'

/** The platform's people live by this clock: a calendar day is a day there. */
const ISTANBUL = '+03:00'

/**
 * Tests one message. A search keeps a message only if all of its filters return true.
 */
type Filter = (message: MessageState) => boolean

/**
 * Turkish filter names and the names that filterFor knows. Some stand twice, so that "içerir" and
 * "icerir" both work. A name without an entry is passed on as it is, which is why "from:" works as
 * well as "kimden:".
 */
const KEYS: Record<string, string> = {
  kimden: 'from',
  kanal: 'in',
  içerir: 'has',
  icerir: 'has',
  bahseder: 'mentions',
  önce: 'before',
  once: 'before',
  sonra: 'after',
  tarih: 'during',
  sabit: 'pinned',
}
/**
 * The same for the values of "has". "video" needs no entry, because it is already the name that
 * filterFor uses.
 */
const KINDS: Record<string, string> = {
  bağlantı: 'link',
  baglanti: 'link',
  görsel: 'image',
  gorsel: 'image',
  resim: 'image',
  dosya: 'file',
  önizleme: 'embed',
  anket: 'poll',
}
/**
 * The order of the alternatives matters: a key with a quoted value, a key with a bare value, a
 * quoted phrase, then any run without spaces. The line kimden:ayşe "iyi günler" selam gives three
 * tokens. The closing quote of a phrase is optional, so a line still being typed can be read.
 */
const TOKEN = /(?<key>\p{L}+):(?:"(?<quoted>[^"]+)"|(?<value>[^\s"]\S*))|"(?<phrase>[^"]*)"?|\S+/gu

/**
 * Query values arrive as text, so the offset is coerced to a number. Without one a search starts
 * at 0, and more than 999 is refused.
 */
const paging = { offset: z.coerce.number().int().min(0).max(999).default(0), limit: pageLimit(25, 50) }
const scope = z.string().default('all')

/** The folded words of the messages that contain a searched one. */
function matchedWords(messages: readonly MessageState[], wanted: readonly string[]): string[] {
  // A quoted phrase is one entry with spaces in it, so it is split into words here. Empty parts
  // must go: every word includes the empty string, and all words would be returned.
  const parts = wanted.flatMap((words) => words.split(/\s+/)).filter(Boolean)
  const written = messages.flatMap(({ content }) => foldForMatch(content).match(/[\p{L}\p{N}_]+/gu) ?? [])
  // Whole words are returned, not the searched part: "kal" brings back "kalem". The set drops
  // repeats.
  return [...new Set(written)].filter((word) => parts.some((part) => word.includes(part)))
}

export const search: Family = (app, platform) => {
  const { isOnline } = platform

  /** The channels, threads and conversations that a scope covers. */
  const placesIn = (wanted: string, userId: Snowflake): Snowflake[] => {
    const { world } = platform
    const conversations = world.conversationsOf(userId).map((conversation) => conversation.id)
    if (wanted === 'dms') return conversations
    // Stays undefined for "all" and for a malformed scope; the next check tells these two apart.
    const communityId = /^community:(\d{1,20})$/.exec(wanted)?.[1]
    if (!communityId && wanted !== 'all') throw invalid('Geçersiz arama kapsamı.', 'scope')
    // A community that the asker has not joined leaves an empty list here, so its scope finds
    // nothing and raises no error.
    const communities = world.communitiesOf(userId).filter((one) => !communityId || one.id === communityId)
    const inCommunities = communities.flatMap((community) => [
      ...world.channelsOf(community.id).map((channel) => channel.id),
      ...[...world.threads.values()].filter((one) => one.communityId === community.id).map((thread) => thread.id),
    ])
    // Being in the community is not enough: the asker must reach the place and have the right to
    // read its history. Conversations skip this test, as they come from the asker's own list.
    const visible = inCommunities.filter((placeId) => {
      const place = findPlace(world, placeId, userId)
      return place && allows(place.rights, 'READ_MESSAGE_HISTORY')
    })
    return communityId ? visible : [...visible, ...conversations]
  }

  // Turns one key and value into a test. It returns undefined for a key it does not know or a date
  // that does not parse, and read then searches for the token as plain text: "önce:yarın" looks
  // for those very characters.
  const filterFor = (key: string, value: string): Filter | undefined => {
    const { world } = platform
    const userId = /^<@!?(\d+)>$/.exec(value)?.[1] ?? world.accountByName(value.replace(/^@/, ''))?.user.id ?? ''
    // Midnight in Istanbul at the start of the named day: 2024-05-10 becomes 21:00 UTC on 9 May. A
    // value that is no date gives NaN, which is falsy, so the date filters below are passed over.
    const day = Date.parse(`${value}T00:00:00${ISTANBUL}`)
    const written = (message: MessageState) => Date.parse(message.createdAt)
    const file = (message: MessageState, type: string) =>
      message.attachmentIds.some((one) => world.attachments.get(one)?.contentType.startsWith(type))
    if (key === 'from') return (message) => message.authorId === userId
    if (key === 'mentions') return (message) => message.mentions.includes(userId)
    if (key === 'in') {
      // <#123> is compared by id. Other values are compared with the whole name, lowercased by
      // toLowerTr on both sides, so part of a name does not match.
      const channelId = /^<#(\d+)>$/.exec(value)?.[1]
      const name = toLowerTr(value.replace(/^#/, ''))
      const named = (placeId: Snowflake) =>
        toLowerTr(world.threads.get(placeId)?.name ?? world.channels.get(placeId)?.name ?? '') === name
      return (message) => (channelId ? message.channelId === channelId : named(message.channelId))
    }
    if (key === 'before' && day) return (message) => written(message) < day
    // The named day itself is left out: "sonra:2024-05-10" begins at midnight on 11 May. "before"
    // ends where the named day starts, and "during" covers exactly the day between.
    if (key === 'after' && day) return (message) => written(message) >= day + DAY_MS
    if (key === 'during' && day) return (message) => written(message) >= day && written(message) < day + DAY_MS
    // Any value except "true" and "evet" asks for messages that are not pinned, so "sabit:hayır"
    // finds those.
    if (key === 'pinned') return (message) => message.pinned === ['true', 'evet'].includes(toLowerTr(value))
    const kinds: Record<string, Filter> = {
      link: (message) => /https?:\/\//.test(message.content),
      image: (message) => file(message, 'image/'),
      video: (message) => file(message, 'video/'),
      file: (message) => message.attachmentIds.length > 0,
      embed: (message) => message.embeds.length > 0,
      poll: (message) => message.poll !== null,
    }
    const kind = toLowerTr(value)
    return key === 'has' ? kinds[KINDS[kind] ?? kind] : undefined
  }

  /** Splits a line into filters and the folded words that a message must contain. */
  const read = (line: string) => {
    const filters: Filter[] = []
    const words: string[] = []
    for (const token of line.matchAll(TOKEN)) {
      const { key = '', quoted, value, phrase } = token.groups ?? {}
      const name = toLowerTr(key)
      // A quoted value is preferred and comes without its quotes, so names with spaces can be
      // given to a filter.
      const filter = key ? filterFor(KEYS[name] ?? name, quoted ?? value ?? '') : undefined
      // A token that yields no filter is searched for in full, key included: "saat:12" stays
      // "saat:12". A phrase loses its quotes but remains one piece, so its words must stand
      // together in the message. An empty phrase is dropped.
      if (filter) filters.push(filter)
      else if (phrase ?? token[0]) words.push(foldForSearch(phrase ?? token[0]))
    }
    return { filters, words }
  }

  // Describes the places of one page of results, keyed by id, so that each result need only carry
  // its channelId.
  const summaries = (placeIds: Snowflake[], userId: Snowflake) => {
    // Parents of threads are added, so that a thread's entry can be shown with the channel it
    // belongs to. Places that are not threads add nothing.
    const parents = placeIds.flatMap((placeId) => platform.world.threads.get(placeId)?.parentId ?? [])
    const all = [...new Set([...placeIds, ...parents])]
    return Object.fromEntries(
      all.map((placeId) => {
        const place = placeSummary(platform.world, placeId, userId)
        // A conversation between two is called after the other person.
        const name = place?.type === 'DM' && 'recipients' in place ? place.recipients[0]?.displayName : place?.name
        // The name is set after the spread so that it replaces the place's own. If there is no
        // summary, the name is undefined and the entry becomes an empty object in the JSON.
        return [placeId, { ...place, name }]
      }),
    )
  }

  app.get('/search/messages', (c) => {
    const { id: userId } = me(c).user
    const asked = query(c, z.object({ q: z.string().max(512).default(''), scope, ...paging }))
    const { filters, words } = read(asked.q)
    const found = placesIn(asked.scope, userId)
      .flatMap((placeId) => platform.world.messagesOf(placeId))
      .filter((message) => !message.type.startsWith('SYSTEM_') && filters.every((filter) => filter(message)))
      .filter((message) => {
        // Folded in the same way as the words in read; otherwise the two could not be compared.
        const content = foldForSearch(message.content)
        // Words are found inside longer ones too. With no words this is true for every message, so
        // a line made of filters alone still finds something.
        return words.every((word) => content.includes(word))
      })
      .sort((a, b) => compareIdStrings(b.id, a.id))
    // Cut only after sorting the whole result by descending id, so that pages follow on from each
    // other. The total counts everything found, not this page.
    const page = found.slice(asked.offset, asked.offset + asked.limit)
    return c.json({
      messages: page.map((message) => messageView(platform.world, message, userId)),
      total: found.length,
      channels: summaries(
        page.map((message) => message.channelId),
        userId,
      ),
      tokens: matchedWords(page, words),
    })
  })

  app.get('/search/files', (c) => {
    const { id: userId } = me(c).user
    const asked = query(c, z.object({ q: text(200).default(''), scope, ...paging }))
    // The query is taken as one piece of text here, without filters or separate words, and must
    // occur in the file name as it stands.
    const words = foldForSearch(asked.q)
    const found = placesIn(asked.scope, userId)
      .flatMap((placeId) => platform.world.messagesOf(placeId))
      .sort((a, b) => compareIdStrings(b.id, a.id))
      .flatMap((message) =>
        message.attachmentIds.flatMap((attachmentId) => {
          // One message can give several rows or none: with three files of which two match, it
          // gives two. Offset, limit and total therefore count files, not messages.
          const attachment = platform.world.attachments.get(attachmentId)
          if (!attachment || !foldForSearch(attachment.filename).includes(words)) return []
          const { id: messageId, channelId, communityId, createdAt } = message
          const file = attachmentView(attachment)
          return [{ attachment: file, channelId, messageId, communityId, createdAt }]
        }),
      )
    const page = found.slice(asked.offset, asked.offset + asked.limit)
    return c.json({
      files: page,
      total: found.length,
      channels: summaries(
        page.map((file) => file.channelId),
        userId,
      ),
    })
  })

  // ── People, communities and channels ────────────────────────────────────────────────────────────────────────────

  const suggestion = (own: Account, otherId: Snowflake) => {
    const friends = platform.world.friendIds(otherId)
    return {
      user: userView(platform.world, otherId),
      friend: platform.world.friends(own.user.id, otherId),
      mutualCommunityIds: platform.world.sharedCommunities(own.user.id, otherId).map((community) => community.id),
      mutualFriendCount: friends.filter((friendId) => platform.world.friends(own.user.id, friendId)).length,
    }
  }
  // Goes through all accounts except the asker's own and those the asker has blocked. It keeps
  // people who are friends, share a community or have a friend in common, so a search for people
  // does not turn up complete strangers.
  const acquainted = (own: Account) =>
    [...platform.world.accounts.keys()]
      .filter((userId) => userId !== own.user.id && own.relations.get(userId)?.type !== 'BLOCKED')
      .map((userId) => suggestion(own, userId))
      .filter((person) => person.friend || person.mutualCommunityIds.length || person.mutualFriendCount)

  app.get('/users/@me/suggestions', (c) => {
    const own = me(c)
    const { limit } = query(c, SuggestionsQuery)
    // A relation of any type rules a person out, not just friendship. Bots are left out here,
    // though the people search keeps them.
    const strangers = acquainted(own).filter((person) => !own.relations.has(person.user.id) && !person.user.bot)
    // A mutual friend weighs as much as two shared communities. Three friends and one community
    // make 7, which comes before two friends and two communities with 6.
    const closeness = (person: (typeof strangers)[number]) =>
      person.mutualFriendCount * 2 + person.mutualCommunityIds.length
    return c.json(strangers.sort((a, b) => closeness(b) - closeness(a)).slice(0, limit))
  })

  app.get('/search/people', (c) => {
    const asked = query(c, z.object({ q: text(64).default(''), limit: pageLimit(20, 20) }))
    // An @ typed before the name is not part of it. Without a query the text is empty and everyone
    // acquainted matches.
    const words = foldForSearch(asked.q.replace(/^@/, ''))
    const found = acquainted(me(c)).filter(({ user }) =>
      [user.username, user.displayName].some((name) => foldForSearch(name).includes(words)),
    )
    return c.json(found.slice(0, asked.limit))
  })

  app.get('/search/communities', (c) => {
    const { id: userId } = me(c).user
    const asked = query(c, z.object({ q: text(100, 1), limit: pageLimit(20, 25) }))
    const found = platform.world
      .communitiesOf(userId)
      .filter((community) => foldForSearch(community.name).includes(foldForSearch(asked.q)))
    return c.json(found.slice(0, asked.limit).map((community) => communitySummary(platform.world, community, isOnline)))
  })

  app.get('/search/channels', (c) => {
    const { id: userId } = me(c).user
    const asked = query(c, z.object({ q: text(100).default(''), communityId: id.optional(), limit: pageLimit(25, 50) }))
    const words = foldForSearch(asked.q.replace(/^#/, ''))
    const found = platform.world
      .communitiesOf(userId)
      .filter((community) => !asked.communityId || community.id === asked.communityId)
      .flatMap((community) => {
        const channels = visibleChannels(platform.world, community.id, userId).filter((one) => one.type !== 'CATEGORY')
        // Threads do not come from visibleChannels, so each is tested on its own with findPlace.
        const threads = [...platform.world.threads.values()].filter(
          (one) => one.communityId === community.id && findPlace(platform.world, one.id, userId),
        )
        // Only threads keep their parentId. For an ordinary channel it is answered as null, even
        // if the channel has a parent.
        return [...channels, ...threads].map(({ id: placeId, type, name, parentId }) => ({
          id: placeId,
          type,
          name,
          parentId: parentId && platform.world.threads.has(placeId) ? parentId : null,
          communityId: community.id,
          communityName: community.name,
        }))
      })
      .filter((place) => foldForSearch(place.name).includes(words))
    return c.json(found.slice(0, asked.limit))
  })
}
