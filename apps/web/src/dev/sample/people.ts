/*
 * Builds the people of the gallery from one table. `ROWS` holds what is written by hand; `people`
 * adds identifiers and avatars, and from it come `PERSON`, which gives an identifier for a name,
 * and `SAMPLE_PEOPLE`, which gives a person for an identifier. All of this runs once, when the
 * module loads, and each step needs the one before it, so the order of the declarations matters.
 */
import type { RoleColor } from '@kelva/tokens/roleColors'
import { PORTRAITS } from '@kelva/ui'
import type { ActivityType, ActivityView, PersonView } from '@kelva/ui/views'
import { art } from './art'

export interface SamplePerson extends PersonView {
  handle: string
  status: 'online' | 'idle' | 'dnd' | 'offline'
  activity: ActivityView | null
  roleColor: RoleColor
  bio?: string
}

function makeSamplePerson(
  id: string,
  name: string,
  handle: string,
  status: SamplePerson['status'],
  roleColor: RoleColor,
  activity: ActivityView | null = null,
  bio?: string,
): SamplePerson {
  // The identifier also picks the drawn avatar, so the two can't disagree. A short row like noya's
  // leaves `activity` null and `bio` undefined.
  return { id, name, handle, status, roleColor, activity, bio, avatar: art(id) }
}

const doing = (type: ActivityType, name: string, detail: string | null = null): ActivityView => ({
  type,
  name,
  detail,
  startedAt: null,
})

/** What a person listens to, as its two halves. */
export const SAMPLE_SONG = { title: 'Sessiz Kıyı', artist: 'Liman Sesi' }

/**
 * The parameters of `makeSamplePerson` without the leading identifier, which is added later. Being
 * derived, it makes the compiler check the rows again whenever those parameters change.
 */
type Row = Parameters<typeof makeSamplePerson> extends [string, ...infer Rest] ? Rest : never

/**
 * The order counts: the place of a row decides its portrait and its identifier. A row put in the
 * middle shifts both for everybody after it, so add new people at the end. `satisfies` checks the
 * rows yet keeps their names as literal keys, which `SampleName` relies on.
 */
const ROWS = {
  lavo: [
    'Lavo',
    'lavo',
    'online',
    'role-violet',
    doing('playing', 'Valorant', 'Rekabetçi · 1 sa 12 dk'),
    'İyi insanlar, güzel sohbetler.',
  ],
  nuve: [
    'Nuve',
    'nuve',
    'online',
    'role-violet',
    doing('listening', 'Spotify', `${SAMPLE_SONG.title} — ${SAMPLE_SONG.artist}`),
  ],
  pirel: ['Pirel', 'pirel.png', 'online', 'role-mint', doing('playing', 'Elden Ring', 'Fotoğraf modu · 2 sa')],
  tiko: ['Tiko', 'tiko', 'idle', 'role-mint', doing('custom', 'Kahve molası ☕')],
  ferin: ['Ferin', 'ferinkodlar', 'dnd', 'role-mint', doing('coding', 'VS Code', 'kelva-web düzenleniyor')],
  obel: ['Obel', 'obel', 'online', 'role-amber', doing('playing', 'Counter-Strike 2')],
  lirya: ['Lirya', 'liri', 'online', 'role-blue', doing('watching', 'YouTube', 'Oyun yapımı belgeseli')],
  suvo: ['Suvo', 'suvo.dev', 'online', 'role-blue', doing('voice', 'Sohbet odasında')],
  noya: ['Noya', 'noya', 'idle', 'role-rose'],
  dagen: ['Dagen', 'dagen', 'online', 'role-slate', doing('streaming', 'Minecraft', 'Hayatta kalma · gün 214')],
  zefa: ['Zefa', 'zefa', 'online', 'role-rose', doing('listening', 'Spotify', 'Lo-fi çalışma')],
  tarev: ['Tarev', 'tarev', 'dnd', 'role-slate'],
  ilvo: ['İlvo', 'ilvo', 'online', 'role-slate', doing('playing', 'Stardew Valley')],
  kefo: ['Kefo', 'kefo', 'offline', 'role-slate'],
  ruvi: ['Ruvi', 'ruvi', 'offline', 'role-slate'],
  umlo: ['Umlo', 'umlo', 'online', 'role-slate', doing('custom', 'Final haftası 📚')],
  oneli: ['Oneli', 'oneli', 'idle', 'role-slate'],
  yelo: ['Yelo', 'yelo', 'online', 'role-slate', doing('playing', 'Rocket League')],
} satisfies Record<string, Row>

type SampleName = keyof typeof ROWS

/**
 * `Object.keys` is typed as plain strings, hence the cast. It returns names like these in the
 * order they were written: lavo is at place 0, nuve at 1.
 */
const NAMES = Object.keys(ROWS) as SampleName[]
/**
 * May be shorter than `NAMES`: a person past its end takes their own name as identifier.
 */
const PERSONAS = Object.keys(PORTRAITS)

/**
 * Calls `entryOf` once for each name and stores the result under that name. `Object.fromEntries`
 * forgets which keys exist; the cast restores them, and it holds because no name is skipped.
 */
const byName = <Value>(entryOf: (name: SampleName, place: number) => Value) =>
  Object.fromEntries(NAMES.map((name, place) => [name, entryOf(name, place)])) as Record<SampleName, Value>

/** Everybody by name. Each is drawn by the portrait at the same place in the kit's table, and has its identifier. */
export const people = byName((name, place) => makeSamplePerson(PERSONAS[place] ?? name, ...(ROWS[name] as Row)))

/** Everybody's identifier by name. */
export const PERSON = byName((name) => people[name].id)

/**
 * Two people with the same identifier would leave only the later one here.
 */
export const SAMPLE_PEOPLE: Readonly<Record<string, SamplePerson>> = Object.fromEntries(
  Object.values(people).map((person) => [person.id, person]),
)

/** Who is signed in, in the chats of the gallery. */
export const SAMPLE_ME = people.lavo

/** The person with that identifier; the first one if there is none, so that no story draws an empty person. */
export const samplePerson = (id: string): SamplePerson =>
  Object.hasOwn(SAMPLE_PEOPLE, id) ? SAMPLE_PEOPLE[id]! : people.lavo

/**
 * Keeps the order and the length of `ids`. An unknown identifier becomes lavo rather than being
 * dropped, so a person may appear more than once.
 */
export const samplePeople = (ids: readonly string[]): SamplePerson[] => ids.map(samplePerson)

const { lavo, nuve, pirel, tiko, ferin, obel, lirya, suvo, noya } = people

export const EVENT_GOERS = [nuve, pirel, tiko, lirya, suvo, noya]
export const MENTION_CANDIDATES = [lavo, nuve, pirel, tiko, ferin, obel]
export const SAMPLE_CHAT_AUTHORS = [nuve, lavo, pirel, tiko, ferin, obel, lirya, suvo]
