/** The author's look in a row, and whether the message mentions the reader. */

import { PERMISSION_FLAGS, parsePermissions } from '@kelva/contract/permissions'
import type { MessageRecord, Role, Snowflake } from '@kelva/contract/records'
import type { BadgeTone } from '@kelva/ui'
import { highestRole } from '../../../core/realtime/views'

type Roles = Readonly<Record<Snowflake, Role>>

const MODERATOR_BADGE_PERMISSIONS = [
  'ADMINISTRATOR',
  'MANAGE_MESSAGES',
  'KICK_MEMBERS',
  'BAN_MEMBERS',
  'MODERATE_MEMBERS',
  'MANAGE_COMMUNITY',
] as const
const MODERATOR_MASK = MODERATOR_BADGE_PERMISSIONS.reduce((mask, name) => mask | PERMISSION_FLAGS[name], 0n)

export interface AuthorBadge {
  label: string
  tone: BadgeTone
}

/** The highest role that is listed separately in the member list and lets its holder moderate. */
export function moderatorBadge(roles: Roles, roleIds: readonly Snowflake[]): AuthorBadge | null {
  const role = highestRole(
    roles,
    roleIds,
    ({ hoist, permissions }) => hoist && (parsePermissions(permissions) & MODERATOR_MASK) !== 0n,
  )
  if (!role) return null
  const isPlainModerator = /^moderat(ö|o)r$/iu.test(role.name.trim())
  const isAdministrator = (parsePermissions(role.permissions) & PERMISSION_FLAGS.ADMINISTRATOR) !== 0n
  return { label: isPlainModerator ? 'Mod' : role.name, tone: isAdministrator ? 'accent' : 'neutral' }
}

/** The colour of the highest role that has one. */
export function topRoleColor(roles: Roles, roleIds: readonly Snowflake[]): string | null {
  return highestRole(roles, roleIds, ({ color }) => !!color)?.color ?? null
}

export function mentionsMe(message: MessageRecord, meId: Snowflake | null, myRoleIds: readonly Snowflake[]): boolean {
  if (!meId || message.author?.id === meId) return false
  return (
    message.mentionEveryone ||
    message.mentions?.includes(meId) ||
    message.mentionRoles?.some((id) => myRoleIds.includes(id)) ||
    (!!message.replyPing && message.reference?.author?.id === meId)
  )
}

/** Where a published announcement was written. */
export interface CrosspostSource {
  messageId: Snowflake
  channelId: Snowflake
  communityId: Snowflake
  communityName: string
  channelName: string
}

/** The original of an announcement that was copied here; null for every other message. */
export function crosspostSource(message: Pick<MessageRecord, 'webhookId' | 'meta'>): CrosspostSource | null {
  const source = message.webhookId ? message.meta?.crosspost : null
  if (typeof source !== 'object' || source === null) return null
  const fields = source as Record<keyof CrosspostSource, unknown>
  const { messageId, channelId } = fields
  if (typeof messageId !== 'string' || typeof channelId !== 'string') return null
  const text = (value: unknown) => (typeof value === 'string' ? value : '')
  return {
    messageId,
    channelId,
    communityId: text(fields.communityId),
    communityName: text(fields.communityName),
    channelName: text(fields.channelName),
  }
}
