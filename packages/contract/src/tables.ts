/** Closed value sets that the server and several screens share. Screens offer their values in this order. */

/** Channel types that a person can create; threads and conversations come about in other ways. */
export const CHANNEL_TYPES = ['TEXT', 'VOICE', 'CATEGORY', 'ANNOUNCEMENT', 'FORUM', 'STAGE'] as const

/** Community channels that hold messages: their names are slugs, and only they have a topic. */
export const MESSAGE_CHANNEL_TYPES = ['TEXT', 'ANNOUNCEMENT', 'FORUM'] as const
export const isMessageChannel = (type: string) => (MESSAGE_CHANNEL_TYPES as readonly string[]).includes(type)

export const COMMUNITY_CATEGORIES = [
  'gaming',
  'technology',
  'music',
  'art',
  'entertainment',
  'education',
  'creators',
  'development',
  'lifestyle',
  'sports',
  'movies',
  'study',
  'other',
] as const
export type CommunityCategory = (typeof COMMUNITY_CATEGORIES)[number]

export const COMMUNITY_PURPOSES = ['friends', 'gaming', 'creators', 'community', 'study', 'professional'] as const
export type CommunityPurpose = (typeof COMMUNITY_PURPOSES)[number]

export const COMMUNITY_TEMPLATE_KINDS = ['gaming', 'creators', 'study', 'general', 'custom'] as const
export type CommunityTemplateKind = (typeof COMMUNITY_TEMPLATE_KINDS)[number]

export const HOME_SECTIONS = [
  'hero',
  'featured',
  'announcement',
  'voice',
  'upcoming',
  'popular',
  'media',
  'newMembers',
  'welcome',
] as const
export type HomeSection = (typeof HOME_SECTIONS)[number]

/** In seconds. */
export const AFK_TIMEOUT_OPTIONS = [60, 300, 900, 1800, 3600] as const

export const NOTIFICATION_TABS = ['all', 'mentions', 'replies', 'events', 'system'] as const
export type NotificationListTab = (typeof NOTIFICATION_TABS)[number]

export const INBOX_TABS = ['mentions', 'unread', 'threads', 'saved'] as const
export type InboxTab = (typeof INBOX_TABS)[number]

/** Bits of a community's `systemChannelFlags`. A set bit keeps that kind of message away. */
export const SYSTEM_CHANNEL_FLAGS = { SUPPRESS_JOIN_MESSAGES: 1, SUPPRESS_EVENT_MESSAGES: 2 } as const

/** Bits of a message's `flags`. */
export const MessageFlags = {
  SUPPRESS_EMBEDS: 1,
  EPHEMERAL: 2,
  /** Published to the channels that follow its channel. */
  CROSSPOSTED: 4,
  URGENT: 8,
  SUPPRESS_NOTIFICATIONS: 16,
} as const

export const AUDIT_ACTIONS = [
  'COMMUNITY_UPDATE',
  'CHANNEL_CREATE',
  'CHANNEL_UPDATE',
  'CHANNEL_DELETE',
  'OVERWRITE_CREATE',
  'OVERWRITE_UPDATE',
  'OVERWRITE_DELETE',
  'MEMBER_KICK',
  'MEMBER_PRUNE',
  'MEMBER_BAN_ADD',
  'MEMBER_BAN_REMOVE',
  'MEMBER_UPDATE',
  'MEMBER_ROLE_UPDATE',
  'MEMBER_MOVE',
  'MEMBER_DISCONNECT',
  'ROLE_CREATE',
  'ROLE_UPDATE',
  'ROLE_DELETE',
  'INVITE_CREATE',
  'INVITE_DELETE',
  'WEBHOOK_CREATE',
  'WEBHOOK_UPDATE',
  'WEBHOOK_DELETE',
  'EMOJI_CREATE',
  'EMOJI_UPDATE',
  'EMOJI_DELETE',
  'MESSAGE_DELETE',
  'MESSAGE_BULK_DELETE',
  'MESSAGE_PIN',
  'MESSAGE_UNPIN',
  'EVENT_CREATE',
  'EVENT_UPDATE',
  'EVENT_DELETE',
  'THREAD_CREATE',
  'THREAD_UPDATE',
  'THREAD_DELETE',
  'AUTOMOD_RULE_CREATE',
  'AUTOMOD_RULE_UPDATE',
  'AUTOMOD_RULE_DELETE',
  'AUTOMOD_BLOCK_MESSAGE',
  'AUTOMOD_TIMEOUT',
  'AUTOMOD_SEND_ALERT',
  'MEMBER_WARN',
  'MODERATION_NOTE',
  'REPORT_UPDATE',
  'COMMUNITY_RAID_ALERT',
  'BOARD_CREATE',
  'BOARD_UPDATE',
  'BOARD_DELETE',
  'RECORDING_START',
  'RECORDING_STOP',
  'RECORDING_DELETE',
] as const
export type AuditAction = (typeof AUDIT_ACTIONS)[number]

export const isAuditAction = (code: string): code is AuditAction => (AUDIT_ACTIONS as readonly string[]).includes(code)

export const CATEGORY_ICONS = {
  gaming: 'gamepad',
  technology: 'monitor',
  music: 'music',
  art: 'palette',
  entertainment: 'video',
  education: 'globe',
  creators: 'sparkle',
  development: 'code',
  lifestyle: 'star',
  sports: 'trophy',
  movies: 'film',
  study: 'clock',
  other: 'grid',
} as const satisfies Record<CommunityCategory, string>

/** The discovery category of each interest tag, by its exact name. */
export const TAG_CATEGORIES: ReadonlyMap<string, CommunityCategory> = new Map([
  ['Oyun', 'gaming'],
  ['Espor', 'gaming'],
  ['Müzik', 'music'],
  ['Film', 'movies'],
  ['Anime', 'entertainment'],
  ['Yazılım', 'development'],
  ['Teknoloji', 'technology'],
  ['Bilim', 'education'],
  ['Tasarım', 'art'],
  ['Fotoğraf', 'art'],
  ['Sanat', 'art'],
  ['Kitap', 'lifestyle'],
  ['Seyahat', 'lifestyle'],
  ['Spor', 'sports'],
  ['Çalışma', 'study'],
])

/** Whether a value from an address is a discovery category. */
export function isCommunityCategory(value: string | null | undefined): value is CommunityCategory {
  return (COMMUNITY_CATEGORIES as readonly (string | null | undefined)[]).includes(value)
}

/** The categories of the tags, each once, in the order of the tags. */
export function categoriesFromTags(tags: readonly string[]): CommunityCategory[] {
  const categories = tags.map((tag) => TAG_CATEGORIES.get(tag)).filter((category) => category !== undefined)
  return [...new Set(categories)]
}
