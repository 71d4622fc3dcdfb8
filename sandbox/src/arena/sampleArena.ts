/** The arena of the sample world: people who are always up for a game, and what they look for. */
import { DAY_MS } from '@kelva/contract/durations'
import { isAdult } from '../ages'
import { createAccount } from '../founding'
import type { Account, World } from '../state'
import { openListing } from './listings'
import { addGames, gameNamed } from './sampleGames'
import { rememberTeams } from './sampleTeams'
import type { ListingPlan } from './state'

/** Username, name, picture, trust; without a score somebody is new. */
const PLAYERS = [
  ['kuzgun', 'Kuzgun', 'flint', 91],
  ['ruzgar', 'Rüzgâr Tan', 'fjord', 86],
  ['ayca', 'Ayça Toprak', 'orchid', 94],
  ['pusula', 'Pusula', 'beacon', 82],
  ['melisa', 'Melisa Erdem', 'quartz', 88],
  ['bozkurt07', 'Alp Bozkurt', 'walnut', 84],
  ['noktavirgul', 'Nokta Virgül', 'nimbus', 90],
  ['sarp', 'Sarp Ünal', 'saffron', 85],
  ['lavinya', 'Lavinya', 'reef', 93],
  ['gececi', 'Gececi', 'thistle', 81],
  ['poyraz', 'Poyraz Kılıç', 'acorn', 87],
  ['inci', 'İnci Sezer', 'frost', 96],
  ['tetik', 'Tetik', 'mustard', 74],
  ['umay', 'Umay Ateş', 'copper', null],
  ['karanfil', 'Karanfil', 'cobalt', 89],
  ['dalga', 'Dalga Özer', 'tide', 83],
  ['tilki', 'Tilki', 'pewter', 92],
  ['nehir', 'Nehir Aksu', 'harbor', 86],
  ['atmaca', 'Atmaca', 'thistle', 88],
  ['rumeysa', 'Rümeysa Kar', 'orchid', 95],
  ['simsek', 'Şimşek', 'flint', 84],
  ['bulut', 'Bulut Eren', 'walnut', 87],
] as const

/**
 * The order matters: games come first because players, profiles, teams and listings refer to them,
 * and the players must exist before teams and listings look them up by username. The accounts in
 * people have been created by the caller; the players are created here.
 */
export function openArena(world: World, people: Record<string, Account>, start: number) {
  verifyAges(people, start)
  addGames(world)
  const gameIds = [...world.arena.games.keys()]
  for (const [index, [username, displayName, avatarArt, trust]] of PLAYERS.entries()) {
    const given = { username, displayName, avatarArt, email: `${username}@kelva.test`, passwordHash: '' }
    // The time passed falls by one day per row, from 200 days before the start for the first
    // player to 179 for the last, so all of them are older than their age check of 90 days ago.
    const account = createAccount(world, given, start - (200 - index) * DAY_MS)
    // Residents act on their own: rememberTeams writes ratings for them, and Squads accepts
    // invitations in their name.
    account.resident = true
    account.ageCheck = { digest: `ornek-${username}`, verifiedAt: world.iso(start - 90 * DAY_MS) }
    const userId = account.user.id
    // The remainder deals the games out in turn: with six games, the player at index 6 gets the
    // first one again. Somebody without a score also has no microphone.
    world.arena.samplePlayers.set(userId, {
      userId,
      trust,
      hasMic: trust !== null,
      gameId: gameIds[index % gameIds.length]!,
    })
  }
  chooseGames(world, people)
  rememberTeams(world, start)
  // The plans are kept in the world as well as opened, so they remain there as a list separate
  // from the open listings.
  for (const sample of LISTINGS) world.arena.sampleListings.push(listingPlan(world, sample))
  for (const plan of world.arena.sampleListings) openListing(world, plan)
}

