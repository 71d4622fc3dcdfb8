/** What the screens of the staff offer to choose from, and what the platform accepts. Every list keeps its order. */

/** Days that statistics look back. */
export const STAFF_RANGE_DAYS = [7, 30, 90] as const
/**
 * Derived from the list, so the two cannot drift apart: `as const` keeps the literals and gives 7
 * | 30 | 90, where a plain array would give number.
 */
export type StaffRangeDays = (typeof STAFF_RANGE_DAYS)[number]
export const STAFF_RANGE_DEFAULT: StaffRangeDays = 30

// ── People and communities ──────────────────────────────────────────────────────────────────────────────────────────

export const USER_FILTERS = ['all', 'staff', 'suspended', 'deactivated', 'deleting'] as const
/**
 * Not the same set as the states below: `all` and `staff` are no states, and the state `purged`
 * has no filter of its own.
 */
export type UserFilter = (typeof USER_FILTERS)[number]

export const USER_STATES = ['active', 'suspended', 'deactivated', 'deleting', 'purged'] as const
/**
 * Types the `state` of a staff user row, so a new state here reaches the code that reads those
 * rows.
 */
export type UserState = (typeof USER_STATES)[number]

/** Only a second person can make a suspension permanent. */
export const SUSPEND_DURATIONS = ['1d', '7d', '30d', 'permanent'] as const
export type SuspendDuration = (typeof SUSPEND_DURATIONS)[number]

/** Names of `UserFlags`. */
export const GRANTABLE_BADGES = ['VERIFIED', 'VERIFIED_DEV', 'EARLY_MEMBER', 'CREATOR', 'MODERATOR_PROGRAM'] as const
export type GrantableBadge = (typeof GRANTABLE_BADGES)[number]

export const COMMUNITY_FILTERS = ['all', 'suspended', 'discoverable', 'verified'] as const
/**
 * Apart from `all`, the names match flags that a community row carries; one community can have
 * several of them at once.
 */
export type CommunityFilter = (typeof COMMUNITY_FILTERS)[number]

export const COMMUNITY_SORTS = ['new', 'members'] as const
export type CommunitySort = (typeof COMMUNITY_SORTS)[number]

export const STAFF_NOTE_TARGETS = ['USER', 'COMMUNITY'] as const
export type StaffNoteTarget = (typeof STAFF_NOTE_TARGETS)[number]
/** Characters. */
export const STAFF_NOTE_MAX = 2000

// ── Who writes to the platform ──────────────────────────────────────────────────────────────────────────────────────

export const CONTACT_STATUSES = ['NEW', 'IN_PROGRESS', 'RESOLVED'] as const
export type ContactStatus = (typeof CONTACT_STATUSES)[number]

export const PRIVACY_REQUEST_KINDS = ['ACCESS', 'CORRECTION', 'DELETION', 'OBJECTION', 'OTHER'] as const
export type PrivacyRequestKind = (typeof PRIVACY_REQUEST_KINDS)[number]

export const PRIVACY_REQUEST_STATUSES = ['OPEN', 'IN_PROGRESS', 'DONE', 'REJECTED'] as const
export type PrivacyRequestStatus = (typeof PRIVACY_REQUEST_STATUSES)[number]

/** `kep` is registered electronic mail. */
export const PRIVACY_CHANNELS = ['email', 'contact', 'post', 'kep', 'other'] as const
export type PrivacyChannel = (typeof PRIVACY_CHANNELS)[number]

export const PRIVACY_FILTERS = ['open', 'overdue', 'closed', 'all'] as const
/**
 * These are no statuses: `overdue` and `closed` have no entry of that name among the request
 * statuses, so a filter value cannot be compared with a status directly.
 */
export type PrivacyFilter = (typeof PRIVACY_FILTERS)[number]

// ── Announcements ───────────────────────────────────────────────────────────────────────────────────────────────────

/** `staff` is for trying an announcement out. */
export const ANNOUNCEMENT_SEGMENTS = [
  'all',
  'locale-tr',
  'locale-en',
  'active-7',
  'active-30',
  'owners',
  'staff',
] as const
/**
 * The same list feeds the enum of the announcement schema, so an added segment is accepted in
 * requests at once and widens this type too.
 */
export type AnnouncementSegment = (typeof ANNOUNCEMENT_SEGMENTS)[number]

// ── Arena ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export const REVIEW_FLAG_FILTERS = ['open', 'resolved', 'all'] as const
export type ReviewFlagFilter = (typeof REVIEW_FLAG_FILTERS)[number]

export const ARENA_RESTRICTIONS = ['7d', '30d', 'indefinite'] as const
/**
 * Spreading a constant tuple keeps its literals and order, which gives none, 7d, 30d, indefinite.
 * A length added to the list above appears here as well.
 */
export const REVIEW_FLAG_RESTRICTIONS = ['none', ...ARENA_RESTRICTIONS] as const
export type ReviewFlagRestriction = (typeof REVIEW_FLAG_RESTRICTIONS)[number]

// ── Economy ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export const RISK_FLAG_FILTERS = ['open', 'resolved', 'all'] as const
export type RiskFlagFilter = (typeof RISK_FLAG_FILTERS)[number]

/** Icon names. */
export const MARKET_ITEM_ICONS = [
  'moon',
  'sun',
  'flame',
  'trophy',
  'music',
  'gamepad',
  'globe',
  'film',
  'palette',
  'chat',
  'gift',
  'reaction',
  'video',
  'image',
  'keyboard',
  'calendar',
  'location',
  'stage',
  'poll',
  'send',
] as const
/**
 * The input schemas for market items check `icon` against this list, so a name removed here is
 * refused the next time an item is saved with it.
 */
export type MarketItemIcon = (typeof MARKET_ITEM_ICONS)[number]

export const QUEST_SOURCES = ['PLATFORM', 'SPONSOR'] as const
/**
 * The quest schema ties rules to `SPONSOR`: such a quest needs a sponsor's name, and a link quest
 * needs this source.
 */
export type QuestSource = (typeof QUEST_SOURCES)[number]

export const QUEST_GOAL_TYPES = [
  'VOICE_MINUTES',
  'JOIN_EVENT',
  'HOST_EVENT',
  'INVITE_ACTIVATED',
  'LINK_CLICK_AND_RETURN',
  'MANUAL_VERIFY',
] as const
/**
 * `LINK_CLICK_AND_RETURN` carries extra conditions in the quest schema: a sponsor as its source
 * and an https link.
 */
export type QuestGoalType = (typeof QUEST_GOAL_TYPES)[number]
