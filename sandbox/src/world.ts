/** The sample world: a handful of people, their communities and what they have been talking about lately. */

import { randomUUID } from 'node:crypto'
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@kelva/contract/durations'
import { ALL_PERMISSIONS } from '@kelva/contract/permissions'
import type { Snowflake, VoiceState } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { openArena } from './arena/sampleArena'
import { auditTargetType } from './audit'
import { writeBoards } from './boards/sampleBoards'
import { rememberFilms, runFilm } from './cinema/sampleFilms'
import { fillPurses } from './economy/samplePurses'
import { openQuests } from './economy/sampleQuests'
import { openShop } from './economy/sampleShop'
import {
  addFile,
  addMember,
  addWebhook,
  type CommunityPlan,
  channelNamed,
  createAccount,
  foundCommunity,
  MEMBER_PERMISSIONS,
  MODERATOR_PERMISSIONS,
} from './founding'
import { writeReports } from './moderation/sampleReports'
import { writeRules } from './moderation/sampleRules'
import { digestOf, hashPassword } from './passwords'
import { addMessage, markRead, type Post } from './posting'
import { writeNotifications } from './sampleNotifications'
import { samplePhoto } from './samplePhoto'
import { rememberCinema } from './staff/sampleCinema'
import { writeStaffFiles } from './staff/sampleFiles'
import { fillInboxes } from './staff/sampleInboxes'
import { writeStaffReports } from './staff/sampleReports'
import { hireStaff } from './staff/sampleTeam'
import { type Account, type CommunityState, type InviteState, type ThreadState, World } from './state'

export const SAMPLE_PASSWORD = 'kelva1234'
/** The authenticator of every sample account shows this code. */
export const SAMPLE_CODE = '123456'

const passwordHash = hashPassword(SAMPLE_PASSWORD)

const PEOPLE = [
  ['deniz', 'Deniz Aydın', 'cobalt'],
  ['ece', 'Ece Yıldız', 'copper'],
  ['mert', 'Mert Kaya', 'fjord'],
  ['selin', 'Selin Arslan', 'harbor'],
  ['kaan', 'Kaan Demir', 'flint'],
  ['derya', 'Derya Koç', 'orchid'],
  ['tolga', 'Tolga Şahin', 'pewter'],
  ['baran', 'Baran Çelik', 'beacon'],
  ['zeynep', 'Zeynep Öztürk', 'quartz'],
  ['emre', 'Emre Yılmaz', 'walnut'],
  ['elif', 'Elif Doğan', 'nimbus'],
  ['can', 'Can Aksoy', 'saffron'],
  ['ada', 'Ada Güneş', 'reef'],
  ['burak', 'Burak Işık', 'thistle'],
  ['irem', 'İrem Uçar', 'acorn'],
  ['onur', 'Onur Bilgin', 'mustard'],
  ['defne', 'Defne Şimşek', 'frost'],
  ['kule', 'Kule', 'tide'],
] as const

export type SampleName = (typeof PEOPLE)[number][0]
type People = Record<SampleName, Account>

const text = (name: string, topic?: string) => ({ name, topic })
const voice = (name: string, userLimit = 0) => ({ name, type: 'VOICE' as const, userLimit })

const LEADERS = [
  { name: 'Yönetici', color: 'role-coral', permissions: ALL_PERMISSIONS, hoist: true },
  { name: 'Moderatör', color: 'role-blue', permissions: MODERATOR_PERMISSIONS, hoist: true, mentionable: true },
]

const NORTH: CommunityPlan = {
  categories: [
    {
      name: 'Bilgi',
      channels: [
        { name: 'kurallar', readOnly: true, topic: 'Başlamadan önce oku.' },
        { name: 'duyurular', type: 'ANNOUNCEMENT', readOnly: true, topic: 'Turnuvalar, güncellemeler ve haberler.' },
      ],
    },
    {
      name: 'Sohbet',
      channels: [
        text('genel', 'Selam ver, günün nasıl geçti anlat.'),
        text('oyun', 'Bu akşam ne oynuyoruz?'),
        text('ekran-görüntüleri', 'En güzel karelerin.'),
        { name: 'yavaş-sohbet', topic: 'Düşünerek yaz: 30 saniyede bir mesaj.', rateLimitPerUser: 30 },
        { name: 'yönetim', private: true, topic: 'Yalnızca ekip.' },
      ],
    },
    {
      name: 'Forum',
      channels: [
        {
          name: 'rehberler',
          type: 'FORUM',
          topic: 'Bildiklerini paylaş, takıldığını sor.',
          tags: [
            { id: 'rehber', name: 'Rehber', emoji: '📘' },
            { id: 'soru', name: 'Soru', emoji: '❓' },
            { id: 'oneri', name: 'Öneri', emoji: '💡' },
          ],
        },
      ],
    },
    { name: 'Ses', channels: [voice('Lobi'), voice('Takım 1', 5), { name: 'Turnuva Sahnesi', type: 'STAGE' }] },
  ],
  roles: [...LEADERS, { name: 'Oyuncu', color: 'role-mint', permissions: MEMBER_PERMISSIONS, mentionable: true }],
}

