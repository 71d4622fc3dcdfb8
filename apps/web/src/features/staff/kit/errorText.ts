import { useCallback } from 'react'
import { ApiError } from '../../../core/server/api'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useStaffI18n } from './texts'

const REASONS: ReadonlySet<unknown> = new Set([
  'SECOND_PERSON_REQUIRED',
  'CONFLICT_OF_INTEREST',
  'DISCOVERY_BLOCKED',
  'TWO_PERSON_REQUIRED',
  'CONTENT_PRIVATE',
  'GRANT_CLOSED',
  'CONTENT_PUBLIC',
  'IN_EFFECT_MEANWHILE',
  'PUBLIC_MEANWHILE',
  'CODE_SEEN_MEANWHILE',
  'CHANGED_TOO',
  'NO_ROOM_LEFT',
])
const CODES: ReadonlySet<string> = new Set([
  'STAFF_MFA_REQUIRED',
  'STAFF_SUDO_REQUIRED',
  'INVALID_MFA_CODE',
  'HIERARCHY',
  'MISSING_PERMISSIONS',
  'UNKNOWN_USER',
  'NOT_FOUND',
])

/** A colleague has been at it since it was read; the message says what has become of it, where that can be said. */
export class ChangedMeanwhileError extends Error {}

/**
 * Gives the function that says why something of the staff console failed. The server writes Turkish; in English, `conflict`
 * says what a conflict means on the asking screen.
 */
export function useStaffErrorText(conflict?: string): (error: unknown) => string {
  const { t, lang } = useStaffI18n()
  const otherText = useApiErrorText()
  return useCallback(
    (error: unknown) => {
      if (error instanceof ChangedMeanwhileError) return error.message || t('errors.changedMeanwhile')
      if (!(error instanceof ApiError)) return otherText(error)
      const { code, details, message } = error
      if (REASONS.has(details?.reason)) return t(`errors.${details?.reason}`)
      if (CODES.has(code)) return t(`errors.${code}`)
      // The server writes Turkish.
      if (message && (code === 'CONFLICT' || code === 'VALIDATION_ERROR')) {
        if (lang === 'tr') return message
        return (code === 'CONFLICT' && conflict) || t('errors.generic')
      }
      return otherText(error)
    },
    [t, lang, otherText, conflict],
  )
}
