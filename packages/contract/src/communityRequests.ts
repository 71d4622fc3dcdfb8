/**
 * The bodies and queries of the community endpoints, with their limits and the messages that forms show: what forms check
 * before they send, and what the platform accepts.
 */

import { ROLE_COLORS } from '@kelva/tokens/roleColors'
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { DELETE_MESSAGE_WINDOWS, INVITE_EXPIRY_OPTIONS, INVITE_MAX_USES_OPTIONS, LIMITS } from './limits'
import { isoDateTimeSchema, oneOf, pageLimitSchema, reasonSchema, trimmed, whole } from './requestFields'
import { SNOWFLAKE_PATTERN } from './snowflake'
import {
  AFK_TIMEOUT_OPTIONS,
  AUDIT_ACTIONS,
  CHANNEL_TYPES,
  COMMUNITY_CATEGORIES,
  COMMUNITY_PURPOSES,
  COMMUNITY_TEMPLATE_KINDS,
  HOME_SECTIONS,
} from './tables'
import { isAllowedLinkUrl, isHexColor, isVisible } from './validators'

const NAME_MAX = 100
const LONG_TEXT_MAX = 2000
const EMOJI_MAX = 64
const POSITION_MAX = 10_000
/** Roles and members let into a private channel, each. */
const ADMITTED_MAX = 25
const LISTED_IDS_MAX = 100
const FEATURED_CHANNELS_MAX = 3

// ── Fields that several requests share ──────────────────────────────────────────────────────────────────────────────

const permissionMask = z.string().regex(/^\d{1,20}$/, 'İzinler ondalık sayı olarak gönderilmeli.')

const roleColor = z
  .string()
  .trim()
  .refine(
    (color) => (ROLE_COLORS as readonly string[]).includes(color) || isHexColor(color),
    'Renk bir rol rengi veya #RRGGBB olmalı.',
  )

const communityName = z
  .string()
  .trim()
  .min(LIMITS.communityNameMin, 'Topluluk adı en az 2 karakter olmalı.')
  .max(LIMITS.communityNameMax, 'Topluluk adı en fazla 100 karakter olabilir.')

const channelName = z
  .string()
  .trim()
  .min(1, 'Kanal adı gerekli.')
  .max(NAME_MAX, 'Kanal adı en fazla 100 karakter olabilir.')

const roleName = trimmed(NAME_MAX).min(1)
const twoStepCode = trimmed(20)

// ── Communities ─────────────────────────────────────────────────────────────────────────────────────────────────────

/** POST /communities */
export const CreateCommunityRequest = z.object({
  name: communityName,
  template: z.enum(COMMUNITY_TEMPLATE_KINDS).default('general'),
  description: trimmed(LIMITS.communityDescription).optional(),
  iconAttachmentId: idSchema.optional(),
  purpose: z.enum(COMMUNITY_PURPOSES).optional(),
})

export const CommunityLink = z.object({
  label: trimmed(LIMITS.linkLabelLength).min(1),
  url: trimmed(LIMITS.linkLength).refine(isAllowedLinkUrl, 'Bağlantı http(s) ile başlamalı.'),
})

/** PATCH /communities/:id */
export const CommunityPatch = z
  .object({
    name: communityName,
    description: trimmed(LIMITS.communityDescription),
    longDescription: z.string().max(LIMITS.communityLongDescription),
    tags: z.array(trimmed(LIMITS.tagLength).min(1)).max(LIMITS.communityTags, 'En fazla 5 etiket ekleyebilirsin.'),
    category: z.enum(COMMUNITY_CATEGORIES),
    preferredLocale: z.enum(['tr', 'en']),
    verificationLevel: whole(0, 4),
    explicitContentFilter: whole(0, 2),
    defaultNotifications: z.enum(['ALL', 'MENTIONS']),
    systemChannelId: idSchema.nullable(),
    systemChannelFlags: whole(0, 255),
    rulesChannelId: idSchema.nullable(),
    afkChannelId: idSchema.nullable(),
    afkTimeout: oneOf(AFK_TIMEOUT_OPTIONS, 'AFK süresi 1, 5, 15, 30 veya 60 dakika olabilir.'),
    discoverable: z.boolean(),
    welcomeText: z.string().max(LONG_TEXT_MAX),
    bannerArt: z.string().max(32).nullable(),
    iconAttachmentId: idSchema.nullable(),
    bannerAttachmentId: idSchema.nullable(),
    links: z.array(CommunityLink).max(LIMITS.communityLinks),
  })
  .partial()

