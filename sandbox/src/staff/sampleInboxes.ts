/** What people have written to the sample platform. */
import { DAY_MS, HOUR_MS, MINUTE_MS, WEEK_MS } from '@kelva/contract/durations'
import type { FeedbackContext, FeedbackKind, FeedbackStatus } from '@kelva/contract/feedback'
import type { LocaleCode } from '@kelva/contract/records'
import type { ContactStatus } from '@kelva/contract/staff/choices'
import { addFile } from '../founding'
import { samplePhoto } from '../samplePhoto'
import type { World } from '../state'

const PHONE: FeedbackContext = { platform: 'android', appVersion: '0.1.0', viewport: '412x915', locale: 'tr' }
const BROWSER: FeedbackContext = { platform: 'web', appVersion: '0.1.0', viewport: '1440x900', locale: 'tr' }

/** Oldest first: when, who, what, in which state, and from where. */
const FEEDBACK: readonly (readonly [number, string, FeedbackKind, string, FeedbackStatus, FeedbackContext])[] = [
  [
    12 * DAY_MS,
    'emre',
    'IDEA',
    'Takvimi haftalık da görebilsek harika olur.',
    'RESOLVED',
    { ...BROWSER, route: '/events' },
  ],
  [
    6 * DAY_MS,
    'irem',
    'BUG',
    'Bildirime basınca eski mesaja gidiyor.',
    'RESOLVED',
    { ...PHONE, route: '/notifications' },
  ],
  [
    2 * DAY_MS,
    'burak',
    'COMPLAINT',
    'Sesli odada arada bir sesim kesiliyor, arkadaşlarım robot gibi duyuyor.',
    'IN_PROGRESS',
    { ...PHONE, route: '/home' },
  ],
  [
    20 * HOUR_MS,
    'can',
    'IDEA',
    'Film gecesi için geri sayım çıkartması olsa?',
    'NEW',
    { ...BROWSER, route: '/discover' },
  ],
  [
    70 * MINUTE_MS,
    'elif',
    'BUG',
    'Kapak fotoğrafımı yükledim ama kenarları kesilmiş görünüyor.\nEkran görüntüsünü ekledim.',
    'NEW',
    { ...BROWSER, route: '/settings/profile' },
  ],
]

interface SampleMessage {
  ago: number
  name: string
  email: string
  topic: string
  message: string
  locale?: LocaleCode
  status?: ContactStatus
  handledBy?: string
}

/** Oldest first. */
const CONTACT: readonly SampleMessage[] = [
  {
    ago: 8 * DAY_MS,
    name: 'Gökçe Aras',
    email: 'gokce@gazete.example',
    topic: 'basin',
    message: 'Topluluk platformları üzerine bir yazı hazırlıyorum. Kısa bir görüşme yapabilir miyiz?',
    status: 'RESOLVED',
    handledBy: 'asli',
  },
  {
    ago: 3 * DAY_MS,
    name: 'Liam Carter',
    email: 'liam.carter@studio.example',
    topic: 'is-birligi',
    message: 'We run a small game studio and would like to open an official community. Whom should we talk to?',
    locale: 'en',
    status: 'IN_PROGRESS',
    handledBy: 'sude',
  },
  {
    ago: 26 * HOUR_MS,
    name: 'Hatice Bulut',
    email: 'hatice.bulut@posta.example',
    topic: 'kvkk',
    message: 'Hakkımda tuttuğunuz verilerin bir kopyasını nasıl isteyebilirim?',
  },
  {
    ago: 2 * HOUR_MS,
    name: 'Arda Polat',
    email: 'arda+kelva@posta.example',
    topic: 'destek',
    message: 'Telefonumu değiştirdim, doğrulama uygulamam eski telefonda kaldı.\nHesabıma nasıl girebilirim?',
  },
]

/** Votes a week: article, language, helped, did not help. */
const HELP_VOTES = [
  ['hesap/iki-adimli-dogrulama', 'tr', 6, 9],
  ['hesap/sifre-sifirlama', 'tr', 31, 4],
  ['ses/mikrofon-sorunlari', 'tr', 11, 13],
  ['ses/mikrofon-sorunlari', 'en', 5, 2],
  ['topluluk/roller', 'tr', 14, 1],
  ['market/zel-nedir', 'tr', 9, 3],
] as const
const WEEKS = 12

export function fillInboxes(world: World, start: number) {
  const { feedback, contact, helpVotes } = world.staff
  const person = (name: string) => world.accountByName(name)!
  for (const [ago, name, kind, message, status, context] of FEEDBACK) {
    const at = start - ago
    const id = world.newId(at)
    const user = person(name)
    const hasPicture = kind === 'BUG' && status === 'NEW'
    const picture = { filename: 'ekran.png', contentType: 'image/png' }
    const attachmentId = hasPicture ? addFile(world, user, { ...picture, ...samplePhoto() }) : null
    const fields = { userId: user.user.id, attachmentId, createdAt: world.iso(at) }
    feedback.set(id, { id, kind, message, status, context, ...fields })
  }
  for (const { ago, handledBy, locale = 'tr', status = 'NEW', ...written } of CONTACT) {
    const at = start - ago
    const id = world.newId(at)
    const fields = { handledBy: handledBy ? person(handledBy).user.id : null, createdAt: world.iso(at) }
    contact.set(id, { id, locale, status, ...written, ...fields })
  }
  for (let week = 0; week < WEEKS; week++) {
    const day = world.iso(start - week * WEEK_MS - HOUR_MS)
    for (const [article, lang, yes, no] of HELP_VOTES) helpVotes.push({ article, lang, yes, no, day })
  }
}
