import { PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import {
  CHANNEL_OVERWRITE_PERMISSIONS,
  hasPermission,
  PERMISSION_FLAGS,
  PERMISSION_NAMES,
  type PermissionName,
} from '@kelva/contract/permissions'
import type { ChannelType } from '@kelva/contract/records'

const OVERWRITABLE = PERMISSION_NAMES.filter((name) =>
  hasPermission(CHANNEL_OVERWRITE_PERMISSIONS, PERMISSION_FLAGS[name]),
)

/** The flags that an overwrite can set in a channel of the type, in bit order. Categories pass all on to channels. */
export function overwritableFlags(type: ChannelType): readonly PermissionName[] {
  if (type === 'CATEGORY') return OVERWRITABLE
  const isVoice = type === 'VOICE' || type === 'STAGE'
  return OVERWRITABLE.filter((name) => {
    if (PERMISSION_INFO[name].group === (isVoice ? 'text' : 'voice')) return false
    return isVoice || (name !== 'MANAGE_EVENTS' && name !== 'CREATE_EVENTS')
  })
}
