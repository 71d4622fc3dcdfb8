/*
 * Supplies a notification settings screen with what it needs for one target, either a community or
 * a channel: the stored setting with its change functions, the level choices and the names to
 * show. Values are read from the gateway store through selectors, so components follow changes
 * made elsewhere. Changes go the other way, through the shared save function, and are not written
 * to the store here.
 */
import type { NotificationSetting } from '@kelva/contract/records'
import { useTranslation } from 'react-i18next'
import { useShallow } from 'zustand/react/shallow'
import { inheritedLevel } from '../../core/notifications/levels'
import {
  isMuteActive,
  type NotificationSettingPatch,
  type NotificationTarget,
  notificationTarget,
  saveNotificationSetting,
  setTargetMute,
} from '../../core/notifications/mutes'
import { useNotificationSave } from '../../core/notifications/useNotificationSave'
import { dmDisplayName } from '../../core/people/conversations'
import { type GatewayState, useGatewayStore } from '../../core/realtime/store'

/**
 * The levels that can be chosen explicitly, in the order shown. Each needs a `level.` text and one
 * ending in `Hint`.
 */
const LEVELS = ['ALL', 'MENTIONS', 'NONE'] as const

/** A target's own setting, and the functions that change it. Every change reports its result. */
export function useTargetSetting(target: NotificationTarget) {
  const { targetId, scope, communityId } = notificationTarget(target)
  const setting = useGatewayStore((state) => state.notificationSettings[targetId])
  const save = useNotificationSave()
  return {
    setting,
    isMuted: isMuteActive(setting),
    // The scope is left out of the patch type because it follows from the target; the spread after
    // it would otherwise let a caller replace it.
    change: (patch: Omit<NotificationSettingPatch, 'scope'>) =>
      void save(saveNotificationSetting(targetId, { scope, ...patch }, communityId)),
    /** For some minutes, until it is turned off (null), or not any more (false). */
    mute: (minutes: number | null | false) => void save(setTargetMute(target, minutes)),
  }
}

/** The options for a level; the first one shows its present meaning. */
export function useLevelOptions(target: NotificationTarget) {
  const { t } = useTranslation('notifications')
  // The level that applies without a choice of its own. It is named in the description of the
  // first option, so a change higher up alters that text at once.
  const inherited = useGatewayStore((state) => inheritedLevel(state, target))
  return [
    {
      value: 'INHERIT' as NotificationSetting['level'],
      label: t(target.kind === 'community' ? 'level.INHERIT_COMMUNITY' : 'level.INHERIT'),
      description: t('level.inheritHint', { level: t(`level.${inherited}`) }),
    },
    ...LEVELS.map((value) => ({ value, label: t(`level.${value}`), description: t(`level.${value}Hint`) })),
  ]
}

interface TargetNames {
  name: string
  community?: string
  isCategory: boolean
}

/**
 * Looks among private conversations first, then among community channels. Names not in the store
 * become empty texts, so callers need no check for undefined except on `community`.
 */
function namesOf(state: GatewayState, target: NotificationTarget): TargetNames {
  const community = target.communityId ? state.communities[target.communityId]?.name : undefined
  if (target.kind === 'community') return { name: community ?? '', isCategory: false }
  const conversation = state.privateChannels[target.channelId]
  if (conversation) return { name: dmDisplayName(conversation, state.users, ''), isCategory: false }
  const channel = state.channels[target.channelId]
  const isCategory = channel?.type === 'CATEGORY'
  // A channel reads "#genel", a category just its name. The sign is added only when there is a
  // name, so an unknown channel does not show as a lone "#".
  return { name: channel?.name ? `${isCategory ? '' : '#'}${channel.name}` : '', community, isCategory }
}

/**
 * namesOf builds a new object on every call. The shallow comparison keeps the former one while its
 * fields are equal; without it each store change would count as a new result.
 */
export const useTargetNames = (target: NotificationTarget): TargetNames =>
  useGatewayStore(useShallow((state) => namesOf(state, target)))
