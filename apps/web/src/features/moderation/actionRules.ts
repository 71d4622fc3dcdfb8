/** Who may take which action on whom, and what is asked of the platform for it. */
import { ACTION_PERMISSIONS, type ModerationAction } from '@kelva/contract/moderation'
import type { CaseRequest } from '@kelva/contract/moderationRequests'
import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { IsoTime, Snowflake } from '@kelva/contract/records'

const NEW_ACCOUNT_MS = 7 * 86_400_000

/** What is known of the moderator and of the person whom an action would meet. */
export interface ModerationActionContext {
  isSelf: boolean
  /** The moderator's rights in the community. */
  perms: bigint
  /** Their rights in the channel of the message, where that is known. */
  messagePerms: bigint | null
  isMember: boolean
  /** The moderator stands above the member; false where there is none. */
  above: boolean
  banned: boolean
  /** The message that would be deleted. */
  message: { id: Snowflake; deleted: boolean } | null
}

type Block = 'self' | 'hierarchy' | 'notMember' | 'banned' | 'noMessage' | 'messageDeleted'

export type ModerationCheck =
  { ok: true } | { ok: false; block: Block } | { ok: false; block: 'permission'; permission: PermissionName }

/** Whether the action may be taken now, or the first thing that stands in its way. */
export function checkModerationAction(action: ModerationAction, context: ModerationActionContext): ModerationCheck {
  const { isSelf, perms, messagePerms, isMember, above, banned, message } = context
  const blocked = (block: Block): ModerationCheck => ({ ok: false, block })
  if (isSelf) return blocked('self')

  const permission = ACTION_PERMISSIONS[action]
  const held = action === 'DELETE_MESSAGE' ? (messagePerms ?? perms) : perms
  if (permission && !hasPermission(held, PERMISSION_FLAGS[permission])) {
    return { ok: false, block: 'permission', permission }
  }

  switch (action) {
    case 'NOTE':
      return { ok: true }
    case 'DELETE_MESSAGE':
      if (!message) return blocked('noMessage')
      if (message.deleted) return blocked('messageDeleted')
      break
    case 'BAN':
      if (banned) return blocked('banned')
      break
    default:
      if (!isMember) return blocked('notMember')
  }
  return isMember && !above ? blocked('hierarchy') : { ok: true }
}

interface CaseInput {
  userId: Snowflake
  action: ModerationAction
  reason: string
  durationSec?: number | null
  deleteMessageSeconds?: CaseRequest['deleteMessageSeconds'] | null
  reportId?: Snowflake | null
  messageId?: Snowflake | null
}

/** The request for an action, with only the fields that belong to it. */
export function buildCaseBody({ userId, action, reason, reportId, ...input }: CaseInput): CaseRequest {
  return {
    userId,
    action,
    reason: reason.trim(),
    ...(action === 'TIMEOUT' && input.durationSec && { durationSec: input.durationSec }),
    ...(action === 'BAN' && { deleteMessageSeconds: input.deleteMessageSeconds ?? 0 }),
    ...(action === 'DELETE_MESSAGE' && input.messageId && { messageId: input.messageId }),
    ...(reportId && { reportId }),
    // Whoever writes something down about a report has not yet decided on it.
    ...(reportId && action === 'NOTE' && { resolveReport: false }),
  }
}

const UNITS = [
  ['w', 604_800],
  ['d', 86_400],
  ['h', 3600],
  ['m', 60],
] as const

/** A duration in the largest unit that it fills exactly. */
export function durationParts(seconds: number): { unit: 'w' | 'd' | 'h' | 'm' | 's'; count: number } {
  const fitting = UNITS.find(([, length]) => seconds >= length && seconds % length === 0)
  return fitting ? { unit: fitting[0], count: seconds / fitting[1] } : { unit: 's', count: seconds }
}

export const isNewAccount = (createdAt: IsoTime, now = Date.now()): boolean =>
  now - Date.parse(createdAt) < NEW_ACCOUNT_MS
