/** The requests that change an account. Passwords, codes and identity numbers are never stored here. */

import type { IsoTime, User } from '@kelva/contract/records'
import { takeMe } from '../../../core/account/takeMe'
import { api } from '../../../core/server/api'

export const rereadMe = (): Promise<void> => takeMe(() => api.get<User>('/users/@me'))

// ── Name, address, password ─────────────────────────────────────────────────────────────────────────────────────────

export const changeUsername = (username: string, password: string): Promise<void> =>
  takeMe(() => api.patch<User>('/users/@me/username', { username, password }))

/** The new address counts once the link sent to it has been opened. */
export const changeEmail = (email: string, password: string): Promise<void> =>
  api.patch('/users/@me/email', { email, password })

export const resendVerification = (): Promise<void> => api.post('/auth/resend-verification')

/** Signs out every other device. */
export const changePassword = (currentPassword: string, newPassword: string): Promise<void> =>
  api.patch('/users/@me/password', { currentPassword, newPassword })

// ── Two-step sign-in ────────────────────────────────────────────────────────────────────────────────────────────────

export interface TwoStepSetup {
  /** The setup code for the authenticator app, as a picture. */
  qrDataUrl: string
  /** The same key as text. */
  secret: string
}

export const beginTwoStep = (password: string): Promise<TwoStepSetup> => api.post('/users/@me/mfa', { password })

export const enableTwoStep = async (code: string): Promise<string[]> =>
  (await api.post<{ backupCodes: string[] }>('/users/@me/mfa/enable', { code })).backupCodes

export const disableTwoStep = (proof: Proof): Promise<void> => api.delete('/users/@me/mfa', proof)

// ── Leaving ─────────────────────────────────────────────────────────────────────────────────────────────────────────

export interface Proof {
  password: string
  /** Absent without two-step sign-in. */
  code?: string
}

export const deactivateAccount = (proof: Proof): Promise<void> => api.post('/users/@me/deactivate', proof)

/** The account is deleted after 30 days, unless its owner signs in before. */
export const deleteAccount = (proof: Proof): Promise<void> => api.post('/users/@me/delete', proof)

// ── Phone and age ───────────────────────────────────────────────────────────────────────────────────────────────────

export interface PhoneStatus {
  /** Whether this account may verify a phone. */
  available: boolean
  verified: boolean
  /** The last two digits of the verified number. */
  hint: string | null
  verifiedAt: IsoTime | null
  /** A code has been sent to a number with these last digits. */
  pending: { hint: string } | null
}

export const readPhone = (signal?: AbortSignal): Promise<PhoneStatus> => api.get('/users/@me/phone', { signal })
export const sendPhoneCode = (phone: string): Promise<PhoneStatus> => api.post('/users/@me/phone', { phone })
export const verifyPhone = (code: string): Promise<PhoneStatus> => api.post('/users/@me/phone/verify', { code })
export const removePhone = (): Promise<PhoneStatus> => api.delete('/users/@me/phone')

export interface AgeCheckStatus {
  available: boolean
  verified: boolean
  verifiedAt: IsoTime | null
  /** By the account's date of birth. */
  adult: boolean
}

export interface IdentityDetails {
  tcNo: string
  firstName: string
  lastName: string
  birthYear: number
}

export const readAgeCheck = (signal: AbortSignal): Promise<AgeCheckStatus> =>
  api.get('/users/@me/age-verification', { signal })

/** Only with the user's consent: the details are sent to the population register. */
export const checkAge = (details: IdentityDetails): Promise<AgeCheckStatus> =>
  api.post('/users/@me/age-verification', { ...details, consent: true })
