import type { MenuEntry } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/i18n'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Snowflake } from '../../../core/records'
import { useVoiceMove } from './useVoiceMove'
import { voiceMoveMenuItems } from './voiceMoves'

/** What a menu was asked for: an entry of the channel list, or a person under a voice channel. */
export interface SidebarTarget {
  channelId: Snowflake | null
  userId: Snowflake | null
}

/** Builds the menu of a channel, a category or a person in voice, as things stand when it opens. */
export function useSidebarMenu(communityId: Snowflake): (target: SidebarTarget) => MenuEntry[] {
  const { t } = useI18nNamespace('voice')
  const move = useVoiceMove(communityId)
  return ({ userId }) => {
    const state = useGatewayStore.getState()
    if (userId) {
      return voiceMoveMenuItems(state, communityId, userId, t, (channelId) => move(userId, channelId))
    }
    return []
  }
}
