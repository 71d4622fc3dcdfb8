/** What users tell the platform's team from within the application: what page and platform agree on. */
import type { Snowflake } from './records'

export const FEEDBACK_KINDS = ['BUG', 'IDEA', 'COMPLAINT', 'OTHER'] as const
export type FeedbackKind = (typeof FEEDBACK_KINDS)[number]

export const FEEDBACK_STATUSES = ['NEW', 'IN_PROGRESS', 'RESOLVED'] as const
export type FeedbackStatus = (typeof FEEDBACK_STATUSES)[number]

/** Characters. */
export const FEEDBACK_MESSAGE_MIN = 5
export const FEEDBACK_MESSAGE_MAX = 2000
export const FEEDBACK_CONTEXT_MAX = { route: 300, appVersion: 40, platform: 40, locale: 10, viewport: 20 } as const

/** Where and with what it was sent. */
export interface FeedbackContext {
  route?: string
  appVersion?: string
  platform?: string
  locale?: string
  /** Width and height of the page in pixels, such as 1280x800. */
  viewport?: string
}

/** Body of POST `/feedback`. */
export interface FeedbackSubmission {
  kind: FeedbackKind
  message: string
  context: FeedbackContext
  attachmentId?: Snowflake
}
