/** The platform's settings: what saving one does, at once or after a second person has agreed. */

import type { FeatureFlags, PlatformConfig } from '@kelva/contract/platformConfig'
import { SettingRegistry } from '@kelva/contract/staff/settingRegistry'
import {
  isRelaxingChange,
  type SettingKey,
  type SettingValues,
  type StaffSetting,
} from '@kelva/contract/staff/settings'
import type { Platform } from '../platform'
import { conflict, forbidden, Refusal } from '../refusals'
import type { Account, World } from '../state'

/** The sender of e-mails, unless the staff set another name. */
export const MAIL_FROM = { name: 'KELVA', address: 'merhaba@kelva.test' }

/** Open pages are told at once of changes to these; all others apply from the next request on. */
const PUBLIC_AT_ONCE: ReadonlySet<SettingKey> = new Set(['maintenanceBanner', 'features', 'economy'])

/** Loosening these settings takes two people. The text tells the second person what exactly would change. */
const RELAXED_BY_TWO: { [Key in SettingKey]?: (value: SettingValues[Key]) => string } = {
  signupAge: ({ minAge }) => `Yaş sınırı: ${minAge}+`,
  deviceVerification: () => 'Yeni cihaz doğrulaması: kapalı',
}

export const isSettingKey = (key: string): key is SettingKey => Object.hasOwn(SettingRegistry, key)

export function settingView(platform: Platform, key: SettingKey): StaffSetting {
  const stored = platform.world.staff.stored.get(key)
  const value = platform.world.staff.setting(key)
  if (!stored) return { key, value }
  return { key, value, updatedAt: stored.updatedAt, updatedBy: platform.staff.person(stored.updatedBy) }
}

/** Stores a value that has been checked, writes down who did it, and lets every open page know what it means for them. */
export function storeSetting<Key extends SettingKey>(
  platform: Platform,
  actor: Account,
  key: Key,
  value: SettingValues[Key],
  reason: string | null = null,
) {
  const { world, staff } = platform
  const old = world.staff.setting(key)
  world.staff.stored.set(key, { value, updatedAt: world.iso(), updatedBy: actor.user.id })
  staff.log(actor, 'SETTING_UPDATE', { type: 'SETTING', id: key, label: key }, { reason, old, new: value })
  if (PUBLIC_AT_ONCE.has(key)) {
    platform.gateway.send(world.accounts.keys(), 'PLATFORM_CONFIG_UPDATE', platformConfig(world))
  }
}

/** Somebody's request for a change, which may have to wait for a second person. */
export function saveSetting<Key extends SettingKey>(
  platform: Platform,
  actor: Account,
  key: Key,
  value: SettingValues[Key],
) {
  if (key === 'desktop') throw forbidden('Bu ayar yalnızca iki kişi onayıyla değişir.', 'TWO_PERSON_REQUIRED')
  if (key === 'economy') return saveEconomy(platform, actor, value as SettingValues['economy'])
  const labelOf = RELAXED_BY_TWO[key]
  if (labelOf && isRelaxingChange(key, platform.world.staff.setting(key), value)) {
    return platform.staff.hold(actor, {
      action: 'SETTING_RELAX',
      target: { type: 'SETTING', id: key, label: labelOf(value) },
      payload: { value },
      reason: 'Ayar gevşetiliyor',
      carryOut: () => storeSetting(platform, actor, key, value),
    })
  }
  storeSetting(platform, actor, key, value)
  return settingView(platform, key)
}

/** If a change opens the sale of codes for ZEL, only that part waits; the rest is saved at once. */
function saveEconomy(platform: Platform, actor: Account, wanted: SettingValues['economy']) {
  const current = () => platform.world.staff.setting('economy')
  const before = current()
  if (wanted.sponsorQuestsEnabled && !before.sponsorQuestsEnabled && !platform.sponsoredQuestsSiteReady) {
    throw conflict('Sponsorlu görevler, site metni yayınlanmadan açılamaz.')
  }
  if (!wanted.zelRedeemEpinEnabled || before.zelRedeemEpinEnabled) {
    storeSetting(platform, actor, 'economy', wanted)
    return settingView(platform, 'economy')
  }
  const rest = { ...wanted, zelRedeemEpinEnabled: false }
  if (JSON.stringify(rest) !== JSON.stringify(before)) storeSetting(platform, actor, 'economy', rest)
  const waiting = platform.staff.pendingFor('SETTING', 'economy', actor)
  if (waiting) return { approval: waiting }
  return platform.staff.hold(actor, {
    action: 'ZEL_EPIN_ENABLE',
    target: { type: 'SETTING', id: 'economy', label: 'economy' },
    reason: 'ZEL ile epin satışı açılıyor',
    carryOut: () => {
      // Somebody may have closed the whole market meanwhile.
      const zelRedeemEpinEnabled = current().marketEnabled
      storeSetting(platform, actor, 'economy', { ...current(), zelRedeemEpinEnabled })
    },
  })
}

const AUDIENCES = { off: 'none', shadow: 'none', staff: 'staff', live: 'everyone' } as const

/** What the settings mean for everybody who has the application open. */
export function platformConfig({ staff }: World): PlatformConfig {
  const { enabled, tone, message } = staff.setting('maintenanceBanner')
  const { mode, marketEnabled } = staff.setting('economy')
  return {
    announcement: enabled ? { tone, message } : null,
    features: staff.setting('features'),
    economy: { heartbeat: mode !== 'off', audience: AUDIENCES[mode], market: marketEnabled },
  }
}

/** Refuses what is switched off for everybody. */
export function requireFeature({ staff }: World, feature: keyof FeatureFlags) {
  if (!staff.setting('features')[feature]) throw new Refusal(403, 'FEATURE_DISABLED', 'Bu özellik şu an kapalı.')
}
