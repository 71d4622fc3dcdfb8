import { PORTRAITS } from '@kelva/ui'
import type { RoleColor } from '@kelva/ui/roleColors'
import type { ActivityType, ActivityView, PersonView } from '@kelva/ui/views'

export interface SamplePerson extends PersonView {
  handle: string
  status: 'online' | 'idle' | 'dnd' | 'offline'
  activity: ActivityView | null
  roleColor: RoleColor
  bio?: string
}

export function makeSamplePerson(
  id: string,
  name: string,
  handle: string,
  status: SamplePerson['status'],
  roleColor: RoleColor,
  activity: ActivityView | null = null,
  bio?: string,
): SamplePerson {
  return { id, name, handle, status, roleColor, activity, bio, avatar: { src: null, art: id } }
}

const doing = (type: ActivityType, name: string, detail: string | null = null): ActivityView => ({
  type,
  name,
  detail,
  startedAt: null,
})

/** What a person listens to, as its two halves. */
export const SAMPLE_SONG = { title: 'Sessiz Kıyı', artist: 'Liman Sesi' }

type Row = Parameters<typeof makeSamplePerson> extends [string, ...infer Rest] ? Rest : never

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

const NAMES = Object.keys(ROWS) as SampleName[]

/** Each person's identifier by name. It is that of the portrait at the same place in the kit's table. */
export const PERSON = Object.fromEntries(
  NAMES.map((name, place) => [name, Object.keys(PORTRAITS)[place] ?? name]),
) as Record<SampleName, string>

export const SAMPLE_PEOPLE: Readonly<Record<string, SamplePerson>> = Object.fromEntries(
  NAMES.map((name) => [PERSON[name], makeSamplePerson(PERSON[name], ...(ROWS[name] as Row))]),
)

const FIRST_PERSON = SAMPLE_PEOPLE[PERSON.lavo]!

/** The person with that identifier; the first one if there is none, so that no story draws an empty person. */
export const samplePerson = (id: string): SamplePerson =>
  Object.hasOwn(SAMPLE_PEOPLE, id) ? SAMPLE_PEOPLE[id]! : FIRST_PERSON

export const samplePeople = (ids: readonly string[]): SamplePerson[] => ids.map(samplePerson)

/** Everybody by name. */
export const people = Object.fromEntries(NAMES.map((name) => [name, samplePerson(PERSON[name])])) as Record<
  SampleName,
  SamplePerson
>

/** Who is signed in, in the chats of the gallery. */
export const SAMPLE_ME = FIRST_PERSON

export const EVENT_GOERS = samplePeople([
  PERSON.nuve,
  PERSON.pirel,
  PERSON.tiko,
  PERSON.lirya,
  PERSON.suvo,
  PERSON.noya,
])

export const MENTION_CANDIDATES = Object.values(SAMPLE_PEOPLE).slice(0, 6)

export const SAMPLE_CHAT_AUTHORS = samplePeople([
  PERSON.nuve,
  PERSON.lavo,
  PERSON.pirel,
  PERSON.tiko,
  PERSON.ferin,
  PERSON.obel,
  PERSON.lirya,
  PERSON.suvo,
])