const COFFEE: CommunityPlan = {
  categories: [
    {
      name: 'Masalar',
      channels: [
        text('genel', 'Kahveni al gel.'),
        text('yardım', 'Takıldığın yeri yaz, birlikte bakalım.'),
        text('projeler', 'Ne üzerinde çalışıyorsun?'),
        { name: 'haberler', type: 'ANNOUNCEMENT', topic: 'Haftanın bağlantıları.' },
      ],
    },
    { name: 'Odalar', channels: [voice('Eşli Kodlama', 2), voice('Mola')] },
  ],
  roles: [...LEADERS, { name: 'Gönüllü', color: 'role-amber', permissions: MEMBER_PERMISSIONS }],
}

const CINEMA: CommunityPlan = {
  categories: [
    { name: 'Salon', channels: [text('fuaye', 'Film öncesi sohbet.'), text('öneriler', 'Ne izlesek?')] },
    { name: 'Gösterim', channels: [voice('Büyük Salon')] },
  ],
  roles: [{ name: 'Makinist', color: 'role-violet', permissions: MODERATOR_PERMISSIONS, hoist: true }],
}

/** Communities that only discovery shows at first: name, description, category, language, emblem, scene, members. */
const PUBLIC = [
  ['Gitar Atölyesi', 'Akor, ritim ve bol pratik. Her seviyeye açık.', 'music', 'tr', 'music', 'dusk', 1240],
  ['Gece Koşucuları', 'Şehir uyurken koşanların buluşma noktası.', 'sports', 'tr', 'sports', 'city', 860],
  ['Ders Odası', 'Sessiz odalar, ortak molalar, bol motivasyon.', 'study', 'tr', 'study-space', 'forest', 5320],
  ['Piksel Atölyesi', 'Piksel sanatı, animasyon ve küçük oyunlar.', 'art', 'tr', 'pixel-world', 'nebula', 2175],
  [
    'English Corner',
    'Practise English with friendly people from Türkiye.',
    'education',
    'en',
    'education',
    'ocean',
    3410,
  ],
  [
    'Uzay Günlüğü',
    'Gökyüzü fotoğrafları, teleskop önerileri, haberler.',
    'technology',
    'tr',
    'tech-house',
    'aurora',
    980,
  ],
] as const

const SMALL_TALK = [
  'Günaydın herkese ☀️',
  'Dün geceki maç inanılmazdı.',
  'Bu hafta sonu kimler müsait?',
  'Yeni güncellemeyi deneyen oldu mu?',
  'Ben akşam sekiz gibi gelirim.',
  'Harika fikir, varım.',
  'Şu haritada hep kayboluyorum 😅',
  'Kahve molası, on dakikaya buradayım.',
  'Dinlediğim şarkı takıldı dilime.',
  'Ekran görüntüsünü diğer kanala attım.',
  'Bence ikinci yol daha iyi.',
  'Katılıyorum.',
  'Bir ara hep birlikte film de izleyelim.',
  'Bugün çok yağmur var, evdeyim.',
  'Takımda bir kişilik yer kaldı.',
  'Tebrikler! 🎉',
] as const

/** How some of them present themselves: scene, colour, a few words, interests. */
const ABOUT = [
  ['baran', 'city', '#4A9FD8', 'Gündüz kod, gece kahve.', ['Yazılım', 'Teknoloji']],
  ['zeynep', 'peaks', '#2FB5A0', 'Yeni haritalar, eski dostlar. Takım arıyorsan yaz!', ['Oyun', 'Espor', 'Seyahat']],
  ['emre', 'forest', '#3FA66B', 'Hafta sonları dağda, hafta içi buradayım.', ['Doğa', 'Fotoğraf']],
  ['elif', 'dusk', '#D45AA8', 'Plak toplarım, liste yaparım.', ['Müzik', 'Sanat']],
  ['can', 'nebula', '#8E6BD8', 'Fizik son sınıf.', ['Bilim', 'Kitap']],
] as const

const WATCHED_BY_TWO: Parameters<typeof rememberFilms>[3] = [
  [40, 96, 'Bir Pazar Sabahı', 'youtube'],
  [26, 118, null, 'local_file'],
  [12, 74, 'Gece Treni', 'youtube'],
  [5, 102, 'Son Vapur', 'local_file'],
]

export function createWorld(now: () => number): World {
  const world = new World(now)
  const start = now()
  const people = Object.fromEntries(
    PEOPLE.map(([username, displayName, avatarArt], index) => [
      username,
      createAccount(
        world,
        { username, displayName, avatarArt, email: `${username}@kelva.test`, passwordHash },
        start - (120 - index) * DAY_MS,
      ),
    ]),
  ) as People
  const { deniz, ece } = people
  for (const [username] of PEOPLE.slice(7)) people[username].resident = true
  arrangeSignIns(people, start)
  confirmPhones(people, start)
  describePeople(people, start)

  const north = foundNorth(world, people, start)
  const coffee = foundCoffee(world, people, start)
  addWebhooks(world, people, { north, coffee }, start)
  const cinema = foundCinema(world, people, start)
  foundPublicCommunities(world, people, start)
  befriend(world, people, start)
  writeConversations(world, people, start)
  planEvents(world, people, { north, coffee, cinema }, start)
  writeBoards(world, { north, coffee }, start)

  for (const account of [deniz, ece]) {
    for (const channel of world.channels.values()) {
      if (channel.lastMessageId) markRead(world, account.user.id, channel.id, channel.lastMessageId)
    }
  }
  writeNews(world, people, north, coffee, start)
  writeReports(world, people, north, start)
  writeRules(world, people, north, start)
  for (const account of [deniz, ece]) writeNotifications(world, account, start)
  openArena(world, people, start)
  openShop(world, start)
  fillPurses(world, start)
  openQuests(world, start)
  hireStaff(world, passwordHash, start)
  writeStaffReports(world, people, start)
  fillInboxes(world, start)
  rememberCinema(world, start)
  putInOrder(world.reports)
  writeStaffFiles(world, start)
  return world
}

