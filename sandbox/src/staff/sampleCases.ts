/** What the team of the sample platform has had to do with people and communities. */
import { DAY_MS, HOUR_MS, WEEK_MS } from '@kelva/contract/durations'
import { createAccount, foundCommunity, TEMPLATES } from '../founding'
import type { Platform } from '../platform'
import type { Account } from '../state'
import { addNote } from './notes'
import { storeSetting } from './settings'
import { accountTarget, communityTarget, suspendAccount } from './suspensions'

/** Something that was done this many milliseconds ago. */
export type PastWork = readonly [ago: number, work: () => void]

const SHOWCASE = ['Gitar Atölyesi', 'Piksel Atölyesi']
const YOUNG_AGE = 13

export function pastCases(platform: Platform, team: Record<'asli' | 'nil' | 'sude', Account>): PastWork[] {
  const { world, staff } = platform
  const { asli, nil, sude } = team
  const person = (name: string) => world.accountByName(name)!
  const communityNamed = (wanted: string) => [...world.communities.values()].find(({ name }) => name === wanted)!.id
  const note = (author: Account, about: string, text: string) =>
    addNote(platform, author, { targetType: 'USER', targetId: person(about).user.id }, text)

  return [
    [
      25 * DAY_MS,
      () => storeSetting(platform, asli, 'discoveryShowcase', { communityIds: SHOWCASE.map(communityNamed) }),
    ],
    [16 * DAY_MS, () => note(sude, 'tolga', 'Reklam bağlantıları için uyarıldı, bir daha olmayacağını yazdı.')],
    [11 * DAY_MS, () => closeScam(platform, asli)],
    [
      WEEK_MS,
      () => {
        const about = { targetType: 'COMMUNITY', targetId: communityNamed('Kuzey Işığı') } as const
        addNote(platform, nil, about, 'Moderatörleri hızlı: şikayetleri çoğu zaman biz bakmadan çözüyorlar.')
      },
    ],
    [6 * DAY_MS, () => registerTooYoung(platform)],
    [
      2 * DAY_MS,
      () => {
        const { suspension } = person('tolga')
        staff.log(nil, 'USER_SUSPEND', accountTarget(person('tolga')), { ...suspension, duration: '7d' })
      },
    ],
    [DAY_MS, () => note(nil, 'tolga', 'Askıdayken ikinci bir hesaptan yazmayı sürdürmüş.')],
    [
      20 * HOUR_MS,
      () => suspendAccount(platform, nil, person('tolga'), { duration: 'permanent', reason: 'Askıdan kaçma' }),
    ],
  ]
}

/** A community that only the staff still find. */
function closeScam(platform: Platform, actor: Account) {
  const { world, staff } = platform
  const owner = world.accountByName('tolga')!
  const plan = { name: 'Bedava Hediye Kutusu', description: 'Bağlantıya gir, kodunu yaz, hediyeni al!' }
  const community = foundCommunity(world, owner.user.id, plan, TEMPLATES[0]!, world.now() - 5 * DAY_MS)
  community.crowd = { members: 412, online: 0 }
  const reason = 'Hesap çalmaya yönelik bağlantılar'
  world.communities.delete(community.id)
  world.staff.suspendedCommunities.set(community.id, { community, reason, since: world.iso() })
  staff.log(actor, 'COMMUNITY_SUSPEND', communityTarget(community), { reason })
}

function registerTooYoung({ world }: Platform) {
  const { passwordHash } = world.accountByName('tolga')!
  const account = createAccount(world, {
    username: 'minik_kasif',
    displayName: 'Minik Kâşif',
    email: 'minik_kasif@kelva.test',
    passwordHash,
    avatarArt: 'acorn',
  })
  account.birthDate = { year: new Date(world.now()).getFullYear() - YOUNG_AGE, month: 1 }
  account.ageBlock = { deleteAt: world.iso(world.now() + 30 * DAY_MS) }
}
