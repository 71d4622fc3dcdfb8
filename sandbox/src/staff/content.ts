/** What the staff find of what people have written and shown, and how they take it away. Private places stay closed here. */

import { extractMentions } from '@kelva/contract/markup'
import { computeChannelPermissions, resolveOverwrite } from '@kelva/contract/permissions'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { compareIdStrings, snowflakeTime } from '@kelva/contract/snowflake'
import type {
  CommunityClearField,
  ContentCommunity,
  ContentFile,
  ContentMessage,
  ContentPlace,
  ContentProfile,
  ContentSearchPage,
  ProfileClearField,
} from '@kelva/contract/staff/content'
import type { ContentSearchQuery } from '@kelva/contract/staff/contentRequests'
import type { StaffPerson } from '@kelva/contract/staff/governance'
import { foldForSearch, toCode } from '@kelva/shared/folding'
import type { z } from 'zod'
import { dayOf } from '../economy/calendar'
import { removeForEverybody } from '../moderation/moderation'
import type { Platform } from '../platform'
import { messageChanged } from '../posting'
import { allows, hierarchyOf } from '../rights'
import type { Account, AttachmentState, CommunityState, MessageState, World } from '../state'
import { attachmentView, countsOf, userView } from '../views'
import { anyCommunity, everyCommunity } from './communities'

/**
 * Searches public content for the staff and removes it. A search gathers candidates of one kind,
 * keeps those whose words match, and hands them to a shared pager, which builds views only for the
 * items it returns. The check for a public place guards message and file searches, so
 * conversations, private threads and closed channels stay out. Removal changes the world's records
 * in place and then tells the people affected. Suspended communities remain searchable and
 * clearable, but their members get no news of it.
 */
export type SearchFilters = z.infer<typeof ContentSearchQuery>

// ── Records ─────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Whether newcomers to the community can read there. Conversations and private threads are private. */
export function isPublicPlace(world: World, id: Snowflake): boolean {
  // A thread has no rights of its own here and is judged by its parent channel. The id of a
  // conversation matches neither map, so no community is found and the answer is false.
  const thread = world.threads.get(id)
  const channel = world.channels.get(thread?.parentId ?? id)
  const community = channel && anyCommunity(world, channel.communityId)
  if (!community || thread?.type === 'THREAD_PRIVATE') return false
  // The rights are worked out for a member without roles or timeout. Both seeing the channel and
  // reading its history are needed, since either one alone would not show old messages.
  const newcomer = { userId: '', roleIds: [], timeoutUntil: null }
  const overwrites = channel.overwrites.map(resolveOverwrite)
  const rights = computeChannelPermissions(hierarchyOf(community), newcomer, { overwrites }, world.now())
  return allows(rights, 'VIEW_CHANNEL', 'READ_MESSAGE_HISTORY')
}

/**
 * Conversations come without a community. An id that is found nowhere still gives a place, without
 * a name and with the type TEXT.
 */
export function placeOf(world: World, channelId: Snowflake): ContentPlace {
  const conversation = world.conversations.get(channelId)
  if (conversation) return { channelId, channelName: conversation.name, channelType: conversation.type }
  const place = world.threads.get(channelId) ?? world.channels.get(channelId)
  const community = place && anyCommunity(world, place.communityId)
  return {
    communityId: community?.id,
    communityName: community?.name,
    channelId,
    channelName: place?.name,
    channelType: place?.type ?? 'TEXT',
  }
}

/**
 * A webhook's message has no account behind it, so the name saved with the message is used. With
 * neither an author nor a webhook the result is null.
 */
const authorOf = (world: World, { authorId, authorName, webhookId }: MessageState): StaffPerson | null => {
  if (authorId) return userView(world, authorId)
  if (!webhookId) return null
  return { id: webhookId, username: '', displayName: authorName ?? '', avatarUrl: null, avatarArt: null }
}

/**
 * Ids whose file has already been removed are skipped.
 */
