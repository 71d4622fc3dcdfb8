/** Fields that requests of many kinds share. */
import { z } from 'zod'
import { LIMITS } from './limits'

// The content security policy forbids the code that the library would otherwise generate.
z.config({ jitless: true })

export const trimmed = (max: number) => z.string().trim().max(max)
export const whole = (min: number, max: number) => z.int().min(min).max(max)
export const oneOf = <const Value extends number>(values: readonly Value[], message: string) =>
  z.custom<Value>((value) => (values as readonly unknown[]).includes(value), message)

/** The reason that somebody gives for an action, which moderators can read. */
export const reasonSchema = trimmed(LIMITS.reasonLength)
export const isoDateTimeSchema = z.iso.datetime({ offset: true, error: 'Geçerli bir tarih gir.' })
/** Queries carry numbers as text. */
export const pageLimitSchema = z.coerce.number().pipe(whole(1, LIMITS.pageSizeMax)).default(LIMITS.pageSize)