/** DELETE /communities/:id, with the community's name typed again. */
export const DeleteCommunityRequest = z.object({
  name: trimmed(LIMITS.communityNameMax).min(1),
  code: twoStepCode.optional(),
})

/** POST /communities/:id/transfer */
export const TransferOwnershipRequest = z.object({
  userId: idSchema,
  password: z.string().min(1),
  code: twoStepCode.optional(),
})

const fraction = z.number().min(0).max(1)
const BannerFocus = z.object({ x: fraction, y: fraction })

/** PUT /communities/:id/home */
export const HomeLayout = z.object({
  sections: z
    .array(z.object({ id: z.enum(HOME_SECTIONS), visible: z.boolean() }))
    .max(HOME_SECTIONS.length)
    .refine(
      (sections) => new Set(sections.map(({ id }) => id)).size === sections.length,
      'Bir bölüm yalnızca bir kez yer alabilir.',
    ),
  featuredChannelIds: z.array(idSchema).max(FEATURED_CHANNELS_MAX, 'En fazla 3 kanal öne çıkarılabilir.').default([]),
  welcomeText: z.string().max(LONG_TEXT_MAX).optional(),
  bannerFocus: BannerFocus.optional(),
})

// ── Channels ────────────────────────────────────────────────────────────────────────────────────────────────────────

/** A new tag has no identifier yet. */
const ForumTag = z.object({
  id: trimmed(32).min(1).optional(),
  name: trimmed(20).min(1),
  emoji: z.string().max(EMOJI_MAX).nullish(),
  moderated: z.boolean().optional(),
})

const channelFields = {
  topic: z.string().max(LIMITS.channelTopicLength),
  nsfw: z.boolean(),
  rateLimitPerUser: whole(0, LIMITS.slowmodeMaxSeconds),
  bitrate: whole(8000, 384_000),
  userLimit: whole(0, 99),
}

/** POST /communities/:id/channels */
export const CreateChannelRequest = z.object({
  ...z.object(channelFields).partial().shape,
  name: channelName,
  type: z.enum(CHANNEL_TYPES).default('TEXT'),
  parentId: idSchema.nullish(),
  private: z.boolean().default(false),
  roleIds: z.array(idSchema).max(ADMITTED_MAX).default([]),
  userIds: z.array(idSchema).max(ADMITTED_MAX).default([]),
  syncWithCategory: z.boolean().default(true),
})

/** PATCH /channels/:id */
export const ChannelPatch = z
  .object({
    ...channelFields,
    name: channelName,
    parentId: idSchema.nullable(),
    position: whole(0, POSITION_MAX),
    defaultReactionEmoji: z.string().max(EMOJI_MAX).nullable(),
    availableTags: z.array(ForumTag).max(LIMITS.forumTags),
    defaultSortOrder: z.enum(['activity', 'created']).nullable(),
    defaultLayout: z.enum(['list', 'grid']).nullable(),
    forumRequireTag: z.boolean(),
    e2ee: z.boolean(),
    stageTopic: z.string().max(LIMITS.stageTopicLength).nullable(),
    /** Copies the category's overwrites again. */
    syncWithCategory: z.literal(true),
  })
  .partial()

/** PATCH /communities/:id/channels. Without a `parentId` a channel keeps its category; null takes it out. */
export const ChannelPositionUpdate = z
  .array(z.object({ id: idSchema, position: whole(0, POSITION_MAX), parentId: idSchema.nullish() }))
  .min(1)
  .max(LIMITS.channelsPerCommunity)

