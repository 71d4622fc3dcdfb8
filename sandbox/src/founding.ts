/** Accounts and communities as they are when new, for the sample world and for newcomers alike. */

import { ALL_PERMISSIONS, permissionMask, resolveOverwrite, setOverwriteState } from '@kelva/contract/permissions'
import type { ChannelType, ForumTag, PermissionOverwrite, Role, Snowflake } from '@kelva/contract/records'
import { HOME_SECTIONS } from '@kelva/contract/tables'
import { DEFAULT_SETTINGS_GROUPS, DEFAULT_TIME_ZONE, type UserSettings } from '@kelva/contract/userSettings'
import { slugify } from '@kelva/contract/validators'
import type { Account, ChannelState, CommunityState, WebhookState, World } from './state'

/**
 * Builds complete records for accounts, files, roles, channels, webhooks and communities, and
 * stores them in the world's maps. foundCommunity brings most of it together: it stores the
 * community, then its roles, its owner as a member and its channels, and last picks the rules and
 * system channels from what was made. Plans such as TEMPLATES are only read, so one plan can found
 * many communities. Permissions are combined as bigint masks but kept in records as decimal
 * strings.
 */
export const MEMBER_PERMISSIONS = permissionMask(
  'VIEW_CHANNEL',
  'CREATE_INVITE',
  'CHANGE_NICKNAME',
  'SEND_MESSAGES',
  'SEND_MESSAGES_IN_THREADS',
  'CREATE_PUBLIC_THREADS',
  'CREATE_PRIVATE_THREADS',
  'EMBED_LINKS',
  'ATTACH_FILES',
  'ADD_REACTIONS',
  'USE_EXTERNAL_EMOJIS',
  'READ_MESSAGE_HISTORY',
  'SEND_VOICE_MESSAGES',
  'CREATE_POLLS',
  'CONNECT',
  'SPEAK',
  'VIDEO',
  'STREAM',
  'USE_VOICE_ACTIVITY',
  'REQUEST_TO_SPEAK',
)

/**
 * Includes the member mask, so a permission added there reaches moderators too.
 */
export const MODERATOR_PERMISSIONS =
  MEMBER_PERMISSIONS |
  permissionMask(
    'VIEW_AUDIT_LOG',
    'MANAGE_EVENTS',
    'CREATE_EVENTS',
    'MANAGE_NICKNAMES',
    'KICK_MEMBERS',
    'BAN_MEMBERS',
    'MODERATE_MEMBERS',
    'MENTION_EVERYONE',
    'MANAGE_MESSAGES',
    'MANAGE_THREADS',
    'BYPASS_SLOWMODE',
    'MUTE_MEMBERS',
    'DEAFEN_MEMBERS',
    'MOVE_MEMBERS',
    'HOST_CINEMA',
  )

export function defaultSettings(): UserSettings {
  // The clone gives each account its own nested objects; without it, everybody would share those
  // inside DEFAULT_SETTINGS_GROUPS. The groups are spread after the single fields and would win
  // over them, while `keybinds` comes later still and starts empty whatever the groups hold.
  return structuredClone({
    theme: 'midnight',
    accent: null,
    density: 'cozy',
    fontScale: 15,
    zoom: 100,
    reducedMotion: 'system',
    saturation: 100,
    highContrast: false,
    streamerMode: false,
    developerMode: false,
    hour24: true,
    locale: 'tr',
    timezone: DEFAULT_TIME_ZONE,
    communityOrder: [],
    communityFolders: [],
    ...DEFAULT_SETTINGS_GROUPS,
    keybinds: [],
  })
}

/**
 * `passwordHash` is stored exactly as given, so hashing is up to the caller.
 */
export interface NewAccount {
  username: string
  displayName: string
  email: string
  passwordHash: string
  avatarArt: string | null
}

/**
 * Does not check whether the username or email is taken; callers have to do that first. `at` feeds
 * both the id and `createdAt`, so an account can be dated back consistently.
 */
