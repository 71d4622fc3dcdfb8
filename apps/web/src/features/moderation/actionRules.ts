/** Who may take which action against whom, and the request for it. */
import { ACTION_PERMISSIONS, type ModerationAction } from '@kelva/contract/moderation'
import type { CaseRequest } from '@kelva/contract/moderationRequests'
import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { IsoTime, Snowflake } from '@kelva/contract/records'

const NEW_ACCOUNT_MS = 7 * 86_400_000

/** What is known about the moderator and about the member concerned. */
export interface ModerationActionContext {
  isSelf: boolean
  /** The moderator's permissions in the community. */
  perms: bigint
  /** Their permissions in the channel of the message, where that is known. */
  messagePerms: bigint | null
  isMember: boolean
  /** The moderator's role is above the member's; false without a member. */
  above: boolean
  banned: boolean
  /** The message that would be deleted. */
  message: { id: Snowflake; deleted: boolean } | null
}

type Block = 'self' | 'hierarchy' | 'notMember' | 'banned' | 'noMessage' | 'messageDeleted'

export type ModerationCheck =
  { ok: true } | { ok: false; block: Block } | { ok: false; block: 'permission'; permission: PermissionName }

/** Whether the action is possible now, or else the first reason against it. */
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

/** The request for an action, with only the fields that it needs. */
export function buildCaseBody({ userId, action, reason, reportId, ...input }: CaseInput): CaseRequest {
  return {
    userId,
    action,
    reason: reason.trim(),
    ...(action === 'TIMEOUT' && input.durationSec && { durationSec: input.durationSec }),
    ...(action === 'BAN' && { deleteMessageSeconds: input.deleteMessageSeconds ?? 0 }),
    ...(action === 'DELETE_MESSAGE' && input.messageId && { messageId: input.messageId }),
    ...(reportId && { reportId }),
    // A note does not decide on the report yet.
    ...(reportId && action === 'NOTE' && { resolveReport: false }),
  }
}

const UNITS = [
  ['w', 604_800],
  ['d', 86_400],
  ['h', 3600],
  ['m', 60],
] as const

/** A duration in the largest unit that divides it exactly. */
export function durationParts(seconds: number): { unit: 'w' | 'd' | 'h' | 'm' | 's'; count: number } {
  const fitting = UNITS.find(([, length]) => seconds >= length && seconds % length === 0)
  return fitting ? { unit: fitting[0], count: seconds / fitting[1] } : { unit: 's', count: seconds }
}

export const isNewAccount = (createdAt: IsoTime, now = Date.now()): boolean =>
  now - Date.parse(createdAt) < NEW_ACCOUNT_MS