const id = (account: Account): Snowflake => account.user.id

/** Oldest first again, after several chapters of the sample world have added to them. */
function putInOrder(records: Map<Snowflake, unknown>) {
  const sorted = [...records].sort(([a], [b]) => compareIdStrings(a, b))
  records.clear()
  for (const [recordId, record] of sorted) records.set(recordId, record)
}

function confirmPhones(people: People, start: number) {
  const verifiedAt = new Date(start - 90 * DAY_MS).toISOString()
  for (const [username, account] of Object.entries(people)) {
    account.phone = { hint: '42', digest: digestOf(`phone of ${username}`), verifiedAt }
  }
}

/** One account for each possible outcome of signing in. */
function arrangeSignIns({ mert, selin, kaan, derya, tolga, elif, ada }: People, start: number) {
  mert.backupCodes = new Set(['yedek-0001', 'yedek-0002', 'yedek-0003'])
  selin.devices = new Set()
  kaan.deactivatedAt = new Date(start - 12 * DAY_MS).toISOString()
  derya.deletionScheduledAt = new Date(start - 3 * DAY_MS).toISOString()
  tolga.suspension = {
    since: new Date(start - 2 * DAY_MS).toISOString(),
    until: new Date(start + 5 * DAY_MS).toISOString(),
    reason: 'Topluluk kurallarının ihlali',
  }
  elif.birthDate = null
  ada.birthDate = { year: new Date(start).getFullYear() - 16, month: 1 }
}

function describePeople(people: People, start: number) {
  const { deniz, ece, baran, zeynep, emre, elif, can, ada, burak, onur, defne, kule } = people
  for (const [username, bannerArt, accentColor, bio, tags] of ABOUT) {
    Object.assign(people[username].user, { bannerArt, accentColor, bio, tags: [...tags] })
  }
  Object.assign(deniz.user, {
    bio: 'Oyun, yazılım ve uzun yürüyüşler.',
    pronouns: 'o',
    tags: ['Oyun', 'Yazılım'],
    bannerArt: 'aurora',
    accentColor: '#7C5CFF',
    flags: 4,
  })
  const shown = { showOnProfile: true, verified: false }
  deniz.connections.set('website', { ...shown, handle: 'deniz.example', url: 'https://deniz.example' })
  deniz.connections.set('steam', { ...shown, handle: 'DenizKaptan', url: null })
  Object.assign(ece.user, {
    bio: 'Film arşivcisi. Patlamış mısır benden.',
    tags: ['Film', 'Müzik'],
    bannerArt: 'dusk',
    accentColor: '#E05A6B',
  })
  hangPictures(ece, ['dusk', 'city', 'ocean', 'nebula', 'peaks', 'aurora', 'forest', 'dunes', 'arena'])
  hangPictures(zeynep, ['peaks', 'aurora', 'ocean'])
  for (const account of Object.values(people)) {
    account.settings.onboarding = {
      completedAt: new Date(start - 60 * DAY_MS).toISOString(),
      step: null,
      interests: [],
    }
  }
  const since = new Date(start - 40 * MINUTE_MS).toISOString()
  baran.activities = [{ type: 'coding', name: 'kelva-sandbox', startedAt: since }]
  zeynep.activities = [{ type: 'playing', name: 'Gökyüzü Adaları', startedAt: since }]
  elif.activities = [{ type: 'listening', name: 'Gece Yarısı Radyosu', startedAt: since }]
  emre.activities = [{ type: 'streaming', name: 'Zirveye tek nefeste', startedAt: since }]
  defne.activities = [{ type: 'listening', name: 'Sabah Plağı', detail: 'Kıyıda', startedAt: since }]
  emre.status = 'idle'
  can.status = 'dnd'
  can.customStatus = { emoji: '📚', text: 'Sınav haftası', expiresAt: null }
  for (const account of [ada, burak, onur]) account.resident = false
  Object.assign(kule.user, { bot: true, flags: 16, bio: 'Topluluk yardımcısı.' })
}

function hangPictures(account: Account, scenes: readonly string[]) {
  account.gallery = scenes.map((art, index) => ({ id: String(index + 1), url: null, art, width: 1600, height: 900 }))
}

function befriend(world: World, people: People, start: number) {
  const { deniz, ece, baran, zeynep, emre, elif, can, ada, onur, irem, mert, defne } = people
  const relate = (a: Account, b: Account, type: 'FRIEND' | 'PENDING_OUT' | 'BLOCKED', daysAgo: number) => {
    const since = world.iso(start - daysAgo * DAY_MS)
    a.relations.set(id(b), { type, since })
    if (type === 'FRIEND') b.relations.set(id(a), { type, since })
    if (type === 'PENDING_OUT') b.relations.set(id(a), { type: 'PENDING_IN', since })
  }
  relate(deniz, ece, 'FRIEND', 90)
  for (const friend of [baran, zeynep, emre, mert, ada, can, defne]) relate(deniz, friend, 'FRIEND', 30)
  for (const friend of [elif, zeynep, can]) relate(ece, friend, 'FRIEND', 20)
  relate(irem, deniz, 'PENDING_OUT', 1)
  relate(deniz, elif, 'PENDING_OUT', 2)
  relate(deniz, onur, 'BLOCKED', 10)
  relate(irem, ece, 'PENDING_OUT', 2)
}

