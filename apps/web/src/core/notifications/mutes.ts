/** Muting communities and channels: how long a mute lasts, how it is written, and what the menus say about it. */

import { MUTE_DURATIONS } from '@kelva/contract/limits'
import type { NotificationSetting, Snowflake } from '@kelva/contract/records'
import type { MenuEntry } from '@kelva/ui'
import { onAccountChange } from '../account/accountReset'
import { openNotificationSettings } from '../frame/shellStores'
import { runAt } from '../hooks/runAt'
import { type GatewayState, useGatewayStore } from '../realtime/store'
import { mutedUntil } from '../realtime/views'
import { ApiError, api, path } from '../server/api'
import { localeTag } from '../texts/format'
import { currentLanguage, i18n } from '../texts/i18n'
import { setLocalNotificationSetting } from './notifications'

const MAX_PARENTS = 3

export type NotificationTarget =
  | { kind: 'community'; communityId: Snowflake }
  | { kind: 'channel'; channelId: Snowflake; communityId: Snowflake | null }

/** Whether a setting mutes at this moment. Nothing rewrites it when its time has passed. */
export function isMuteActive(
  setting: Pick<NotificationSetting, 'muted' | 'muteUntil'> | null | undefined,
  now = Date.now(),
): boolean {
  return mutedUntil(setting) > now
}

/** When the next of these mutes runs out, in ms since 1970. */
export function nextMuteExpiry(
  settings: Readonly<Record<Snowflake, NotificationSetting>>,
  now = Date.now(),
): number | null {
  const expiries = Object.values(settings)
    .filter((setting) => setting.muteUntil && isMuteActive(setting, now))
    .map((setting) => Date.parse(setting.muteUntil!))
  return expiries.length > 0 ? Math.min(...expiries) : null
}

/** Shows every mute's end on time, wherever the user sees it. Returns the function that ends the watch. */
export function watchMuteEnds(): () => void {
  let cancel = () => {}
  function plan(settings: GatewayState['notificationSettings']): void {
    cancel()
    const next = nextMuteExpiry(settings)
    if (next !== null) cancel = runAt(next, () => renew(next))
  }
  /** Stores the expired settings again, so that every component that reads them renders again. */
  function renew(moment: number): void {
    for (const setting of Object.values(useGatewayStore.getState().notificationSettings)) {
      if (mutedUntil(setting) === moment) setLocalNotificationSetting(setting.targetId, { ...setting })
    }
  }
  plan(useGatewayStore.getState().notificationSettings)
  const unsubscribe = useGatewayStore.subscribe(({ notificationSettings }, before) => {
    if (notificationSettings !== before.notificationSettings) plan(notificationSettings)
  })
  return () => {
    unsubscribe()
    cancel()
  }
}

/** A duration in whole hours and minutes, rounded up. */
export function remainingTime(ms: number): { hours: number; minutes: number } {
  const minutes = Math.max(0, Math.ceil(ms / 60_000))
  return { hours: Math.floor(minutes / 60), minutes: minutes % 60 }
}

/**
 * The channel and what contains it, in the order in which their settings count. Threads are not in the store, so for a
 * thread the caller names its channel.
 */
export function notificationChain(
  state: GatewayState,
  channelId: Snowflake,
  parent: Snowflake | null = null,
): Snowflake[] {
  const chain = [channelId]
  let parentId = state.channels[channelId]?.parentId ?? parent
  while (parentId && chain.length <= MAX_PARENTS) {
    chain.push(parentId)
    parentId = state.channels[parentId]?.parentId ?? null
  }
  return chain
}

export function notificationText(key: string, values: Record<string, unknown> = {}): string {
  return i18n.t(key, { ...values, ns: 'notifications' })
}

/** The name of one of `MUTE_DURATIONS`; null lasts until turned back on. */
export function mutePresetLabel(minutes: number | null): string {
  return notificationText(`mute.preset.${minutes ?? 'forever'}`)
}

export function notificationTarget(target: NotificationTarget): {
  targetId: Snowflake
  scope: 'COMMUNITY' | 'CHANNEL'
  communityId: Snowflake | null
} {
  return target.kind === 'community'
    ? { targetId: target.communityId, scope: 'COMMUNITY', communityId: target.communityId }
    : { targetId: target.channelId, scope: 'CHANNEL', communityId: target.communityId }
}

export interface NotificationSettingPatch {
  scope: NotificationSetting['scope']
  level?: NotificationSetting['level']
  muted?: boolean
  /** Mutes for this many minutes from now; null until it is turned back on. */
  muteMinutes?: number | null
  muteUntil?: string | null
  suppressEveryone?: boolean
  suppressRoles?: boolean
  mobilePush?: boolean
}

