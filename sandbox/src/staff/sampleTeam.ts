/** The team of the sample platform: one person for each role, and one who has yet to protect their account. */
import { DAY_MS } from '@kelva/contract/durations'
import { UserFlags } from '@kelva/contract/permissions'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { SETTING_DEFAULTS, type SettingKey, type SettingValues } from '@kelva/contract/staff/settings'
import { createAccount } from '../founding'
import type { World } from '../state'
import { connectProviders } from './integrations'

const TEAM: readonly (readonly [username: string, displayName: string, role: StaffRole, isProtected: boolean])[] = [
  ['asli', 'Aslı Korkmaz', 'OWNER', true],
  ['kerem', 'Kerem Tunç', 'ADMIN', true],
  ['nil', 'Nil Ersoy', 'MODERATOR', true],
  ['sude', 'Sude Acar', 'SUPPORT', true],
  ['bora', 'Bora Yalçın', 'ANALYST', true],
  ['pelin', 'Pelin Ateş', 'SUPPORT', false],
]

/** Everything is switched on in the sample platform. */
const STORED: Partial<SettingValues> = {
  features: { ...SETTING_DEFAULTS.features, cinema: true, arena: true },
  economy: {
    ...SETTING_DEFAULTS.economy,
    mode: 'live',
    marketEnabled: true,
    epinTryEnabled: true,
    zelRedeemEpinEnabled: true,
    sponsorQuestsEnabled: true,
  },
  arena: SETTING_DEFAULTS.arena,
  globalAutomod: {
    enabled: true,
    keywords: ['satılık hesap*', '*takipçi satışı'],
    allowList: ['satılık hesap makinesi'],
    regexes: ['zel\\s+hilesi\\s+\\d{4,8}'],
    domains: ['kelva-hediye.example'],
    message: { tr: '', en: '' },
  },
}

export function hireStaff(world: World, passwordHash: string, start: number) {
  const [owner] = TEAM.map(([username, displayName, staffRole, isProtected], index) => {
    const account = createAccount(
      world,
      { username, displayName, email: `${username}@kelva.test`, passwordHash, avatarArt: null },
      start - (400 - index) * DAY_MS,
    )
    Object.assign(account.user, { staffRole, flags: UserFlags.STAFF })
    account.settings.onboarding = { completedAt: world.iso(start - 300 * DAY_MS), step: null, interests: [] }
    if (isProtected) account.backupCodes = new Set(['yedek-0001', 'yedek-0002', 'yedek-0003'])
    return account
  })
  connectProviders(world, owner!.user.id, start)
  for (const [key, value] of Object.entries(STORED)) {
    world.staff.stored.set(key as SettingKey, {
      value,
      updatedAt: world.iso(start - 30 * DAY_MS),
      updatedBy: owner!.user.id,
    })
  }
}
