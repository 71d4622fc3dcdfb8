/** The text key for a phone number or an age that could not be verified; undefined where the general text is enough. */
import { ApiError } from '../../../core/server/api'

export interface ErrorMessage {
  key: string
  count?: number
}

export function phoneErrorMessage(failure: unknown): ErrorMessage | undefined {
  if (!(failure instanceof ApiError)) return
  const { code, details = {} } = failure
  const message = (name: string, count?: number) => ({ key: `account.phoneErrors.${name}`, count })
  if (details.reason === 'PHONE_TAKEN') return message('taken')
  if (details.reason === 'WRONG_CODE') return message('wrongCode', Number(details.attemptsLeft ?? 0))
  if (details.reason === 'TOO_MANY') return message('tooMany')
  if (details.reason === 'NO_CODE') return message('noCode')
  if (code === 'SERVICE_UNAVAILABLE') return message('smsFailed')
  if (code === 'VALIDATION_ERROR' && details.field === 'phone') return message('invalid')
}

const AGE_REASONS = new Map([
  ['NOT_MATCHED', 'notMatched'],
  ['IDENTITY_TAKEN', 'taken'],
  ['BIRTH_YEAR', 'birthYear'],
  ['UNDER_18', 'under18'],
])

export function ageCheckErrorKey(failure: unknown): string | undefined {
  if (!(failure instanceof ApiError)) return
  const { code, details = {} } = failure
  const name =
    AGE_REASONS.get(details.reason ?? '') ??
    (code === 'SERVICE_UNAVAILABLE' ? 'unavailable' : details.field === 'tcNo' ? 'tcNo' : undefined)
  return name && `account.age.errors.${name}`
}
