/** Moving people between voice channels: the permission, the possible rooms, and the menu entries. */

import type { Channel, Snowflake } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { channelsInOrder } from '../../../core/communities/communityChannels'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import type { GatewayState } from '../../../core/realtime/store'

/** The voice channel of the community that somebody is in. */
export function voiceChannelOf(state: GatewayState, communityId: Snowflake, userId: Snowflake): Snowflake | null {
  for (const channelId in state.voice) {
    if (state.voice[channelId]![userId] && state.channels[channelId]?.communityId === communityId) return channelId
  }
  return null
}

export function canMoveVoiceMember(state: GatewayState, from: Snowflake, to: Snowflake): boolean {
  return (
    from !== to &&
    selectHasChannelPermission(state, from, 'MOVE_MEMBERS') &&
    selectHasChannelPermission(state, to, 'MOVE_MEMBERS')
  )
}

/** The voice and stage channels in sidebar order. */
export function voiceChannelsOf(state: GatewayState, communityId: Snowflake): Channel[] {
  return channelsInOrder(state, communityId).filter(({ type }) => type === 'VOICE' || type === 'STAGE')
}

/** Entries that move somebody to another room or out of voice; none without the right to. `t` translates `voice`. */
export function voiceMoveMenuItems(
  state: GatewayState,
  communityId: Snowflake,
  userId: Snowflake,
  t: TFunction,
  onMove: (channelId: Snowflake | null) => void,
): MenuEntry[] {
  const from = voiceChannelOf(state, communityId, userId)
  if (!from || userId === state.me?.id || !selectHasChannelPermission(state, from, 'MOVE_MEMBERS')) return []
  const targets = voiceChannelsOf(state, communityId).filter(({ id }) => canMoveVoiceMember(state, from, id))
  return [
    {
      id: 'voice-move',
      icon: 'voice-channel',
      label: t('voice:moderate.moveTo'),
      disabled: targets.length === 0,
      items: targets.map(({ id, type, name }) => ({
        id: `voice-move-${id}`,
        icon: type === 'STAGE' ? 'stage' : 'voice-channel',
        label: name,
        onSelect: () => onMove(id),
      })),
    },
    {
      id: 'voice-disconnect',
      icon: 'leave-call',
      label: t('voice:moderate.disconnect'),
      danger: true,
      onSelect: () => onMove(null),
    },
    '-',
  ]
}