const filesOf = (world: World, message: MessageState): AttachmentState[] =>
  message.attachmentIds.flatMap((id) => world.attachments.get(id) ?? [])

/** The names that a text mentions, as far as everybody may know them: a closed channel's name is kept back. */
function namesIn(world: World, text: string, place: ContentPlace): Record<Snowflake, string> {
  const { users, roles, channels } = extractMentions(text)
  // Role names can only come from the community the text was written in, so in a conversation they
  // are left out.
  const home = place.communityId ? anyCommunity(world, place.communityId) : undefined
  // The channel being read is always named, even a private one, because whoever reads the message
  // is already looking into it.
  const isOpen = (id: Snowflake) => id === place.channelId || isPublicPlace(world, id)
  const named = [
    ...users.map((id) => [id, world.accounts.get(id)?.user.username] as const),
    ...roles.map((id) => [id, home?.roles.get(id)?.name.replace(/^@/, '')] as const),
    ...channels.map((id) => [id, isOpen(id) ? placeOf(world, id).channelName : null] as const),
  ]
  // Drops unknown ids and withheld names, so an id without an entry may be either.
  return Object.fromEntries(named.filter((entry): entry is [Snowflake, string] => Boolean(entry[1])))
}

export function contentMessage(world: World, message: MessageState, deleted = false): ContentMessage {
  const { id, channelId, createdAt, editedAt, poll } = message
  const place = placeOf(world, channelId)
  // A poll's question counts as text and follows the message on a line of its own. For a deleted
  // message the text is blank, and therefore no names are given either, but the author and time
  // remain.
  const content = deleted ? '' : [message.content, poll?.question].filter(Boolean).join('\n')
  return {
    id,
    place,
    author: authorOf(world, message),
    createdAt,
    editedAt: editedAt ?? null,
    deleted,
    content,
    names: namesIn(world, content, place),
    attachments: deleted ? [] : filesOf(world, message).map((file) => ({ id: file.id, filename: file.filename })),
  }
}

/** A message among its neighbours, oldest first, with the traces of those that were taken away. */
export function messagesAround(world: World, anchor: MessageState, window: number): ContentMessage[] {
  const { id: anchorId, channelId } = anchor
  const gone = (world.deletedMessages.get(channelId) ?? []).map(({ message }) => message)
  // Deleted messages are kept apart from the live ones, so both are merged and sorted by id to
  // restore their order. System messages are left out before neighbours are counted and take no
  // place in the window.
  const all = [...world.messagesOf(channelId), ...gone]
    .filter(({ type }) => !type.startsWith('SYSTEM_'))
    .sort((a, b) => compareIdStrings(a.id, b.id))
  // The window reaches equally far both ways and is cut at the start: with a window of 2 and the
  // anchor at index 1, slice(0, 4) gives one earlier message, the anchor and two later ones.
  const place = all.findIndex(({ id }) => id === anchorId)
  return all
    .slice(Math.max(0, place - window), place + window + 1)
    .map((message) => contentMessage(world, message, gone.includes(message)))
}

/** Finds a message, also a deleted one, with its former place. */
export function findWritten(world: World, messageId: Snowflake): MessageState | undefined {
  // A live message takes precedence over a deleted one with the same id.
  const gone = [...world.deletedMessages.values()].flat().find(({ message }) => message.id === messageId)
  return world.findMessage(messageId) ?? gone?.message
}

// ── Searching ───────────────────────────────────────────────────────────────────────────────────────────────────────

const holds = (wanted: string, ...texts: (string | null | undefined)[]) => {
  // Each word has to occur somewhere in the joined texts, in any order and also inside a longer
  // word, so two words may come from different fields. A blank search becomes one empty word,
  // which any text contains, and so filters nothing.
  const words = foldForSearch(wanted).split(/\s+/)
  const written = foldForSearch(texts.filter(Boolean).join('\n'))
  return words.every((word) => written.includes(word))
}

