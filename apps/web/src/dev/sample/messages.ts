/*
 * Supplies the parts of sample messages: heads with author, time and badge, quotes for replies,
 * and lines of text. People are referred to by identifier, and `samplePerson` turns that into the
 * full record.
 */
import type { MessageProps } from '@kelva/ui'
import { PERSON, samplePerson } from './people'
import { screenDate } from './times'

type MemberBadge = NonNullable<MessageProps['badge']>

const ADMIN: MemberBadge = { label: 'Yönetici', tone: 'accent' }
const MODERATOR: MemberBadge = { label: 'Mod', tone: 'neutral' }

/**
 * Keyed by identifier, not by name, because that is what `messageHead` receives; `PERSON`
 * translates.
 */
const SAMPLE_BADGES: Readonly<Record<string, MemberBadge>> = {
  [PERSON.lavo]: ADMIN,
  [PERSON.nuve]: ADMIN,
  [PERSON.pirel]: MODERATOR,
  [PERSON.tiko]: MODERATOR,
  [PERSON.ferin]: MODERATOR,
}

/**
 * People without a role, such as obel, get null. `Object.hasOwn` keeps inherited names like
 * 'toString' from passing as entries.
 */
export const sampleBadge = (id: string): MemberBadge | null =>
  Object.hasOwn(SAMPLE_BADGES, id) ? SAMPLE_BADGES[id]! : null

/**
 * 9 becomes '09' and 21 stays '21', so 9 and 5 give the label 'Bugün 09:05'.
 */
const twoDigits = (value: number) => String(value).padStart(2, '0')

/** Who wrote a message of a sample screen, and when. */
export const messageHead = (id: string, hour: number, minute: number) => ({
  author: samplePerson(id),
  timestamp: screenDate(hour, minute),
  timeLabel: `Bugün ${twoDigits(hour)}:${twoDigits(minute)}`,
  badge: sampleBadge(id),
})

/**
 * The text is passed in rather than looked up, so the caller must give the words of the message it
 * quotes.
 */
export const replyRef = (id: string, text: string) => ({ author: samplePerson(id), text })

export const SAMPLE_CHANNEL_TOPIC = 'Herkese açık sohbet kanalı. Tanış, sohbet et, paylaş.'

export const SAMPLE_CHAT_LINES = [
  'Bu akşam kim sese geliyor?',
  'Ben 21:00 gibi oradayım.',
  'Yeni haritayı denediniz mi, bence çok iyi olmuş.',
  'Turnuva kuralları #duyurular kanalında.',
  'Kahve molası, 10 dk sonra dönüyorum.',
  'Şu sahneyi görmeniz lazım, inanılmaz.',
  'Takım isimlerini yazarsanız listeyi hazırlarım.',
  'Haftaya film gecesi var, öneri bekliyorum.',
  'Dün geceki maç çok çekişmeliydi.',
  'Yayına herkes davetli.',
] as const

/** Lines of the sample chat that cards and notifications quote. */
export const TALK_LINES = {
  nuve: 'Ben de varım! Bu sefer ciddi bir ekip kuralım. 💪',
  ferin: 'sen de gel, tank lazım 😄',
}
