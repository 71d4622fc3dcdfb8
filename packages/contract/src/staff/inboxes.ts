/** What people write to the platform, as its staff read it: from within the application, and on the public site. */

import type { FeedbackContext, FeedbackKind, FeedbackStatus } from '../feedback'
import type { Attachment, IsoTime, LocaleCode, Snowflake } from '../records'
import type { ContactStatus } from './choices'
import type { StaffPerson } from './governance'

/** GET /staff/feedback */
export interface FeedbackItem {
  id: Snowflake
  kind: FeedbackKind
  message: string
  context: FeedbackContext
  /** A picture of the screen. */
  attachment: Pick<Attachment, 'url' | 'variants' | 'width' | 'height'> | null
  /** Null once the account is gone. */
  user: StaffPerson | null
  status: FeedbackStatus
  createdAt: IsoTime
}

/** What the site's contact form offers. */
export const CONTACT_TOPICS = ['genel', 'destek', 'guvenlik', 'basin', 'is-birligi', 'kvkk'] as const

/** GET /staff/contact */
export interface ContactMessage {
  id: Snowflake
  /** As typed by a stranger, and so is everything below. */
  name: string
  email: string
  /** One of `CONTACT_TOPICS`, or what a later form offers. */
  topic: string
  message: string
  locale: LocaleCode
  status: ContactStatus
  /** Who changed its status last. */
  handledBy: StaffPerson | null
  createdAt: IsoTime
}

/** GET /staff/help-votes: whether an article of the help centre has helped. */
export interface HelpVoteTally {
  article: string
  lang: LocaleCode
  yes: number
  no: number
}
