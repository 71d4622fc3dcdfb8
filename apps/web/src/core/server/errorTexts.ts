import type { PERMISSION_INFO } from '@kelva/contract/permissionInfo'
import type { PermissionName } from '@kelva/contract/permissions'
import type { LocaleCode } from '@kelva/contract/records'
import type { TFunction } from 'i18next'
import { useCallback } from 'react'
import { currentLanguage, i18n, isNamespaceLoaded, useI18nNamespace } from '../texts/i18n'
import { ApiError } from './api'

const DEFAULT_SLOW_DOWN_SECONDS = 5
const DEFAULT_ACCOUNT_AGE_SECONDS = 60

/** Codes with a text of their own in the community screens. */
export const COMMUNITY_ERROR_CODES: ReadonlySet<string> = new Set([
  'MISSING_PERMISSIONS',
  'HIERARCHY',
  'BANNED',
  'EMAIL_NOT_VERIFIED',
  'UNKNOWN_INVITE',
  'UNKNOWN_COMMUNITY',
  'UNKNOWN_CHANNEL',
  'UNKNOWN_ROLE',
  'UNKNOWN_USER',
  'UNKNOWN_WEBHOOK',
  'UNKNOWN_MESSAGE',
  'UNKNOWN_REPORT',
  'ALREADY_DECIDED',
  'INVALID_MFA_CODE',
  'REAUTH_REQUIRED',
  'NETWORK',
  'TOO_LARGE',
  'UNSUPPORTED_TYPE',
  'BLOCKED',
  'UPLOAD_FAILED',
  'UPLOAD_TIMEOUT',
  'PAYLOAD_TOO_LARGE',
  'UNSUPPORTED_MEDIA',
])

/**
 * The generic sentence for any caught value. The server writes Turkish; in English, `refused` says what a refusal means
 * on the asking screen when its code has no text of its own.
 */
export function apiErrorText(error: unknown, refused?: string): string {
  const t = i18n.getFixedT(currentLanguage(), 'common')
  if (!(error instanceof ApiError)) return t('errors.generic')
  const { code, details, retryAfter } = error
  if (code === 'NETWORK') return t('errors.network')
  if (retryAfter) {
    const seconds = Math.ceil(retryAfter)
    if (code === 'ACCOUNT_LOCKED') return t('errors.accountLocked', { seconds })
    if (code === 'RATE_LIMITED') return t('errors.rateLimited', { seconds })
  }
  if (code === 'ACCOUNT_SUSPENDED') {
    const until = longDateTime(details?.until)
    const text = until ? t('errors.accountSuspendedUntil', { until }) : t('errors.accountSuspended')
    return details?.reason ? `${text} ${t('errors.suspensionReason', { reason: details.reason })}` : text
  }
  if (code === 'REGISTRATION_CLOSED') return details?.message?.[currentLanguage()] || t('errors.registrationClosed')
  if (error.message && currentLanguage() === 'tr') return error.message
  for (const name of [details?.reason, code]) {
    const text = name && t(`errors.codes.${name}`, { defaultValue: '' })
    if (text) return text
  }
  return error.status >= 500 ? t('errors.serverBody') : refused || t('errors.generic')
}

function longDateTime(time: string | undefined): string | null {
  const date = new Date(time ?? Number.NaN)
  if (Number.isNaN(date.getTime())) return null
  const locale = currentLanguage() === 'en' ? 'en-GB' : 'tr-TR'
  return date.toLocaleString(locale, { dateStyle: 'long', timeStyle: 'short' })
}

/** The form field that the server blames. */
export const apiErrorField = (error: unknown): string | undefined =>
  error instanceof ApiError ? error.details?.field : undefined

// ── Permission labels ─────────────────────────────────────────────────────────────────────────────────────────────────

let permissionInfo: typeof PERMISSION_INFO | null = null
let permissionInfoLoad: Promise<void> | null = null

/** Loads the words for permissions once per page; after a failure the next call tries again. */
export function loadPermissionInfo(): Promise<void> {
  permissionInfoLoad ??= import('@kelva/contract/permissionInfo').then(
    (module) => {
      permissionInfo = module.PERMISSION_INFO
    },
    () => {
      permissionInfoLoad = null
    },
  )
  return permissionInfoLoad
}

/** The permission's label, or null while the words are loading and for a name without one. */
export function permissionLabel(name: string, language: LocaleCode): string | null {
  if (!permissionInfo) {
    void loadPermissionInfo()
    return null
  }
  const info = Object.hasOwn(permissionInfo, name) ? permissionInfo[name as PermissionName] : undefined
  return info?.[language === 'en' ? 'en' : 'tr'].label ?? null
}

// ── Communities ───────────────────────────────────────────────────────────────────────────────────────────────────────

/** Returns the function that turns a caught value into a sentence for screens of communities, members and events. */
export function useApiErrorText(): (error: unknown) => string {
  const { t } = useI18nNamespace('community')
  return useCallback((error: unknown) => communityErrorText(error, t), [t])
}

/** The same sentence outside of components; `t` translates the community texts. */
export function communityErrorText(error: unknown, t: TFunction): string {
  const isTurkish = currentLanguage() === 'tr'
  if (!isNamespaceLoaded('community')) {
    return (isTurkish && error instanceof ApiError && error.message) || i18n.t('common:errors.generic')
  }
  if (!(error instanceof ApiError)) return t('errors.generic')
  const { code, details, message } = error
  // The server writes Turkish.
  const ownWords = isTurkish ? message : ''

  if (code === 'FORBIDDEN' && details?.reason === 'ACCOUNT_TOO_NEW') {
    const seconds = details.retryAfter ?? DEFAULT_ACCOUNT_AGE_SECONDS
    return t('errors.ACCOUNT_TOO_NEW', { minutes: Math.max(1, Math.ceil(seconds / 60)) })
  }
  if (code === 'FORBIDDEN' && details?.reason === 'INVITES_PAUSED') return t('errors.INVITES_PAUSED')
  if (code === 'RATE_LIMITED') {
    const seconds = error.retryAfter ?? details?.retryAfter ?? DEFAULT_SLOW_DOWN_SECONDS
    return t('errors.RATE_LIMITED', { seconds: Math.max(1, Math.ceil(seconds)) })
  }
  if (code === 'LIMIT_REACHED') return ownWords || t('errors.LIMIT_REACHED', { limit: details?.limit ?? '' })
  if (code === 'FEATURE_DISABLED') return ownWords || t('errors.FEATURE_DISABLED')
  if (code === 'MISSING_PERMISSIONS' && details?.permission) {
    const permission = permissionLabel(details.permission, currentLanguage())
    if (permission) return t('errors.MISSING_PERMISSIONS_NAMED', { permission })
  }
  if (COMMUNITY_ERROR_CODES.has(code)) return t(`errors.${code}`)
  if (message && ['VALIDATION_ERROR', 'CONFLICT', 'FORBIDDEN'].includes(code)) return ownWords || t('errors.generic')
  if (error.status >= 500) return t('errors.server')
  return ownWords || t('errors.generic')
}
