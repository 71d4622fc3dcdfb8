import type { Snowflake } from '@kelva/contract/records'
import { type MenuEntry, useToast } from '@kelva/ui'
import { useNavigate } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { channelMenuItems } from '../../../shell/menus/channelMenu'
import { useUserMenu } from '../../../shell/menus/useUserMenu'
import { useVoiceMove } from './useVoiceMove'
import { voiceMoveMenuItems } from './voiceMoves'

/** The target of a menu: an entry of the channel list, or a person under a voice channel. */
export interface SidebarTarget {
  channelId: Snowflake | null
  userId: Snowflake | null
}

/** Builds the menu of a channel, a category or a person in voice, from the state at its opening. */
export function useSidebarMenu(communityId: Snowflake): (target: SidebarTarget) => MenuEntry[] {
  const { t: voiceText } = useI18nNamespace('voice')
  const { t } = useI18nNamespace('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  const userMenu = useUserMenu()
  const move = useVoiceMove(communityId)
  return ({ channelId, userId }) => {
    const state = useGatewayStore.getState()
    if (userId) {
      const user = state.members[communityId]?.[userId]?.user ?? state.users[userId]
      return [
        ...voiceMoveMenuItems(state, communityId, userId, voiceText, (target) => move(userId, target)),
        ...userMenu(userId, { user, communityId }),
      ]
    }
    const channel = channelId ? state.channels[channelId] : undefined
    return channel ? channelMenuItems(state, channel, t, navigate, toast) : []
  }
}
