/** The bodies and queries of the event endpoints, with their limits and the reasons for refusing them. */
import { z } from 'zod'
import { idSchema } from './authSchemas'
import { EVENT_LIMITS, EVENT_TYPES } from './events'
import { LIMITS } from './limits'

// The content security policy forbids the code that the library would otherwise generate.
z.config({ jitless: true })

const EVENTS_A_PAGE = 50

const dateTime = z.iso.datetime({ offset: true, error: 'Geçerli bir tarih gir.' })
const description = z
  .string()
  .max(LIMITS.eventDescriptionLength, `Açıklama en fazla ${LIMITS.eventDescriptionLength} karakter olabilir.`)

const fields = {
  name: z
    .string('Etkinlik adı gerekli.')
    .trim()
    .min(1, 'Etkinlik adı gerekli.')
    .max(LIMITS.eventNameLength, `Etkinlik adı en fazla ${LIMITS.eventNameLength} karakter olabilir.`),
  type: z.enum(EVENT_TYPES),
  startsAt: dateTime,
}
const optionalFields = {
  channelId: idSchema.nullish(),
  location: z.string().trim().max(EVENT_LIMITS.locationLength).nullish(),
  /** Null removes the end; the same goes for the cover. */
  endsAt: dateTime.nullish(),
  coverAttachmentId: idSchema.nullish(),
}

/** POST /communities/:id/events */
export const EventCreateRequest = z.object({ ...fields, ...optionalFields, description: description.default('') })
export type EventCreateRequest = z.input<typeof EventCreateRequest>

/** PATCH /events/:id */
export const EventUpdateRequest = z
  .object({ ...fields, description })
  .partial()
  .extend(optionalFields)
export type EventUpdateRequest = z.input<typeof EventUpdateRequest>

const listFields = {
  interested: z.enum(['true', 'false']).optional(),
  from: dateTime.optional(),
  to: dateTime.optional(),
  cursor: z.string().max(64).optional(),
  limit: z.coerce.number().pipe(z.int().min(1).max(EVENTS_A_PAGE)).default(25),
}

/** GET /communities/:id/events */
export const CommunityEventsQuery = z.object({
  ...listFields,
  status: z.enum(['upcoming', 'scheduled', 'active', 'completed', 'cancelled']).default('upcoming'),
})

/** GET /users/@me/events */
export const MyEventsQuery = z.object({
  ...listFields,
  status: z.enum(['upcoming', 'completed', 'cancelled']).default('upcoming'),
})

/** GET /events/:id/interested */
export const EventInterestedQuery = z.object({
  after: idSchema.optional(),
  limit: z.coerce.number().pipe(z.int().min(1).max(LIMITS.pageSizeMax)).default(LIMITS.pageSize),
})