export function createAccount(world: World, given: NewAccount, at = world.now()): Account {
  const { username, displayName, email, passwordHash, avatarArt } = given
  const id = world.newId(at)
  const account: Account = {
    user: {
      id,
      username,
      displayName,
      avatarUrl: null,
      avatarArt,
      bannerUrl: null,
      bannerArt: null,
      accentColor: null,
      flags: 0,
      bot: false,
      locale: 'tr',
      staffRole: null,
      bio: '',
      pronouns: '',
      tags: [],
      createdAt: world.iso(at),
    },
    email,
    emailVerified: true,
    passwordHash,
    backupCodes: null,
    authenticatorKey: null,
    devices: null,
    deactivatedAt: null,
    deletionScheduledAt: null,
    suspension: null,
    erasedAt: null,
    birthDate: { year: 1996, month: 5 },
    birthDateCorrectedAt: null,
    ageBlock: null,
    failedSignIns: 0,
    phone: null,
    ageCheck: null,
    arenaRestriction: null,
    connections: new Map(),
    settings: defaultSettings(),
    status: 'online',
    idle: false,
    customStatus: null,
    activities: [],
    resident: false,
    relations: new Map(),
    closedConversations: new Set(),
    readStates: new Map(),
    notificationSettings: new Map(),
    notifications: [],
    saved: new Map(),
    notes: new Map(),
    gallery: [],
    cosmetics: null,
    hiddenChannels: new Set(),
    communityPrivacy: new Map(),
    pushDevices: [],
    dataExport: null,
  }
  // The map holds the very object that is returned, so later changes to it are changes to the
  // world.
  world.accounts.set(id, account)
  return account
}

/** A file that somebody uploaded earlier. */
export function addFile(
  world: World,
  owner: Account,
  file: { filename: string; contentType: string } & Partial<FileFields>,
) {
  // `bytes` is taken out because the size and url are derived from it. The remaining fields are
  // spread last into the record and so override its defaults, for example `spoiler`.
  const { bytes = null, ...fields } = file
  const fileId = world.newId()
  const key = fileId
  // Without bytes the file gets a fixed size and a null url, since there is nothing to serve. An
  // empty array still counts as bytes: size 0, with a url. The filename is encoded so that it
  // stays one path segment: "a b.png" becomes "a%20b.png".
  world.attachments.set(fileId, {
    id: fileId,
    size: bytes?.length ?? 482_113,
    url: bytes && `/api/v1/media/${fileId}/${key}/${encodeURIComponent(file.filename)}`,
    status: 'READY',
    spoiler: false,
    ownerId: owner.user.id,
    purpose: 'message',
    key,
    bytes,
    messageId: null,
    ...fields,
  })
  return fileId
}

/**
 * Everything but `bytes` goes into the attachment record unchanged.
 */
interface FileFields {
  bytes: Uint8Array | null
  art: string
  width: number
  height: number
  spoiler: boolean
  waveform: number[]
  durationSec: number
}

/**
 * `readOnly` is applied by createChannel, but `private` only by foundCommunity, so whoever calls
 * createChannel directly must pass the overwrites for a private channel. `userLimit` counts only
 * for voice and stage channels, `tags` only for forums.
 */
export interface ChannelPlan {
  name: string
  type?: ChannelType
  private?: boolean
  readOnly?: boolean
  topic?: string
  rateLimitPerUser?: number
  userLimit?: number
  tags?: ForumTag[]
}

export interface RolePlan {
  name: string
  color: string | null
  permissions?: bigint
  hoist?: boolean
  mentionable?: boolean
}

/**
 * Order matters in both lists: categories and their channels are numbered from the top down, and
 * the first role gets the highest position.
 */
export interface CommunityPlan {
  categories: { name: string; channels: ChannelPlan[] }[]
  roles: RolePlan[]
}

/**
 * Numbering starts at 2: if "oyun" and "oyun-2" are taken, the result is "oyun-3". A name that
 * leaves nothing after slugify falls back to "topluluk". The slug is not reserved until its
 * community is stored in the world.
 */
export function uniqueSlug(world: World, name: string): string {
  const base = slugify(name) || 'topluluk'
  let slug = base
  for (let n = 2; world.communityBySlug(slug); n++) slug = `${base}-${n}`
  return slug
}

/**
 * Stores the role in the community as well as returning it. A plan without permissions gives "0",
 * so the role grants nothing by itself.
 */
