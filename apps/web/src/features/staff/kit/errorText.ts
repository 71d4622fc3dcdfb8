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

/** A colleague has changed it since it was read; the message contains the new state, where possible. */
export class ChangedMeanwhileError extends Error {}

/**
 * Returns the function that explains a failure in the staff console. The server's texts are Turkish; in English,
 * `conflict` explains what a conflict means on this screen.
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
      // The server's texts are Turkish.
      if (message && (code === 'CONFLICT' || code === 'VALIDATION_ERROR')) {
        if (lang === 'tr') return message
        return (code === 'CONFLICT' && conflict) || t('errors.generic')
      }
      return otherText(error)
    },
    [t, lang, otherText, conflict],
  )
}