/** By the name after the "@", or by the identifier. */
export const accountOf = (world: World, wanted: string): Account | undefined => {
  // The same normalised text is compared with ids and usernames, so callers need not say which one
  // they pass.
  const name = toCode(wanted.replace(/^@/, ''))
  return [...world.accounts.values()].find(({ user }) => user.id === name || user.username === name)
}

/**
 * The id and slug must match exactly, the name as a whole after folding. Part of a name is not
 * enough.
 */
const isCommunity = ({ id, slug, name }: CommunityState, wanted: string) =>
  [id, slug].includes(wanted) || foldForSearch(name) === foldForSearch(wanted)

/**
 * What the pager needs of a match: the id for order and paging, the time for the date filter, and
 * a function that builds the view.
 */
interface Found<Item> {
  id: Snowflake
  createdAt: IsoTime
  /**
   * A function and not a finished view, so that matches outside the page cost nothing to build.
   */
  view: () => Item
}

/** The newest first, a page at a time. */
function page<Item>(found: Found<Item>[], { from, to, before, limit }: SearchFilters) {
  const wanted = found
    .filter(({ id, createdAt }) => {
      // Both ends of the date range are inclusive and compared as calendar days, while before
      // leaves out the id it names.
      const day = dayOf(Date.parse(createdAt))
      return (!from || day >= from) && (!to || day <= to) && (!before || compareIdStrings(id, before) < 0)
    })
    .sort((a, b) => compareIdStrings(b.id, a.id))
  const items = wanted.slice(0, limit)
  // next is given only when more matches remain. With 60 matches and a limit of 25, the pages hold
  // 25, 25 and 10, and the third has null. Exactly 25 matches give null at once.
  return { items: items.map(({ view }) => view()), next: wanted.length > limit ? items.at(-1)!.id : null }
}

/** Messages from public places that match all filters except the words. */
function publicMessages(world: World, { user, community, channel }: SearchFilters): MessageState[] {
  const author = user && accountOf(world, user)
  // A name that belongs to nobody finds nothing. Without this line the filter below would see no
  // author and let everybody's messages through.
  if (user && !author) return []
  return [...world.messages].flatMap(([placeId, messages]) => {
    // The public check comes before the messages are looked at, so naming a private channel in the
    // filter gives nothing instead of opening it.
    if ((channel && placeId !== channel) || !isPublicPlace(world, placeId)) return []
    const home = anyCommunity(world, placeOf(world, placeId).communityId ?? '')
    if (community && !(home && isCommunity(home, community))) return []
    return messages.filter(
      ({ type, authorId }) => !type.startsWith('SYSTEM_') && (!author || authorId === author.user.id),
    )
  })
}

