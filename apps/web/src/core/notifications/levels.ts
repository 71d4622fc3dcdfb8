/** The notification level of a channel: its own setting, or the nearest one around it. */

import type { NotificationSetting, Snowflake } from '@kelva/contract/records'
import type { GatewayState } from '../realtime/store'
import { isMuteActive, type NotificationTarget, notificationChain } from './mutes'

/** The target of the account's own defaults. */
export const GLOBAL_TARGET = '0'

type NotificationLevel = Exclude<NotificationSetting['level'], 'INHERIT'>

/** The settings that count for a target, the nearest first. */
function settingsAround(
  state: GatewayState,
  target: NotificationTarget,
  parentId?: Snowflake | null,
): (NotificationSetting | undefined)[] {
  const { communityId } = target
  const channels = target.kind === 'channel' ? notificationChain(state, target.channelId, parentId) : []
  const chain = [...channels, ...(communityId ? [communityId] : []), GLOBAL_TARGET]
  return chain.map((id) => state.notificationSettings[id])
}

function levelAmong(
  settings: readonly (NotificationSetting | undefined)[],
  state: GatewayState,
  communityId: Snowflake | null,
): NotificationLevel {
  for (const setting of settings) if (setting && setting.level !== 'INHERIT') return setting.level
  return (communityId && state.communities[communityId]?.defaultNotifications) || 'ALL'
}

/** The level and the mute in force for a channel, or for a thread under `parentId`. A mute anywhere around it counts. */
export function resolveNotificationLevel(
  state: GatewayState,
  channelId: Snowflake,
  communityId: Snowflake | null = null,
  now = Date.now(),
  parentId?: Snowflake | null,
): { level: NotificationLevel; muted: boolean } {
  const settings = settingsAround(state, { kind: 'channel', channelId, communityId }, parentId)
  return {
    level: levelAmong(settings, state, communityId),
    muted: settings.some((setting) => isMuteActive(setting, now)),
  }
}

/** The level that a target would have without a setting of its own. */
export function inheritedLevel(state: GatewayState, target: NotificationTarget): NotificationLevel {
  return levelAmong(settingsAround(state, target).slice(1), state, target.communityId)
}
