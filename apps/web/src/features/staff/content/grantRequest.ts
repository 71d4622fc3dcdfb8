/** When a request for access is complete, and the body that it sends. */
import type { Snowflake } from '@kelva/contract/records'

export const GRANT_FORM_DEFAULTS = {
  messageId: '',
  channelId: '',
  /** The local date and time in the field. */
  at: '',
  reportId: '',
  legalReference: '',
  reason: '',
}
export type GrantForm = typeof GRANT_FORM_DEFAULTS

const REFERENCE_MIN = 2
const REASON_MIN = 3

export interface GrantRequestBody {
  messageId?: Snowflake
  channelId?: Snowflake
  at?: string
  reportId?: Snowflake
  legalReference?: string
  reason: string
}

/** Null while the message, the legal basis or the reason is missing. */
export function toGrantRequest({ messageId, channelId, at, reportId, ...texts }: GrantForm): GrantRequestBody | null {
  const legalReference = texts.legalReference.trim()
  const reason = texts.reason.trim()
  const moment = new Date(at)
  const isMoment = channelId !== '' && !Number.isNaN(moment.getTime())
  const isAboutSomething = messageId || isMoment || reportId
  const isFounded = reportId || legalReference.length >= REFERENCE_MIN
  if (!isAboutSomething || !isFounded || reason.length < REASON_MIN) return null
  return {
    ...(messageId ? { messageId } : isMoment && { channelId, at: moment.toISOString() }),
    ...(reportId && { reportId }),
    ...(legalReference && { legalReference }),
    reason,
  }
}