/** PUT /channels/:channelId/permissions/:targetId */
export const OverwriteRequest = z.object({
  type: z.enum(['ROLE', 'MEMBER']),
  allow: permissionMask.default('0'),
  deny: permissionMask.default('0'),
})

/** PUT /communities/:id/channel-follows/:channelId */
export const ChannelFollowPatch = z.object({ hidden: z.boolean() })

// ── Roles ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const roleFields = { color: roleColor, hoist: z.boolean(), mentionable: z.boolean(), permissions: permissionMask }

/** POST /communities/:id/roles */
export const CreateRoleRequest = z.object({
  ...z.object(roleFields).partial().shape,
  name: roleName.default('yeni rol'),
})

/** PATCH /communities/:id/roles/:roleId */
export const RolePatch = z.object({ ...roleFields, name: roleName, iconAttachmentId: idSchema.nullable() }).partial()

/** PATCH /communities/:id/roles. Position 0 is @everyone's. */
export const RolePositionUpdate = z
  .array(z.object({ id: idSchema, position: whole(1, POSITION_MAX) }))
  .min(1)
  .max(LIMITS.rolesPerCommunity)

// ── Members ─────────────────────────────────────────────────────────────────────────────────────────────────────────

const isIdList = (text: string) => {
  const ids = text.split(',')
  return ids.length <= LISTED_IDS_MAX && ids.every((id) => SNOWFLAKE_PATTERN.test(id))
}

/** GET /communities/:id/members */
export const MemberListQuery = z.object({
  query: trimmed(LIMITS.memberSearchLength).optional(),
  roleId: idSchema.optional(),
  /** Joined by commas. */
  userIds: z.string().refine(isIdList, 'Geçersiz kimlik listesi.').optional(),
  after: idSchema.optional(),
  limit: pageLimitSchema,
})

/** PATCH /communities/:id/members/:userId */
export const MemberPatch = z
  .object({
    // One that shows nothing is none, as an empty one is.
    nickname: trimmed(LIMITS.nicknameLength)
      .overwrite((name) => (isVisible(name) ? name : ''))
      .nullable(),
    roleIds: z.array(idSchema).max(LIMITS.rolesPerCommunity),
    timeoutUntil: isoDateTimeSchema.nullable(),
    mute: z.boolean(),
    deaf: z.boolean(),
    reason: reasonSchema,
  })
  .partial()

/** DELETE /communities/:id/members/:userId */
export const KickRequest = z.object({ reason: reasonSchema.optional() })

/** PUT /communities/:id/bans/:userId */
export const BanRequest = z.object({
  reason: reasonSchema.optional(),
  deleteMessageSeconds: oneOf(DELETE_MESSAGE_WINDOWS, 'Mesaj silme süresi: yok, 1 saat, 24 saat veya 7 gün.').default(
    0,
  ),
})

/** GET /communities/:id/bans */
export const BanListQuery = z.object({ after: idSchema.optional(), limit: pageLimitSchema })

// ── Invites and the audit log ───────────────────────────────────────────────────────────────────────────────────────

/** POST /channels/:id/invites. An empty body asks for a week, any number of uses and lasting membership. */
export const CreateInviteRequest = z.object({
  maxAgeSec: oneOf(INVITE_EXPIRY_OPTIONS, 'Geçerlilik süresi listedeki seçeneklerden biri olmalı.').default(604_800),
  maxUses: oneOf(INVITE_MAX_USES_OPTIONS, 'Kullanım sınırı listedeki seçeneklerden biri olmalı.').default(0),
  temporary: z.boolean().default(false),
})

/** The code in the address of an invite. */
export const InviteCode = z.string().regex(/^[a-z0-9]{4,32}$/i, 'Geçersiz davet kodu.')

/** GET /communities/:id/audit-log */
export const AuditLogQuery = z.object({
  actorId: idSchema.optional(),
  action: z.enum(AUDIT_ACTIONS).optional(),
  targetId: idSchema.optional(),
  before: idSchema.optional(),
  limit: pageLimitSchema,
})
