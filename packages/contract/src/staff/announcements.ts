/** What the staff write to people: announcements in the application, and the e-mails that the platform sends. */
import { z } from 'zod'
import type { IsoTime, Snowflake } from '../records'
import { trimmed } from '../requestFields'
import { ANNOUNCEMENT_SEGMENTS, type AnnouncementSegment } from './choices'
import type { StaffPerson } from './governance'
import type { BothLanguages } from './settings'

/** Characters. */
export const ANNOUNCEMENT_LIMITS = { title: 100, body: 500, url: 200 } as const

export type AnnouncementStatus = 'PENDING' | 'QUEUED' | 'SENDING' | 'SENT' | 'CANCELLED'

export interface AnnouncementContent {
  title: BothLanguages
  body: BothLanguages
  /** The page that its notification opens. */
  url: string | null
  segment: AnnouncementSegment
}

export interface Announcement extends AnnouncementContent {
  id: Snowflake
  /** How many people it is for, and how many it has reached. */
  audience: number
  delivered: number
  status: AnnouncementStatus
  createdBy: StaffPerson
  createdAt: IsoTime
  sentAt: IsoTime | null
}

/** A path inside the application; refuses what a browser could take for another site's address. */
export const inAppPathSchema = trimmed(ANNOUNCEMENT_LIMITS.url).regex(
  /^\/(?![/\\])\S*$/,
  'Uygulama içi bir yol gir (ör. /discover).',
)

const inBoth = (max: number, message: string) => {
  const text = z.string(message).trim().min(1, message).max(max)
  return z.object({ tr: text, en: text })
}

export const announcementContentSchema = z.object({
  title: inBoth(ANNOUNCEMENT_LIMITS.title, 'Başlık iki dilde de gerekli.'),
  body: inBoth(ANNOUNCEMENT_LIMITS.body, 'Metin iki dilde de gerekli.'),
  url: inAppPathSchema.nullable(),
  segment: z.enum(ANNOUNCEMENT_SEGMENTS),
})

export interface EmailTemplate {
  name: string
  /** Sent to the team, not to users. */
  internal: boolean
}

export interface EmailTemplates {
  templates: EmailTemplate[]
  /** The viewer's own address, for tests. */
  testAddress: string
}

export interface EmailPreview {
  subject: string
  html: string
  text: string
}