/** The ranks and roles that some people have entered for their games. */
function chooseGames(world: World, people: Record<string, Account>) {
  // Adds one game to somebody's profile and keeps those entered before, which is why deniz can be
  // given two games. Roles are matched by name within the game, and a name it does not have is
  // dropped silently. A rank number it does not have gives a null rank.
  const choose = (username: string, slug: string, rankIndex: number, roles: string[]) => {
    const game = gameNamed(world, slug)
    const userId = people[username]?.user.id ?? ''
    const own = world.arena.profiles.get(userId) ?? new Map()
    const rankId = game.ranks.find((rank) => rank.rankIndex === rankIndex)?.id ?? null
    const roleIds = game.roles.filter(({ name }) => roles.includes(name)).map(({ id }) => id)
    world.arena.profiles.set(userId, own.set(game.id, { gameId: game.id, rankId, roleIds, region: 'TR' }))
  }
  // Ranks are counted from 1 across all steps, so 11 in son-kale is the second step of Altın,
  // after three steps each of Demir, Bronz and Gümüş and the first of Altın.
  choose('deniz', 'son-kale', 11, ['Keşifçi', 'Destek'])
  choose('deniz', 'gokyuzu-adalari', 4, ['Dümenci'])
  choose('ece', 'son-kale', 10, ['Nişancı'])
  // Friends who can be called into a party for ranked matches as well.
  for (const [index, username] of ['baran', 'zeynep', 'emre', 'can', 'defne'].entries()) {
    // The remainder spreads the five friends over ranks 10, 11, 12, 10 and 11, which lie close
    // enough together to differ by two at most.
    choose(username, 'son-kale', 10 + (index % 3), ['Öncü'])
    choose(username, 'kor-vadi', 6 + (index % 3), ['Orman'])
  }
}

/**
 * Names stand in for ids here, because games, roles and accounts get their ids only when a world
 * is made; listingPlan looks them up.
 */
type SampleListing = Pick<ListingPlan, 'mode' | 'slotsTotal' | 'description'> &
  Partial<ListingPlan> & { slug: string; players: string[]; role?: string }

/**
 * The rank limits use the same count from 1. In son-kale, 7 to 12 runs from the first step of
 * Gümüş to the last of Altın and so takes in deniz with 11, while 16 to 20 starts at Elmas and
 * leaves him out.
 */
const LISTINGS: SampleListing[] = [
  {
    ...{ slug: 'son-kale', mode: 'CASUAL', slotsTotal: 5, players: ['karanfil', 'dalga', 'tilki'], role: 'Destek' },
    description: 'Akşam rahat maçlar, mikrofon açık',
    micRequired: true,
  },
  {
    ...{ slug: 'son-kale', mode: 'RANKED', slotsTotal: 3, players: ['rumeysa'], rankMin: 7, rankMax: 12 },
    description: 'Platine çıkıyoruz, sakin oynayan gelsin',
    autoAccept: true,
  },
  {
    ...{ slug: 'son-kale', mode: 'RANKED', slotsTotal: 5, players: ['simsek', 'atmaca'], rankMin: 16, rankMax: 20 },
    description: 'Turnuva provası',
    language: 'tr',
  },
  {
    ...{ slug: 'kor-vadi', mode: 'NORMAL', slotsTotal: 5, players: ['nehir', 'bulut'], role: 'Orman' },
    description: 'Yeni başlayanlara sabırlıyız',
  },
]

/** All adults have verified their age except one, who cannot use the arena until then. */
function verifyAges(people: Record<string, Account>, start: number) {
  for (const [username, account] of Object.entries(people)) {
    // Minors are passed over as well, so they too stay without an age check.
    if (!isAdult(account, start) || username === 'burak') continue
    account.ageCheck = { digest: `ornek-${username}`, verifiedAt: new Date(start - 50 * DAY_MS).toISOString() }
  }
}

/**
 * Turns a sample into a full plan. The sample's own wishes are spread last and so replace the open
 * defaults; a sample without a role gets an empty list of needed roles.
 */
function listingPlan(world: World, { slug, players, role, ...wishes }: SampleListing): ListingPlan {
  const game = gameNamed(world, slug)
  const open = { rankMin: null, rankMax: null, micRequired: false, language: 'any', minTrust: null } as const
  return {
    ...{ gameId: game.id, region: 'TR', communityId: null, autoAccept: false, pool: 'ADULT', ...open, ...wishes },
    neededRoleIds: game.roles.filter(({ name }) => name === role).map(({ id }) => id),
    userIds: players.map((username) => world.accountByName(username)?.user.id ?? ''),
  }
}