function patchedSetting(
  before: NotificationSetting | undefined,
  targetId: Snowflake,
  communityId: Snowflake | null,
  patch: NotificationSettingPatch,
): NotificationSetting {
  const mutes = patch.muteMinutes !== undefined || patch.muteUntil !== undefined
  const muted = mutes || (patch.muted ?? before?.muted ?? false)
  let muteUntil = before?.muteUntil ?? null
  if (patch.muteMinutes !== undefined) {
    muteUntil = patch.muteMinutes === null ? null : new Date(Date.now() + patch.muteMinutes * 60_000).toISOString()
  } else if (patch.muteUntil !== undefined) muteUntil = patch.muteUntil
  return {
    targetId,
    scope: patch.scope,
    communityId,
    level: patch.level ?? before?.level ?? 'INHERIT',
    muted,
    muteUntil: muted ? muteUntil : null,
    suppressEveryone: patch.suppressEveryone ?? before?.suppressEveryone ?? false,
    suppressRoles: patch.suppressRoles ?? before?.suppressRoles ?? false,
    mobilePush: patch.mobilePush ?? before?.mobilePush ?? true,
  }
}

interface SettingChange {
  before: NotificationSetting | undefined
  local: NotificationSetting
}

/** By target. The answer to an earlier change must not undo a later one. */
const latestChanges = new Map<Snowflake, SettingChange>()
const unanswered = new Set<SettingChange>()

onAccountChange(() => latestChanges.clear())

/** Changes a target's notification setting, here at once; a failure puts the earlier one back and rejects. */
export async function saveNotificationSetting(
  targetId: Snowflake,
  patch: NotificationSettingPatch,
  communityId: Snowflake | null,
): Promise<NotificationSetting> {
  const current = () => useGatewayStore.getState().notificationSettings[targetId]
  const before = current()
  const change: SettingChange = { before, local: patchedSetting(before, targetId, communityId, patch) }
  latestChanges.set(targetId, change)
  unanswered.add(change)
  setLocalNotificationSetting(targetId, change.local)
  try {
    const saved = await api.put<NotificationSetting>(path`/users/@me/notification-settings/${targetId}`, patch)
    // A setting that was removed meanwhile stays removed.
    if (latestChanges.get(targetId) === change && current()) setLocalNotificationSetting(targetId, saved)
    return saved
  } catch (error) {
    // A newer change, or another account's setting, stays; should it fail too, it must not bring this one back.
    if (current() === change.local) setLocalNotificationSetting(targetId, change.before ?? null)
    for (const later of unanswered) if (later.before === change.local) later.before = change.before
    throw error
  } finally {
    unanswered.delete(change)
  }
}

/** Mutes for some minutes, until turned back on (null), or not at all any more (false). */
export async function setTargetMute(target: NotificationTarget, minutes: number | null | false): Promise<void> {
  const { targetId, scope, communityId } = notificationTarget(target)
  const patch = minutes === false ? { scope, muted: false } : { scope, muteMinutes: minutes }
  await saveNotificationSetting(targetId, patch, communityId)
}

/** Why a change failed. The server's own words are Turkish. */
export function notificationErrorText(error: unknown): string {
  const serverText = error instanceof ApiError && currentLanguage() === 'tr' ? error.message : ''
  return serverText || notificationText('errors.action')
}

/** Reports a failed menu action as a toast. */
export function toastActionError(error: unknown): void {
  const detail = { tone: 'error', title: notificationErrorText(error) }
  window.dispatchEvent(new CustomEvent('kelva:notif-toast', { detail }))
}

/** The remaining time of a target's mute, or null when it is not muted. */
export function muteUntilLabel(
  setting: Pick<NotificationSetting, 'muted' | 'muteUntil'> | null | undefined,
  now = Date.now(),
): string | null {
  if (!isMuteActive(setting, now)) return null
  if (!setting?.muteUntil) return notificationText('mute.untilUnmuted')
  const end = new Date(setting.muteUntil)
  const isToday = end.toDateString() === new Date(now).toDateString()
  const time = end.toLocaleTimeString(localeTag(currentLanguage()), {
    hour: '2-digit',
    minute: '2-digit',
    ...(!isToday && { weekday: 'short' }),
  })
  const { hours: h, minutes: m } = remainingTime(end.getTime() - now)
  const left = h > 0 ? notificationText('mute.leftHm', { h, m }) : notificationText('mute.leftM', { m: Math.max(1, m) })
  return notificationText('mute.until', { time, left })
}

/** The menu entry that mutes a target for a while, or ends its mute. `label` is its text while nothing is muted. */
export function muteMenuItem(target: NotificationTarget, label: string): MenuEntry {
  const { targetId } = notificationTarget(target)
  const muteFor = (minutes: number | null | false) => () => {
    setTargetMute(target, minutes).catch(toastActionError)
  }
  const until = muteUntilLabel(useGatewayStore.getState().notificationSettings[targetId])
  if (until) {
    return {
      id: 'unmute',
      icon: 'bell',
      label: notificationText('mute.unmute'),
      meta: until,
      onSelect: muteFor(false),
    }
  }
  return {
    id: 'mute',
    icon: 'bell-off',
    label,
    items: MUTE_DURATIONS.map((minutes) => ({
      id: `mute-${minutes ?? 'forever'}`,
      label: mutePresetLabel(minutes),
      onSelect: muteFor(minutes),
    })),
  }
}

/** The menu entry that opens a target's notification settings. */
export function notificationSettingsItem(target: NotificationTarget, label: string): MenuEntry {
  return { id: 'notif', icon: 'bell', label, onSelect: () => openNotificationSettings(target) }
}