/** Writes as somebody, some time ago; calls for one channel must come in the order of time. */
function writer(world: World, start: number) {
  return (place: Snowflake, who: Account, minutesAgo: number, post: string | Post) =>
    addMessage(
      world,
      place,
      id(who),
      typeof post === 'string' ? { content: post } : post,
      start - minutesAgo * MINUTE_MS,
    ).message
}

function roleNamed(community: CommunityState, name: string) {
  const role = [...community.roles.values()].find((candidate) => candidate.name === name)
  if (!role) throw new Error(`no role ${name} in ${community.name}`)
  return role
}

/** Two seconds of a quiet tone as a WAV file, so that the sample voice message can be played. */
function tone(): Uint8Array {
  const rate = 8000
  const samples = Buffer.alloc(rate * 2)
  for (let i = 0; i < samples.length; i++) samples[i] = 128 + Math.round(20 * Math.sin((i * 2 * Math.PI * 330) / rate))
  const header = Buffer.alloc(44)
  header.write('RIFF', 0)
  header.writeUInt32LE(36 + samples.length, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(1, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(rate, 24)
  header.writeUInt32LE(rate, 28)
  header.writeUInt16LE(1, 32)
  header.writeUInt16LE(8, 34)
  header.write('data', 36)
  header.writeUInt32LE(samples.length, 40)
  return Buffer.concat([header, samples])
}

const BEAT = '<animate attributeName="r" values="15;12;15" dur="0.8s" repeatCount="indefinite"/>'

const emojiPicture = (color: string, letter: string, animated: boolean) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><circle cx="16" cy="16" r="15" fill="${color}">${animated ? BEAT : ''}</circle><text x="16" y="22" font-size="17" font-family="sans-serif" text-anchor="middle" fill="#fff">${letter}</text></svg>`,
  )}`

function ban(
  world: World,
  community: CommunityState,
  who: Account,
  by: Account,
  at: number,
  reason: string | null = null,
) {
  const [actorId, createdAt] = [id(by), world.iso(at)]
  community.bans.set(id(who), { reason, createdAt, actorId })
  const action = 'MEMBER_BAN_ADD'
  const targetType = auditTargetType(action)
  community.audit.push({
    id: world.newId(at),
    actorId,
    action,
    targetType,
    targetId: id(who),
    reason,
    changes: [],
    createdAt,
  })
}

function openDoor(
  world: World,
  community: CommunityState,
  by: Account,
  fields: Partial<InviteState> & { code: string },
) {
  const { maxAgeSec = 0 } = fields
  world.invites.set(fields.code, {
    channelId: channelNamed(world, community, 'genel').id,
    communityId: community.id,
    inviterId: id(by),
    maxAgeSec,
    maxUses: 0,
    temporary: false,
    uses: 0,
    createdAt: world.iso(),
    expiresAt: maxAgeSec ? world.iso(world.now() + maxAgeSec * 1000) : null,
    ...fields,
  })
}

function foundNorth(world: World, people: People, start: number): CommunityState {
  const { deniz, ece, baran, zeynep, emre, elif, can, ada, burak, irem, onur, defne, kule, mert, selin } = people
  const north = foundCommunity(
    world,
    id(deniz),
    {
      name: 'Kuzey Işığı',
      description: 'Birlikte oynayan, birlikte gülen bir oyun topluluğu.',
      iconArt: 'gece-ekibi',
      bannerArt: 'aurora',
    },
    NORTH,
    start - 80 * DAY_MS,
  )
  Object.assign(north, {
    verified: true,
    category: 'gaming',
    tags: ['Oyun', 'Espor', 'Sohbet'],
    discoverable: true,
    longDescription: 'Her akşam toplanıyor, ayda bir **turnuva** yapıyoruz. Yeni başlayanlara her zaman yer var.',
    welcomeText: 'Hoş geldin! Önce kurallara göz at, sonra **genel** kanalında kendini tanıt.',
    crowd: { members: 0, online: 0 },
  })
  const emoji = (name: string, color: string, creator: Account, daysAgo: number, animated = false) => ({
    id: world.newId(),
    name,
    url: emojiPicture(color, name.charAt(0).toUpperCase(), animated),
    animated,
    roleIds: [],
    creatorId: id(creator),
    createdAt: world.iso(start - daysAgo * DAY_MS),
  })
  north.emojis = [
    emoji('isik', '#2FB5A0', deniz, 70),
    emoji('kutup', '#5F7CFF', baran, 41),
    emoji('nabiz', '#E0527E', baran, 9, true),
  ]
  const admin = roleNamed(north, 'Yönetici').id
  const moderator = roleNamed(north, 'Moderatör').id
  const player = roleNamed(north, 'Oyuncu').id
  const join = (account: Account, roleIds: Snowflake[], daysAgo: number, nickname?: string) =>
    addMember(world, north, id(account), { roleIds, nickname, at: start - daysAgo * DAY_MS })
  join(ece, [player], 78)
  join(baran, [admin], 77)
  join(zeynep, [moderator, player], 70, 'Zey')
  for (const account of [emre, elif, can, ada, mert]) join(account, [player], 50)
  for (const account of [burak, irem, onur, defne, selin]) join(account, [], 3)
  join(kule, [], 75)
  ban(world, north, people.kaan, deniz, start - 30 * DAY_MS)
  ban(world, north, people.tolga, baran, start - 6 * DAY_MS, 'Uyarılara rağmen reklam yapmayı sürdürdü.')
  openDoor(world, north, baran, { code: 'turnuva24', uses: 14 })
  openDoor(world, north, zeynep, { code: 'misafir', uses: 3, maxUses: 10, maxAgeSec: 604_800, temporary: true })

  const say = writer(world, start)
  const rules = channelNamed(world, north, 'kurallar').id
  const news = channelNamed(world, north, 'duyurular').id
  const general = channelNamed(world, north, 'genel').id
  const games = channelNamed(world, north, 'oyun').id
  const pictures = channelNamed(world, north, 'ekran-görüntüleri').id
  const team = channelNamed(world, north, 'yönetim').id

  say(rules, deniz, 79 * 1440, '# Kurallar\n1. Saygılı ol.\n2. Reklam yapma.\n3. Sürprizleri ||böyle|| gizle.')
  say(news, baran, 6 * 1440, '**Bahar Turnuvası** kayıtları açıldı! Takımını kur, cumartesi görüşürüz.')
  say(news, deniz, 2 * 1440, 'Yeni forum kanalımız hazır: rehberlerini orada paylaşabilirsin.')

  const talkers = [ece, baran, zeynep, emre, elif, deniz, ada, can]
  for (let i = 0; i < 170; i++) {
    const who = talkers[(i * 5 + Math.floor(i / 3)) % talkers.length] ?? ece
    say(general, who, 9 * 1440 - i * 70, SMALL_TALK[(i * 7) % SMALL_TALK.length] ?? '')
  }
  const plan = say(general, zeynep, 300, 'Cumartesi turnuvası için üç takım hazır. Dördüncüyü kim kuruyor?')
  plan.reactions.set('🎉', [id(ece), id(baran), id(deniz)])
  plan.reactions.set('👍', [id(elif)])
  plan.reactions.set(`isik:${north.emojis[0]?.id}`, [id(emre), id(ece)])
  say(general, ece, 290, { content: 'Ben kurarım! Deniz de gelirse tamamız.', replyTo: plan.id })
  const pinned = say(
    general,
    baran,
    240,
    `Sunucu adresi: \`kuzey.kelva.test\`\n\`\`\`ts\nconst takim = ['Ece', 'Deniz', 'Ada']\nconsole.log(takim.length)\n\`\`\``,
  )
  pinned.pinned = true
  say(general, deniz, 200, {
    content: 'Saat kaçta başlasak?',
    poll: {
      question: 'Turnuva saat kaçta başlasın?',
      options: [
        { id: 1, text: '19.00', emoji: null },
        { id: 2, text: '20.30', emoji: '🌙' },
        { id: 3, text: 'Fark etmez', emoji: null },
      ],
      votes: new Map([
        [id(ece), [2]],
        [id(baran), [1]],
        [id(zeynep), [2]],
        [id(emre), [3]],
      ]),
      allowMultiselect: false,
      expiresAt: world.iso(start + 2 * DAY_MS),
      ended: false,
    },
  })
  say(general, elif, 65, {
    content: 'Haritanın notları burada: https://kelva.test/harita',
    embeds: [
      {
        url: 'https://kelva.test/harita',
        type: 'link',
        siteName: 'Kuzey Rehberi',
        title: 'Buz Geçidi haritası',
        description: 'Kısa yollar, saklı sandıklar ve iki farklı çıkış.',
        art: 'peaks',
      },
    ],
  })

  say(games, emre, 900, 'Bu akşam *Gökyüzü Adaları* oynuyoruz, gelen var mı?')
  const question = say(games, ada, 600, 'Kristal mağarasını geçemiyorum, taktik?')
  startThread(world, question.id, games, ada, 'Kristal mağarası taktikleri', [
    [baran, 580, 'Önce soldaki kolu çek, sonra köprü açılıyor.'],
    [ada, 560, 'Oldu! Teşekkürler.'],
    [deniz, 550, 'Bunu rehbere ekleyelim.'],
  ])
  say(pictures, zeynep, 700, {
    content: 'Gün doğumu böyle yakalandı.',
    attachmentIds: [
      addFile(world, zeynep, {
        filename: 'gun-dogumu.png',
        contentType: 'image/png',
        ...samplePhoto(),
      }),
      addFile(world, zeynep, {
        filename: 'kiyi.png',
        contentType: 'image/png',
        art: 'ocean',
        width: 1600,
        height: 900,
      }),
    ],
  })
  say(pictures, ece, 420, {
    content: 'Finali görmeyenler açmasın!',
    attachmentIds: [
      addFile(world, ece, {
        filename: 'final.png',
        contentType: 'image/png',
        art: 'nebula',
        width: 1600,
        height: 900,
        spoiler: true,
      }),
    ],
  })
  say(team, baran, 500, 'Hafta sonu için iki moderatör daha gerekebilir.')

  const guides = channelNamed(world, north, 'rehberler').id
  const post = (who: Account, minutesAgo: number, name: string, tag: string, content: string, replies: Reply[]) =>
    startThread(world, null, guides, who, name, [[who, minutesAgo, content], ...replies], [tag])
  post(
    baran,
    4000,
    'Yeni başlayanlar için ilk gün',
    'rehber',
    'İlk gün yapılacak **beş şey**:\n- Haritayı aç\n- Kampını kur',
    [
      [ece, 3900, 'Çok işime yaradı!'],
      [can, 3000, 'Kamp kurmayı unutmuştum.'],
    ],
  )
  post(elif, 1500, 'Takım sesi kesiliyor', 'soru', 'Sesli odada arada bir ses gidiyor. Sizde de oluyor mu?', [
    [zeynep, 1450, 'Kablosuzdan kabloya geçince düzeldi.'],
  ])
  post(deniz, 700, 'Haftalık etkinlik fikirleri', 'oneri', 'Her hafta farklı bir oyun denesek?', [])

  for (const [who, channel] of [
    [baran, 'Lobi'],
    [zeynep, 'Lobi'],
    [elif, 'Takım 1'],
    [emre, 'Takım 1'],
  ] as const) {
    joinVoice(world, channelNamed(world, north, channel).id, north.id, who, start)
  }
  const stream = world.voice.get(id(emre))
  if (stream) Object.assign(stream, { selfStream: true, streamStartedAt: world.iso(start - 12 * MINUTE_MS) })
  return north
}

function joinVoice(world: World, channelId: Snowflake, communityId: Snowflake, who: Account, start: number) {
  const state: VoiceState = {
    userId: id(who),
    channelId,
    communityId,
    selfMute: false,
    serverMute: false,
    selfDeaf: false,
    serverDeaf: false,
    selfVideo: false,
    selfStream: false,
    joinedAt: world.iso(start - 20 * MINUTE_MS),
  }
  world.voice.set(state.userId, state)
}

type Reply = [who: Account, minutesAgo: number, content: string]

function startThread(
  world: World,
  starterId: Snowflake | null,
  parentId: Snowflake,
  owner: Account,
  name: string,
  messages: Reply[],
  appliedTags: Snowflake[] = [],
): ThreadState {
  const start = world.now()
  const thread: ThreadState = {
    id: world.newId(start - (messages[0]?.[1] ?? 0) * MINUTE_MS - 1000),
    type: 'THREAD_PUBLIC',
    communityId: world.channels.get(parentId)?.communityId ?? '',
    parentId,
    parentMessageId: starterId ?? undefined,
    ownerId: id(owner),
    name,
    archived: false,
    locked: false,
    lastMessageId: null,
    rateLimitPerUser: 0,
    appliedTags,
    members: new Map([[id(owner), { muted: false }]]),
  }
  world.threads.set(thread.id, thread)
  const starter = world.messagesOf(parentId).find((message) => message.id === starterId)
  if (starter) starter.threadId = thread.id
  const say = writer(world, start)
  for (const [who, minutesAgo, content] of messages) say(thread.id, who, minutesAgo, content)
  return thread
}

function foundCoffee(world: World, people: People, start: number): CommunityState {
  const { deniz, ece, baran, zeynep, can, burak, defne, mert } = people
  const coffee = foundCommunity(
    world,
    id(baran),
    {
      name: 'Kod Kahvesi',
      description: 'Yazılımcıların uğrak yeri. Soru sormak serbest.',
      iconArt: 'yazilim-kulubu',
      bannerArt: 'city',
    },
    COFFEE,
    start - 70 * DAY_MS,
  )
  Object.assign(coffee, { category: 'development', tags: ['Yazılım', 'Teknoloji'], discoverable: true })
  addMember(world, coffee, id(deniz), { roleIds: [roleNamed(coffee, 'Moderatör').id], at: start - 60 * DAY_MS })
  for (const account of [ece, zeynep, can, burak, defne, mert])
    addMember(world, coffee, id(account), { at: start - 9 * DAY_MS })

  const say = writer(world, start)
  const general = channelNamed(world, coffee, 'genel').id
  const help = channelNamed(world, coffee, 'yardım').id
  say(general, baran, 2000, 'Bu hafta herkes bir **küçük hata** düzeltsin, cuma günü anlatsın.')
  say(general, can, 1800, 'Benimki yarım saatte çıktı, inanamadım.')
  say(general, deniz, 1700, 'Ben hâlâ arıyorum 🔍')
  say(help, defne, 900, 'Sıralama neden yanlış çıkıyor?\n```js\n[10, 9, 1].sort()\n```')
  say(help, baran, 880, 'Metin gibi sıralıyor. `sort((a, b) => a - b)` dene.')
  const report = Buffer.from('Kod Kahvesi\nHaftanın notları\n- Küçük hatalar\n- Büyük sevinçler\n')
  say(channelNamed(world, coffee, 'projeler').id, zeynep, 600, {
    content: 'Notları ekledim.',
    attachmentIds: [
      addFile(world, zeynep, { filename: 'haftanin-notlari.txt', contentType: 'text/plain', bytes: report }),
    ],
  })
  return coffee
}

/** A service that writes in a channel, and the announcements of another community. */
function addWebhooks(
  world: World,
  { deniz, baran }: People,
  { north, coffee }: Record<'north' | 'coffee', CommunityState>,
  start: number,
) {
  addWebhook(world, north.id, {
    channelId: channelNamed(world, north, 'oyun').id,
    name: 'Sunucu Bekçisi',
    avatarUrl: null,
    creatorId: id(baran),
    createdAt: world.iso(start - 20 * DAY_MS),
    token: randomUUID(),
  })
  const source = channelNamed(world, coffee, 'haberler')
  addWebhook(world, north.id, {
    channelId: channelNamed(world, north, 'genel').id,
    name: `${coffee.name} #${source.name}`,
    avatarUrl: null,
    creatorId: id(deniz),
    createdAt: world.iso(start - 3 * DAY_MS),
    sourceId: source.id,
  })
}

function foundCinema(world: World, people: People, start: number): CommunityState {
  const { ece, deniz, elif, irem, can, selin } = people
  const cinema = foundCommunity(
    world,
    id(ece),
    { name: 'Sinema Kulübü', description: 'Her pazar bir film.', iconArt: 'film-kulubu', bannerArt: 'dusk' },
    CINEMA,
    start - 40 * DAY_MS,
  )
  Object.assign(cinema, { category: 'movies', tags: ['Film'] })
  for (const account of [deniz, elif, irem, can, selin])
    addMember(world, cinema, id(account), { at: start - 30 * DAY_MS })
  const say = writer(world, start)
  const foyer = channelNamed(world, cinema, 'fuaye').id
  const question = say(foyer, ece, 3000, 'Bu pazar için önerisi olan?')
  say(foyer, elif, 2900, { content: 'Sessiz bir film olsun bu kez.', replyTo: question.id })
  say(foyer, deniz, 2800, 'Olur, mısırlar benden.')
  runFilm(world, channelNamed(world, cinema, 'Büyük Salon').id, [elif, irem, can], start)
  return cinema
}

function foundPublicCommunities(world: World, people: People, start: number) {
  const { baran, zeynep, emre, elif, can, burak, defne } = people
  const owners = [zeynep, emre, can, elif, defne, burak]
  PUBLIC.forEach(([name, description, category, preferredLocale, iconArt, bannerArt, members], index) => {
    const owner = owners[index] ?? baran
    const community = foundCommunity(
      world,
      id(owner),
      { name, description, iconArt, bannerArt },
      {
        categories: [
          { name: 'Sohbet', channels: [{ name: 'kurallar', readOnly: true }, text('genel'), voice('Sohbet Odası')] },
        ],
        roles: LEADERS,
      },
      start - (60 - index) * DAY_MS,
    )
    Object.assign(community, {
      category,
      preferredLocale,
      discoverable: true,
      verified: index % 2 === 0,
      tags: ['Sohbet'],
      crowd: { members, online: Math.round(members / 9) },
      longDescription: `${description}\n\nKatıl, kendini tanıt, gerisi gelir.`,
      verificationLevel: { 'Ders Odası': 1, 'Piksel Atölyesi': 1, 'Uzay Günlüğü': 2 }[name as string] ?? 0,
    })
    addMember(world, community, id(baran), { at: start - 20 * DAY_MS })
    if (name === 'Ders Odası') addMember(world, community, id(emre), { at: start - 5 * HOUR_MS })
    const say = writer(world, start)
    say(channelNamed(world, community, 'kurallar').id, owner, 500, '1. Saygılı ol.\n2. Konuya bağlı kal.')
    say(channelNamed(world, community, 'genel').id, owner, 400, 'Hoş geldiniz! Kendinizi tanıtın.')
  })
}

function openConversation(world: World, members: Account[], at: number, name: string | null = null) {
  const conversationId = world.newId(at)
  const type = members.length > 2 ? 'GROUP_DM' : 'DM'
  const ownerId = type === 'GROUP_DM' && members[0] ? id(members[0]) : null
  const conversation = { type, name, iconUrl: null, ownerId, lastMessageId: null } as const
  world.conversations.set(conversationId, { id: conversationId, memberIds: members.map(id), ...conversation })
  return conversationId
}

function writeConversations(world: World, people: People, start: number) {
  const { deniz, ece, baran, zeynep, emre, elif } = people
  const say = writer(world, start)
  const both = openConversation(world, [deniz, ece], start - 60 * DAY_MS)
  say(both, ece, 1600, 'Akşam geliyor musun?')
  say(both, deniz, 1590, 'Geliyorum, yarım saate oradayım.')
  say(both, ece, 1580, {
    type: 'VOICE_NOTE',
    attachmentIds: [
      addFile(world, ece, {
        filename: 'sesli-mesaj.wav',
        contentType: 'audio/wav',
        bytes: tone(),
        durationSec: 2,
        waveform: Array.from({ length: 48 }, (_, i) => Math.round(120 + 100 * Math.sin(i / 3))),
      }),
    ],
  })
  say(openConversation(world, [deniz, baran], start - 30 * DAY_MS), baran, 800, 'Kodunu inceledim, eline sağlık.')
  say(openConversation(world, [ece, elif], start - 15 * DAY_MS), elif, 1200, 'Film listesini gönderdim.')
  const group = openConversation(world, [deniz, ece, zeynep, emre], start - 12 * DAY_MS, 'Hafta Sonu Planı')
  say(group, zeynep, 1000, 'Cumartesi turnuva, pazar film. Uyar mı?')
  say(group, emre, 990, 'Bana uyar 👍')
  rememberFilms(world, both, [deniz, ece], WATCHED_BY_TWO, start)
  rememberFilms(world, group, [deniz, ece, zeynep, emre], [[9, 131, 'Uzaktaki Yıldız', 'screen']], start)
  for (const account of [deniz, ece]) {
    for (const conversation of world.conversationsOf(id(account))) {
      markRead(world, id(account), conversation.id, conversation.lastMessageId)
    }
  }
}

function planEvents(
  world: World,
  people: People,
  { north, coffee, cinema }: Record<'north' | 'coffee' | 'cinema', CommunityState>,
  start: number,
) {
  const { deniz, ece, baran, zeynep, emre, elif, irem } = people
  const plan = (
    community: CommunityState,
    creator: Account,
    name: string,
    fields: {
      type: 'VOICE' | 'STAGE' | 'VIDEO' | 'EXTERNAL'
      channel?: string
      location?: string
      in: number
      art: string
      about?: string
    },
    interested: Account[],
  ) => {
    const eventId = world.newId()
    const lasts = 3 * HOUR_MS
    const status = fields.in > 0 ? 'SCHEDULED' : fields.in + lasts > 0 ? 'ACTIVE' : 'COMPLETED'
    world.events.set(eventId, {
      id: eventId,
      communityId: community.id,
      channelId: fields.channel ? channelNamed(world, community, fields.channel).id : null,
      type: fields.type,
      status,
      name,
      description: fields.about ?? 'Ayrıntılar **genel** kanalında. Herkes davetli.',
      location: fields.location ?? null,
      startsAt: world.iso(start + fields.in),
      endsAt: world.iso(start + fields.in + lasts),
      startedAt: fields.in > 0 ? null : world.iso(start + fields.in),
      coverUrl: null,
      coverArt: fields.art,
      creatorId: id(creator),
      interested: new Set(interested.map(id)),
    })
  }
  plan(north, deniz, 'Bahar Turnuvası', { type: 'STAGE', channel: 'Turnuva Sahnesi', in: 2 * DAY_MS, art: 'arena' }, [
    deniz,
    baran,
    zeynep,
  ])
  plan(north, irem, 'Akşam Lobisi', { type: 'VOICE', channel: 'Lobi', in: -30 * MINUTE_MS, art: 'aurora' }, [emre, ece])
  plan(cinema, ece, 'Film Gecesi', { type: 'VIDEO', channel: 'Büyük Salon', in: 5 * HOUR_MS, art: 'dusk' }, [ece, elif])
  plan(
    coffee,
    baran,
    'Kahve Buluşması',
    { type: 'EXTERNAL', location: 'Kadıköy, İstanbul', in: 6 * DAY_MS, art: 'city' },
    [deniz],
  )
  const talk =
    'Herkes bu ay yaptığı **küçük bir aracı** beş dakikada anlatıyor.\n\n- Slayt şart değil\n- Soru sormak serbest'
  const link = { location: 'https://kod-kahvesi.example/yayin', about: talk }
  plan(coffee, baran, 'Küçük Araçlar Yayını', { type: 'EXTERNAL', ...link, in: 9 * DAY_MS, art: 'peaks' }, [
    zeynep,
    emre,
  ])
  plan(north, zeynep, 'Bulmaca Gecesi', { type: 'VOICE', channel: 'Lobi', in: -5 * DAY_MS, art: 'forest' }, [
    deniz,
    elif,
  ])
  plan(north, baran, 'Kış Finali', { type: 'STAGE', channel: 'Turnuva Sahnesi', in: -16 * DAY_MS, art: 'ocean' }, [
    ece,
    deniz,
    zeynep,
    emre,
  ])
}

/** What Deniz and Ece have not seen yet. */
function writeNews(world: World, people: People, north: CommunityState, coffee: CommunityState, start: number) {
  const { deniz, ece, baran, zeynep, elif } = people
  const say = writer(world, start)
  const games = channelNamed(world, north, 'oyun')
  const mention = say(games.id, zeynep, 45, `<@${id(deniz)}> <@${id(ece)}> bu akşam takımda mısınız?`)
  say(channelNamed(world, coffee, 'genel').id, baran, 30, 'Yeni haftanın konusu: küçük ama güzel araçlar.')
  for (const [name, reply] of [
    ['Haftalık etkinlik fikirleri', 'Önce bulmaca gecesi yapalım!'],
    ['Yeni başlayanlar için ilk gün', 'Buna harita bağlantısını da ekledim.'],
  ]) {
    const post = [...world.threads.values()].find((thread) => thread.name === name)
    const opening = post && world.messagesOf(post.id)[0]
    if (post && reply) say(post.id, zeynep, 25, { content: reply, replyTo: opening?.id })
  }
  ece.saved.set(mention.id, {
    channelId: games.id,
    note: 'Akşam cevap ver',
    savedAt: world.iso(start - 20 * MINUTE_MS),
  })
  deniz.notes.set(id(elif), 'Film kulübünden')
}
