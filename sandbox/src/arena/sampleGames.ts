/** The games that the sample world plays. */

import type { ArenaMode } from '@kelva/contract/arena'
import { DAY_MS } from '@kelva/contract/durations'
import type { World } from '../state'

/**
 * Describes the sample games briefly and expands them into the full records that the arena works
 * with. addGames must run before anything looks a game up by its slug, since gameNamed throws when
 * there is none. Ids are made anew for each world, so other sample data refers to games by slug
 * and to ranks by number. Each game also gets a few past waiting times.
 */
interface GamePlan {
  slug: string
  name: string
  modes: ArenaMode[]
  regions?: string[]
  teamSizes: number[]
  /** Names of ranks, each with its number of steps. */
  ranks?: [name: string, steps: number][]
  roles?: string[]
  /** Seconds that a search takes on an ordinary evening. */
  wait: number
}

/**
 * Ranks are listed from the lowest to the highest, because their numbers come from this order.
 * Moving or adding one shifts the numbers above it, which the sample profiles and listings use.
 */
const GAMES: GamePlan[] = [
  {
    slug: 'son-kale',
    name: 'Son Kale',
    modes: ['RANKED', 'NORMAL', 'CASUAL'],
    teamSizes: [2, 3, 5],
    ranks: [
      ['Demir', 3],
      ['Bronz', 3],
      ['Gümüş', 3],
      ['Altın', 3],
      ['Platin', 3],
      ['Elmas', 3],
      ['Usta', 1],
      ['Efsane', 1],
    ],
    roles: ['Öncü', 'Keşifçi', 'Nişancı', 'Savunmacı', 'Destek'],
    wait: 14,
  },
  {
    slug: 'kor-vadi',
    name: 'Kor Vadi',
    modes: ['RANKED', 'NORMAL'],
    teamSizes: [2, 5],
    ranks: [
      ['Kıvılcım', 4],
      ['Alev', 4],
      ['Kor', 4],
      ['Yanardağ', 4],
      ['Güneş', 1],
    ],
    roles: ['Üst koridor', 'Orman', 'Orta koridor', 'Alt koridor', 'Destek'],
    wait: 18,
  },
  {
    slug: 'gokyuzu-adalari',
    name: 'Gökyüzü Adaları',
    modes: ['RANKED', 'CASUAL'],
    teamSizes: [2, 3, 4],
    ranks: [
      ['Tüy', 1],
      ['Serçe', 1],
      ['Kırlangıç', 1],
      ['Şahin', 1],
      ['Kartal', 1],
      ['Anka', 1],
    ],
    roles: ['Dümenci', 'Topçu', 'Tamirci'],
    wait: 11,
  },
  {
    slug: 'top-pesinde',
    name: 'Top Peşinde',
    modes: ['RANKED', 'CASUAL'],
    regions: ['TR'],
    teamSizes: [2, 3],
    ranks: [
      ['Amatör', 3],
      ['Yarı profesyonel', 3],
      ['Profesyonel', 3],
      ['Şampiyon', 1],
    ],
    wait: 9,
  },
  {
    slug: 'sis-vadisi',
    name: 'Sis Vadisi',
    modes: ['CASUAL'],
    teamSizes: [4, 8],
    roles: ['Avcı', 'Aşçı', 'İnşaatçı', 'Şifacı'],
    wait: 25,
  },
  {
    slug: 'kivilcim',
    name: 'Kıvılcım',
    modes: ['NORMAL', 'CASUAL'],
    teamSizes: [2],
    ranks: [
      ['Çırak', 1],
      ['Kalfa', 1],
      ['Usta', 1],
    ],
    wait: 7,
  },
]

/**
 * A rank can have at most as many steps as there are numerals here; a higher count would be cut
 * short by slice.
 */
const STEPS = ['I', 'II', 'III', 'IV']

export function addGames(world: World) {
  for (const plan of GAMES) addGame(world, plan)
}

function addGame(
  world: World,
  { slug, name, modes, regions = ['TR', 'EU'], teamSizes, ranks = [], roles = [], wait }: GamePlan,
) {
  const id = world.newId()
  const steps = ranks.flatMap(([rank, count]) =>
    count === 1 ? [rank] : STEPS.slice(0, count).map((step) => `${rank} ${step}`),
  )
  // The position is worked out before the game is in the map, so in an empty arena the first gets
  // 0, the next 10 and so on. The short name takes the first letter of each word: Son Kale becomes
  // SK.
  world.arena.games.set(id, {
    ...{ id, slug, name, regions, teamSizes, picture: null, enabled: true },
    shortName: name
      .split(' ')
      .map((word) => word[0])
      .join(''),
    position: 10 * world.arena.games.size,
    platforms: ['PC'],
    modes: modes.map((code) => ({ code, rankRequired: code === 'RANKED', enabled: true })),
    ranks: steps.map((rank, index) => ({ id: world.newId(), name: rank, rankIndex: index + 1 })),
    roles: roles.map((role) => ({ id: world.newId(), name: role, maxPerTeam: null })),
  })
  // Leaves one wait on each of the last three days for the game's first mode only. With a wait of
  // 14 these are 11, 14 and 18 seconds, the oldest first, and the usual value is the middle one.
  for (const [days, seconds] of [wait - 3, wait, wait + 4].entries()) {
    world.arena.waits.push({ at: world.now() - (3 - days) * DAY_MS, gameId: id, mode: modes[0]!, seconds })
  }
}

/**
 * Throws rather than returning undefined, so a misspelt slug in the sample data shows up at once.
 */
export function gameNamed({ arena }: World, slug: string) {
  const game = [...arena.games.values()].find((one) => one.slug === slug)
  if (!game) throw new Error(`no game ${slug}`)
  return game
}
