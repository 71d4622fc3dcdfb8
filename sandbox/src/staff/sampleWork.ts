/** What the team of the sample platform did lately, so that its lists have something to show. */
import { DAY_MS, HOUR_MS } from '@kelva/contract/durations'
import { SETTING_DEFAULTS } from '@kelva/contract/staff/settings'
import { noticeRisks } from '../economy/samplePurses'
import type { Platform } from '../platform'
import { announce, audienceOf } from './announcements'
import { type PastWork, pastCases } from './sampleCases'
import { saveSetting } from './settings'
import { changeRole } from './team'

/** When each of them was last there. Pelin never was. */
const LAST_SEEN = { asli: 2 * HOUR_MS, kerem: 5 * HOUR_MS, nil: DAY_MS, sude: 3 * DAY_MS, bora: 12 * DAY_MS }

export function rememberStaffWork(platform: Platform) {
  const { world, staff } = platform
  const now = platform.now()
  const person = (name: string) => world.accountByName(name)!
  const [asli, kerem, nil, sude] = [person('asli'), person('kerem'), person('nil'), person('sude')]

  noticeRisks(world, now)
  const past: PastWork[] = pastCases(platform, { asli, nil, sude })
  const before = (ago: number, work: () => void) => past.push([ago, work])

  before(45 * DAY_MS, () => {
    const title = { tr: 'Sinema salonları açıldı', en: 'Cinema salons are open' }
    const body = {
      tr: 'Arkadaşlarınla aynı filmi aynı anda izleyebilirsin.',
      en: 'Watch the same film with your friends at the same time.',
    }
    // The announcement is so old that its notifications have been deleted.
    const id = world.newId()
    const audience = audienceOf(platform, 'all').length
    world.staff.announcements.set(id, {
      id,
      title,
      body,
      url: '/home',
      segment: 'all',
      audience,
      delivered: audience,
      status: 'SENT',
      createdBy: asli.user.id,
      createdAt: world.iso(),
      sentAt: world.iso(),
      waiting: [],
    })
    staff.log(asli, 'ANNOUNCEMENT_SEND', { type: 'ANNOUNCEMENT', id, label: title.tr }, { reason: 'Yeni özellik' })
  })
  before(30 * DAY_MS, () => {
    const change = { old: SETTING_DEFAULTS.features, new: world.staff.setting('features') }
    staff.log(asli, 'SETTING_UPDATE', { type: 'SETTING', id: 'features', label: 'features' }, change)
  })
  before(20 * DAY_MS, () => {
    const target = { type: 'USER', id: sude.user.id, label: sude.user.displayName } as const
    staff.log(asli, 'STAFF_ROLE_SET', target, { reason: 'Destek ekibi büyüyor', old: null, new: 'SUPPORT' })
  })
  before(9 * DAY_MS, () => {
    staff.log(kerem, 'STAFF_SUDO')
    saveSetting(platform, kerem, 'deviceVerification', { enabled: false })
  })
  before(8.8 * DAY_MS, () => {
    const request = [...world.staff.approvals.values()].find(({ action }) => action === 'SETTING_RELAX')
    if (request) staff.decide(request.id, asli, 'reject', 'Hesapları korumaya devam edelim.')
  })
  before(2 * DAY_MS, () => staff.log(kerem, 'AUDIT_VERIFY', null, staff.verifyLog()))
  before(5 * HOUR_MS, () => {
    staff.log(kerem, 'STAFF_SUDO')
    const title = { tr: 'Bahar turnuvası başlıyor', en: 'The spring tournament begins' }
    const body = {
      tr: 'Takımını kur, cumartesi akşamı sahnede buluşalım.',
      en: 'Gather your team and meet us on stage on Saturday evening.',
    }
    announce(platform, kerem, { title, body, url: '/discover', segment: 'all' }, 'Turnuva cumartesi')
  })
  before(2 * HOUR_MS, () => changeRole(platform, asli, nil, 'ADMIN', 'Ayarlarla da ilgilenecek'))

  for (const [name, ago] of Object.entries(LAST_SEEN)) {
    before(ago, () => platform.openSignIn(person(name), 'web', 'Chrome · Windows'))
  }

  // The log is written in the order of time.
  for (const [ago, work] of past.sort(([a], [b]) => b - a)) platform.at(now - ago, work)
}
