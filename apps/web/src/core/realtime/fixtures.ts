/** Small records for tests and measurements; every field can be replaced. */

import type { GatewayEvent } from '@kelva/contract/gatewayEvents'
import type {
  Channel,
  Community,
  DmChannel,
  Member,
  ReadyPayload,
  Role,
  Snowflake,
  User,
} from '@kelva/contract/records'
import { DEFAULT_SETTINGS_GROUPS, DEFAULT_TIME_ZONE, type UserSettings } from '@kelva/contract/userSettings'
import type { LayeredMap } from './change'

/** An event that carries only what matters to a case. */
export const partialEvent = (name: string, data: unknown = {}) => [name, data] as GatewayEvent

/**
 * The signed-in user of readyOf and the member inside communityOf, so both defaults speak of the
 * same person. The username stays `user1`; only the display name is replaced.
 */
export const ME = userOf('1', { displayName: 'Ada' })

/**
 * `fields` is spread last, here and in the other builders, so a given value wins over the default
 * built from the arguments, even an `id`.
 */
export function userOf(id: Snowflake, fields: Partial<User> = {}): User {
  return { id, username: `user${id}`, displayName: `User ${id}`, avatarUrl: null, avatarArt: null, ...fields }
}

export function memberOf(communityId: Snowflake, user: User, fields: Partial<Member> = {}): Member {
  return { communityId, user, roleIds: [], nickname: null, timeoutUntil: null, pending: false, ...fields }
}

/**
 * `permissions` is a mask written as a decimal string. The default '0' grants nothing, so a test
 * about rights has to pass its own mask through String().
 */
export function roleOf(id: Snowflake, fields: Partial<Role> = {}): Role {
  return {
    id,
    name: `Role ${id}`,
    color: null,
    iconUrl: null,
    position: 0,
    permissions: '0',
    isEveryone: false,
    hoist: false,
    mentionable: false,
    managed: false,
    ...fields,
  }
}

/**
 * Each call makes its own `overwrites` array. selectChannelPermissions caches masks by that array,
 * so channels that share one also share a cache entry.
 */
export function channelOf(communityId: Snowflake, id: Snowflake, fields: Partial<Channel> = {}): Channel {
  return {
    id,
    type: 'TEXT',
    communityId,
    parentId: null,
    name: `channel-${id}`,
    position: 0,
    lastMessageId: null,
    overwrites: [],
    ...fields,
  }
}

/** The store's map of these channels. */
export function channelMapOf(channels: readonly Channel[]): LayeredMap<Channel> {
  // When two channels have the same id, the later one wins.
  return Object.fromEntries(channels.map((channel) => [channel.id, channel])) as LayeredMap<Channel>
}

export function conversationOf(id: Snowflake, recipients: User[], fields: Partial<DmChannel> = {}): DmChannel {
  return { id, type: 'DM', communityId: null, recipients, lastMessageId: null, ...fields }
}

export function communityOf(id: Snowflake, fields: Partial<Community> = {}): Community {
  return {
    id,
    name: `Community ${id}`,
    slug: `community-${id}`,
    iconUrl: null,
    iconArt: null,
    bannerUrl: null,
    bannerArt: null,
    verified: false,
    memberCount: 2,
    onlineCount: 1,
    ownerId: '999',
    systemChannelId: null,
    defaultNotifications: 'ALL',
    emojis: [],
    member: memberOf(id, ME),
    roles: [roleOf(id, { isEveryone: true })],
    channels: [],
    voiceStates: [],
    ...fields,
  }
}

/**
 * The default groups come after the literals and before `fields`: they win over a literal of the
 * same name and lose to what the caller gives.
 */
export function settingsOf(fields: Partial<UserSettings> = {}): UserSettings {
  return {
    theme: 'midnight',
    accent: null,
    density: 'cozy',
    fontScale: 16,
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
    keybinds: [],
    ...DEFAULT_SETTINGS_GROUPS,
    ...fields,
  }
}

/**
 * `calls` is left out, which applyReady takes as no calls.
 */
export function readyOf(fields: Partial<ReadyPayload> = {}): ReadyPayload {
  return {
    sessionId: 'session-1',
    user: ME,
    settings: settingsOf(),
    users: [],
    relationships: [],
    presences: [],
    privateChannels: [],
    communities: [],
    readStates: [],
    notificationSettings: [],
    unreadNotifications: 0,
    ...fields,
  }
}