export function createRole(world: World, community: CommunityState, plan: RolePlan, position: number): Role {
  const role: Role = {
    id: world.newId(),
    communityId: community.id,
    name: plan.name,
    color: plan.color,
    iconUrl: null,
    position,
    permissions: String(plan.permissions ?? 0n),
    isEveryone: false,
    hoist: plan.hoist ?? false,
    mentionable: plan.mentionable ?? false,
    managed: false,
  }
  community.roles.set(role.id, role)
  return role
}

const CAN_SEE = permissionMask('VIEW_CHANNEL')
const CAN_JOIN_ROOMS = permissionMask('CONNECT')
const CAN_WRITE = permissionMask('SEND_MESSAGES')

export const hiddenFromEveryone = (communityId: Snowflake): PermissionOverwrite => ({
  id: communityId,
  type: 'ROLE',
  allow: '0',
  deny: String(CAN_SEE),
})

/** With `joins`, also into rooms that @everyone may not join. */
export const letIn = (id: Snowflake, type: 'ROLE' | 'MEMBER', joins = false): PermissionOverwrite => ({
  id,
  type,
  allow: String(joins ? CAN_SEE | CAN_JOIN_ROOMS : CAN_SEE),
  deny: '0',
})

/** Says of a role or a member whether they write in a channel, beside what its overwrites say already. */
export function overwriteWriting(
  overwrites: PermissionOverwrite[],
  id: Snowflake,
  type: PermissionOverwrite['type'],
  state: 'allow' | 'deny',
) {
  // Matches by id alone; `type` is simply written into the result.
  const index = overwrites.findIndex((overwrite) => overwrite.id === id)
  // When nothing matched, the index is -1 and the lookup yields undefined, so an overwrite that
  // neither allows nor denies anything is the starting point.
  const before = resolveOverwrite(overwrites[index] ?? { id, type, allow: '0', deny: '0' })
  const { allow, deny } = setOverwriteState(before, CAN_WRITE, state)
  // Changes the caller's array in place. A match is replaced where it stands; otherwise the splice
  // begins at the end, where there is nothing to remove, and so appends. With two overwrites and
  // no match, splice(2, 1, …) leaves three.
  overwrites.splice(index < 0 ? overwrites.length : index, 1, { id, type, allow: String(allow), deny: String(deny) })
}

export function createChannel(
  world: World,
  communityId: Snowflake,
  plan: ChannelPlan,
  place: { parentId: Snowflake | null; position: number; overwrites?: PermissionOverwrite[] },
  at = world.now(),
): ChannelState {
  // The channel keeps this array, and the read-only step below may change it, so callers should
  // pass a fresh one for each channel.
  const overwrites = place.overwrites ?? []
  if (plan.readOnly) overwriteWriting(overwrites, communityId, 'ROLE', 'deny')
  const type = plan.type ?? 'TEXT'
  const channel: ChannelState = {
    id: world.newId(at),
    type,
    communityId,
    parentId: place.parentId,
    name: plan.name,
    topic: plan.topic ?? null,
    position: place.position,
    lastMessageId: null,
    overwrites,
    nsfw: false,
    rateLimitPerUser: plan.rateLimitPerUser ?? 0,
  }
  // Only these types carry the extra fields; a `userLimit` planned for a text channel is ignored.
  if (type === 'VOICE' || type === 'STAGE') Object.assign(channel, { bitrate: 64_000, userLimit: plan.userLimit ?? 0 })
  if (type === 'FORUM') Object.assign(channel, { availableTags: plan.tags ?? [], forumRequireTag: false })
  world.channels.set(channel.id, channel)
  return channel
}

/** The sample world knows its channels by name. */
export function channelNamed(world: World, community: CommunityState, name: string) {
  // With duplicate names, the first in the order of channelsOf is taken.
  const channel = world.channelsOf(community.id).find((candidate) => candidate.name === name)
  if (!channel) throw new Error(`no channel ${name} in ${community.name}`)
  return channel
}

export function addWebhook(
  world: World,
  communityId: Snowflake,
  fields: Pick<WebhookState, 'channelId' | 'name' | 'avatarUrl' | 'creatorId'> & Partial<WebhookState>,
): WebhookState {
  // The given fields come last, so they can replace any default, including the id; the map below
  // is therefore keyed by the finished record's id.
  const webhook = {
    id: world.newId(),
    communityId,
    createdAt: world.iso(),
    token: null,
    sourceId: null,
    ...fields,
  }
  world.webhooks.set(webhook.id, webhook)
  return webhook
}

