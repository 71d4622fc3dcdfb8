import { PERMISSION_INFO } from '../../../core/domain/permissionInfo'
import {
  CHANNEL_OVERWRITE_PERMISSIONS,
  hasPermission,
  PERMISSION_FLAGS,
  PERMISSION_NAMES,
  type PermissionName,
} from '../../../core/domain/permissions'
import type { ChannelType } from '../../../core/records'

const OVERWRITABLE = PERMISSION_NAMES.filter((name) =>
  hasPermission(CHANNEL_OVERWRITE_PERMISSIONS, PERMISSION_FLAGS[name]),
)

/** What an overwrite can set in a channel of the type, in bit order. Categories pass everything on to their channels. */
export function overwritableFlags(type: ChannelType): readonly PermissionName[] {
  if (type === 'CATEGORY') return OVERWRITABLE
  const isVoice = type === 'VOICE' || type === 'STAGE'
  return OVERWRITABLE.filter((name) => {
    if (PERMISSION_INFO[name].group === (isVoice ? 'text' : 'voice')) return false
    return isVoice || (name !== 'MANAGE_EVENTS' && name !== 'CREATE_EVENTS')
  })
}