/** The upload behind an address; null for the sample world's own pictures, which are drawn. */
const pictureAt = (world: World, address: string | null | undefined) =>
  world.attachments.get(/\/media\/(\d+)\//.exec(address ?? '')?.[1] ?? '')

/** Pictures that everybody sees without a message around them. */
export function shownPictures(world: World): AttachmentState[] {
  const addresses = [
    ...[...world.accounts.values()].flatMap(({ user, gallery }) => [
      user.avatarUrl,
      user.bannerUrl,
      ...gallery.map(({ url }) => url),
    ]),
    ...everyCommunity(world).flatMap(({ iconUrl, bannerUrl }) => [iconUrl, bannerUrl]),
  ]
  // Addresses without an upload behind them drop out, and a picture used in several places, such
  // as an avatar that is also in the gallery, is listed once.
  return [...new Set(addresses.flatMap((address) => pictureAt(world, address) ?? []))]
}

function publicFiles(world: World, filters: SearchFilters): Found<ContentFile>[] {
  // Wraps a file for the pager. The place is given only for files sent in a message.
  const found = (file: AttachmentState, createdAt: IsoTime, place?: ContentPlace): Found<ContentFile> => ({
    id: file.id,
    createdAt,
    view: () => {
      const { id, filename, contentType, size, url } = attachmentView(file)
      return { id, place, filename, contentType, size, url, createdAt, uploader: userView(world, file.ownerId) }
    },
  })
  const sent = publicMessages(world, filters).flatMap((message) =>
    filesOf(world, message).map((file) => found(file, message.createdAt, placeOf(world, message.channelId))),
  )
  // Profile and community pictures belong to no channel, so a search limited to a community or
  // channel returns message files alone.
  if (filters.community || filters.channel) return sent
  const owner = filters.user && accountOf(world, filters.user)?.user.id
  // If the name belongs to nobody, owner is undefined and no picture matches. That is why the test
  // asks whether the filter was given and not whether an owner was found.
  const shown = shownPictures(world).filter(({ ownerId }) => !filters.user || ownerId === owner)
  // These pictures have no message to take a time from, so it is read from the file's own id.
  return [...sent, ...shown.map((file) => found(file, world.iso(snowflakeTime(file.id))))]
}

function communityFound(platform: Platform, community: CommunityState): Found<ContentCommunity> {
  const { id, name, description, createdAt, ownerId } = community
  const { world } = platform
  const view = () => ({
    id,
    name,
    suspended: world.staff.suspendedCommunities.has(id),
    memberCount: countsOf(world, community, platform.isOnline).memberCount,
    createdAt,
    description,
    owner: userView(world, ownerId),
  })
  return { id, createdAt, view }
}

/**
 * Joins the emoji and the text of a status, either of which may be missing. The result is an empty
 * string when there is no status.
 */
const statusOf = ({ customStatus }: Account) => [customStatus?.emoji, customStatus?.text].filter(Boolean).join(' ')

function profileFound({ world }: Platform, account: Account): Found<ContentProfile> {
  // An account without a stored creation time takes it from its id, so the date filter always has
  // a value to work with.
  const { id, bio, pronouns, createdAt = world.iso(snowflakeTime(id)) } = account.user
  const status = statusOf(account)
  const view = () => ({ user: userView(world, id), status, bio: bio ?? '', pronouns: pronouns ?? '', createdAt })
  return { id, createdAt, view }
}

export function searchContent(platform: Platform, filters: SearchFilters): ContentSearchPage {
  const { world } = platform
  const { kind, q } = filters
  switch (kind) {
    case 'messages': {
      // The spread keeps the message's own id and createdAt, which the pager sorts and filters by,
      // and adds the view to them.
      const found = publicMessages(world, filters)
        .filter(({ content, poll }) => holds(q, content, poll?.question))
        .map((message) => ({ ...message, view: () => contentMessage(world, message) }))
      return { kind, ...page(found, filters) }
    }
    case 'attachments': {
      // The wrapped match carries no filename of its own, so it is looked up again by id.
      const found = publicFiles(world, filters).filter(({ id }) => holds(q, world.attachments.get(id)?.filename))
      return { kind, ...page(found, filters) }
    }
    case 'communities': {
      const owner = filters.user && accountOf(world, filters.user)?.user.id
      // Suspended communities are searched too. The long description takes part in the match,
      // although the view shows just the short one.
      const found = everyCommunity(world).filter(
        ({ ownerId, name, description, longDescription }) =>
          (!filters.user || ownerId === owner) && holds(q, name, description, longDescription),
      )
      return {
        kind,
        ...page(
          found.map((community) => communityFound(platform, community)),
          filters,
        ),
      }
    }
    case 'profiles': {
      // Matches on the words of the profile, including the status, which is kept on the account
      // and not on the user. Dates are left to the pager.
      const found = [...world.accounts.values()].filter((account) => {
        const { username, displayName, bio, pronouns } = account.user
        return holds(q, username, displayName, bio, pronouns, statusOf(account))
      })
      return {
        kind,
        ...page(
          found.map((account) => profileFound(platform, account)),
          filters,
        ),
      }
    }
  }
}

// ── Taking away ─────────────────────────────────────────────────────────────────────────────────────────────────────

/** Members no longer see a community that the staff have closed, so they are not told. */
function tellMembers(platform: Platform, community: CommunityState) {
  if (platform.world.communities.has(community.id)) platform.communityChanged(community)
}

/** Removes a file wherever it is shown. A message without any other content is removed with it. */
export function removeFile(platform: Platform, file: AttachmentState) {
  const { world } = platform
  // Found before anything changes, because the end of the method decides whether the message
  // survives.
  const message = file.messageId ? world.findMessage(file.messageId) : undefined
  for (const account of world.accounts.values()) {
    const { user, gallery } = account
    // Worked out before the addresses are cleared, as afterwards the file could no longer be
    // recognised. It covers the avatar and banner, so a file shown just in the gallery is taken
    // out without a change being announced.
    const isShown = [user.avatarUrl, user.bannerUrl].some((address) => pictureAt(world, address) === file)
    if (pictureAt(world, user.avatarUrl) === file) user.avatarUrl = null
    if (pictureAt(world, user.bannerUrl) === file) user.bannerUrl = null
    account.gallery = gallery.filter(({ url }) => pictureAt(world, url) !== file)
    if (isShown) platform.userChanged(account)
  }
  // Goes through suspended communities as well, so that the picture does not come back when one is
  // reopened.
  for (const community of everyCommunity(world)) {
    const isShown = [community.iconUrl, community.bannerUrl].some((address) => pictureAt(world, address) === file)
    if (pictureAt(world, community.iconUrl) === file) community.iconUrl = null
    if (pictureAt(world, community.bannerUrl) === file) community.bannerUrl = null
    if (isShown) tellMembers(platform, community)
  }
  // Has to follow both loops: pictureAt looks addresses up among the attachments, and with the
  // file already gone nothing would match and the old addresses would stay.
  world.attachments.delete(file.id)
  if (!message) return
  // Once the file's id is off the list, the message stays if it has text beyond spaces, a poll or
  // another file. With two files, removing one is an update; removing the second from a message
  // without text or poll takes the message away.
  message.attachmentIds = message.attachmentIds.filter((id) => id !== file.id)
  if (message.content.trim() || message.poll || message.attachmentIds.length) {
    messageChanged(platform, message, 'attachments')
  } else removeForEverybody(platform, message)
}

export function clearProfile(platform: Platform, account: Account, fields: readonly ProfileClearField[]) {
  const { user } = account
  // The blank value for each field, as functions so that only the chosen ones run. The Record type
  // demands an entry for each field that can be cleared.
  const cleared: Record<ProfileClearField, () => void> = {
    displayName: () => Object.assign(user, { displayName: user.username }),
    bio: () => Object.assign(user, { bio: '' }),
    pronouns: () => Object.assign(user, { pronouns: '' }),
    status: () => Object.assign(account, { customStatus: null }),
    // An avatar can be an upload or a drawn picture, so both are cleared; otherwise the other one
    // could still be shown. The banner works the same way.
    avatar: () => Object.assign(user, { avatarUrl: null, avatarArt: null }),
    banner: () => Object.assign(user, { bannerUrl: null, bannerArt: null }),
  }
  for (const field of fields) cleared[field]()
  platform.userChanged(account)
  // The custom status is kept on the account, outside the user record, so its removal is also
  // announced as a change of presence.
  if (fields.includes('status')) platform.presenceChanged(user.id)
}

export function clearCommunity(platform: Platform, community: CommunityState, fields: readonly CommunityClearField[]) {
  // Each field stands for a pair of properties: the short and the long description, or the
  // uploaded and the drawn picture.
  const cleared: Record<CommunityClearField, object> = {
    description: { description: '', longDescription: '' },
    icon: { iconUrl: null, iconArt: null },
    banner: { bannerUrl: null, bannerArt: null },
  }
  // Copies the blank values of the chosen fields alone onto the community, and the change is
  // announced once afterwards, however many fields there were.
  for (const field of fields) Object.assign(community, cleared[field])
  tellMembers(platform, community)
}