/** New communities begin with these landscapes in turn. */
const LANDSCAPES = ['aurora', 'dunes', 'ocean', 'peaks', 'dusk', 'forest', 'city', 'nebula']
/**
 * Sections not listed here are still part of the layout, only not visible.
 */
const VISIBLE_AT_FIRST = new Set(['hero', 'featured', 'announcement', 'voice', 'upcoming', 'newMembers', 'welcome'])

export function foundCommunity(
  world: World,
  ownerId: Snowflake,
  given: { name: string; description?: string; iconUrl?: string | null; iconArt?: string; bannerArt?: string },
  plan: CommunityPlan,
  at = world.now(),
): CommunityState {
  const id = world.newId(at)
  // The slug and landscape are worked out before the community is stored, so it cannot clash with
  // itself and the count covers only earlier ones. With 8 landscapes, a world of 0 communities
  // gives "aurora", one of 9 gives "dunes" (9 % 8 = 1).
  const community: CommunityState = {
    id,
    name: given.name,
    slug: uniqueSlug(world, given.name),
    description: given.description ?? '',
    longDescription: '',
    iconUrl: given.iconUrl ?? null,
    iconArt: given.iconArt ?? null,
    bannerUrl: null,
    bannerArt: given.bannerArt ?? LANDSCAPES[world.communities.size % LANDSCAPES.length]!,
    verified: false,
    ownerId,
    systemChannelId: null,
    systemChannelFlags: 0,
    defaultNotifications: 'ALL',
    emojis: [],
    tags: [],
    category: 'other',
    preferredLocale: 'tr',
    links: [],
    rulesChannelId: null,
    afkChannelId: null,
    afkTimeout: 300,
    verificationLevel: 0,
    explicitContentFilter: 0,
    discoverable: false,
    discoveryBlocked: false,
    safety: {
      dmSpamFilter: false,
      raidJoinThreshold: 0,
      raidAutoPause: false,
      invitesPausedUntil: null,
      joins: [],
      lastAlertAt: Number.NEGATIVE_INFINITY,
    },
    welcomeText: '',
    layout: {
      sections: HOME_SECTIONS.map((section) => ({ id: section, visible: VISIBLE_AT_FIRST.has(section) })),
      featuredChannelIds: [],
      bannerFocus: { x: 0.5, y: 0.5 },
    },
    createdAt: world.iso(at),
    roles: new Map(),
    members: new Map(),
    bans: new Map(),
    audit: [],
    automodRules: new Map(),
    automodExecutions: [],
    crowd: { members: 0, online: 0 },
  }
  world.communities.set(id, community)
  const everyone = createRole(
    world,
    community,
    { name: '@everyone', color: null, permissions: MEMBER_PERMISSIONS, mentionable: true },
    0,
  )
  community.roles.delete(everyone.id)
  community.roles.set(id, { ...everyone, id, isEveryone: true })
  const roles = plan.roles.map((role, index) => createRole(world, community, role, plan.roles.length - index))
  // The role let into private channels: the first with exactly all permissions, else the first
  // planned one, or undefined if the plan has no roles.
  const leading = roles.find((role) => BigInt(role.permissions) === ALL_PERMISSIONS) ?? roles[0]

  // The owner joins without any role ids; ownership is recorded only in `ownerId`.
  addMember(world, community, ownerId, { at })
  let position = 0
  for (const category of plan.categories) {
    // The category must exist before its channels, which need its id as their parent.
    const parent = createChannel(
      world,
      id,
      { name: category.name, type: 'CATEGORY' },
      { parentId: null, position: position++ },
      at,
    )
    category.channels.forEach((channel, index) => {
      const overwrites = channel.private
        ? [hiddenFromEveryone(id), ...(leading ? [letIn(leading.id, 'ROLE')] : [])]
        : []
      createChannel(world, id, channel, { parentId: parent.id, position: index, overwrites }, at)
    })
  }
  const channels = world.channelsOf(id)
  // Found by this exact name, so renaming the channel in INFO without changing this leaves the
  // field null, as it already is for the "custom" template.
  community.rulesChannelId = channels.find((channel) => channel.name === 'kurallar')?.id ?? null
  // Having no overwrites means neither private nor read-only here. In the "general" template this
  // passes over "kurallar", which denies writing, and "yönetim", which is hidden, and so finds
  // "genel".
  community.systemChannelId =
    channels.find((channel) => channel.type === 'TEXT' && !channel.overwrites.length)?.id ?? null
  return community
}

export function addMember(
  world: World,
  community: CommunityState,
  userId: Snowflake,
  options: { roleIds?: Snowflake[]; nickname?: string; pending?: boolean; at?: number } = {},
) {
  const { roleIds = [], nickname = null, pending = false, at = world.now() } = options
  // Adding somebody who is already a member replaces their entry, so earlier roles, nickname,
  // timeout and joining date are lost.
  community.members.set(userId, { userId, roleIds, nickname, timeoutUntil: null, pending, joinedAt: world.iso(at) })
  const settings = world.accounts.get(userId)?.settings
  // The check keeps a repeated join from listing the community twice. An unknown account is still
  // made a member; only this step is skipped.
  if (settings && !settings.communityOrder.includes(community.id)) settings.communityOrder.push(community.id)
}

/**
 * `more` is spread last and may change the type, as "duyurular" does to become an announcement
 * channel.
 */
const text = (name: string, more: Partial<ChannelPlan> = {}): ChannelPlan => ({ name, type: 'TEXT', ...more })
const voice = (name: string): ChannelPlan => ({ name, type: 'VOICE' })
const INFO = {
  name: 'Bilgi',
  channels: [text('kurallar', { readOnly: true }), text('duyurular', { type: 'ANNOUNCEMENT', readOnly: true })],
}
/**
 * "Yönetici" holds all permissions, which makes it the leading role in every template that uses
 * this list.
 */
const LEADERS: RolePlan[] = [
  { name: 'Yönetici', color: 'role-coral', permissions: ALL_PERMISSIONS, hoist: true },
  { name: 'Moderatör', color: 'role-blue', permissions: MODERATOR_PERMISSIONS, hoist: true, mentionable: true },
]

/**
 * Each entry is a CommunityPlan and can be handed to foundCommunity as it is. INFO and LEADERS are
 * shared between entries, so changing either changes several templates at once.
 */
export const TEMPLATES: ({ id: string; name: string; description: string } & CommunityPlan)[] = [
  {
    id: 'gaming',
    name: 'Oyun',
    description: 'Takım bul, maç konuş, sesli odalarda oyna.',
    categories: [
      INFO,
      { name: 'Sohbet', channels: [text('genel'), text('takım-ara'), text('klipler')] },
      { name: 'Ses', channels: [voice('Lobi'), voice('Takım 1'), voice('Takım 2')] },
    ],
    roles: [...LEADERS, { name: 'Oyuncu', color: 'role-mint' }],
  },
  {
    id: 'creators',
    name: 'Üreticiler',
    description: 'İşlerini paylaş, geri bildirim al, birlikte üret.',
    categories: [
      INFO,
      { name: 'Atölye', channels: [text('genel'), text('vitrin'), { name: 'geri-bildirim', type: 'FORUM' }] },
      { name: 'Ses', channels: [voice('Çalışma Odası'), { name: 'Sahne', type: 'STAGE' }] },
    ],
    roles: [...LEADERS, { name: 'Üretici', color: 'role-violet' }],
  },
  {
    id: 'study',
    name: 'Ders çalışma',
    description: 'Birlikte çalış, soru sor, not paylaş.',
    categories: [
      INFO,
      { name: 'Dersler', channels: [text('genel'), { name: 'sorular', type: 'FORUM' }, text('notlar')] },
      { name: 'Odalar', channels: [voice('Sessiz Çalışma'), voice('Mola')] },
    ],
    roles: [...LEADERS, { name: 'Öğrenci', color: 'role-cyan' }],
  },
  {
    id: 'general',
    name: 'Genel',
    description: 'Her topluluk için sade bir başlangıç.',
    categories: [
      INFO,
      { name: 'Sohbet', channels: [text('genel'), text('yönetim', { private: true })] },
      { name: 'Ses', channels: [voice('Sohbet Odası')] },
    ],
    roles: LEADERS,
  },
  {
    id: 'custom',
    name: 'Boş',
    description: 'Tek kanalla başla, gerisini sen kur.',
    categories: [{ name: 'Kanallar', channels: [text('genel')] }],
    roles: [],
  },
]
