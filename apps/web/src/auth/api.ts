import type { User } from '@kelva/contract/records'
import { getStoredDeviceToken } from '../core/account/session'
import { CLIENT_PLATFORM } from '../core/host/config'
import { api, path } from '../core/server/api'
import type {
  DeviceApproval,
  DevicePollStatus,
  DeviceResendAnswer,
  QrSignInCode,
  SessionOutcome,
  SignInOutcome,
} from './records'

/** A 401 of a sign-in call is its answer, not a reason to renew a session. */
const noRetry = true

/** Adds the proof that this device was approved before, where the host keeps one. */
export async function withDeviceToken<Body extends object>(body: Body): Promise<Body & { deviceToken?: string }> {
  const deviceToken = await getStoredDeviceToken()
  return deviceToken ? { ...body, deviceToken } : body
}

// ── Signing in ──────────────────────────────────────────────────────────────────────────────────────────────────────

export async function signIn(login: string, password: string): Promise<SignInOutcome> {
  const body = await withDeviceToken({ login, password, platform: CLIENT_PLATFORM, reactivate: true })
  return api.post('/auth/login', body, { noRetry })
}

/** Cancels a deletion or a deactivation, then signs in. */
export async function restoreAccount(ticket: string): Promise<SignInOutcome> {
  return api.post('/auth/restore', await withDeviceToken({ ticket }), { noRetry })
}

export const submitCode = (mode: 'totp' | 'backup', ticket: string, code: string) =>
  api.post<SignInOutcome>(path`/auth/mfa/${mode}`, { ticket, code }, { noRetry })

export const register = (body: object) => api.post<SignInOutcome>('/auth/register', body, { noRetry })

// ── New devices ─────────────────────────────────────────────────────────────────────────────────────────────────────

export async function pollDevice(challenge: string, signal: AbortSignal): Promise<SessionOutcome | DevicePollStatus> {
  const body = await withDeviceToken({ challenge, platform: CLIENT_PLATFORM })
  return api.post('/auth/device-verification/poll', body, { noRetry, signal })
}

export const resendDeviceLink = (challenge: string) =>
  api.post<DeviceResendAnswer>('/auth/device-verification/resend', { challenge }, { noRetry })

/** The screen does not wait for this; a challenge that cannot be cancelled expires by itself. */
export function cancelDeviceChallenge(challenge: string): void {
  api.post('/auth/device-verification/cancel', { challenge }, { noRetry }).catch(() => {})
}

export const approveDevice = (token: string) =>
  api.post<SessionOutcome | DeviceApproval>('/auth/verify-device', { token, platform: CLIENT_PLATFORM }, { noRetry })

export const signInHere = (token: string) =>
  api.post<SessionOutcome>('/auth/device-verification/sign-in-here', { token, platform: CLIENT_PLATFORM }, { noRetry })

// ── QR codes ────────────────────────────────────────────────────────────────────────────────────────────────────────

/** Only a desktop application requests a code; in a browser, this page does the same. */
export const createQrCode = () =>
  api.post<QrSignInCode>(
    '/auth/qr/create',
    { platform: CLIENT_PLATFORM === 'web' ? 'desktop-win' : CLIENT_PLATFORM },
    { noRetry },
  )

export const pollQrCode = ({ qrId, pollSecret }: QrSignInCode) =>
  api.post<SessionOutcome | { status: string }>('/auth/qr/poll', { qrId, pollSecret }, { noRetry })

export const approveQrCode = (qrId: string) => api.post<{ deviceName: string }>('/auth/qr/approve', { qrId })

// ── E-mail address and password ─────────────────────────────────────────────────────────────────────────────────────

export const verifyEmail = (token: string) => api.post<{ user: User }>('/auth/verify-email', { token }, { noRetry })

export const confirmEmailChange = (token: string) =>
  api.post<{ user: User }>('/auth/confirm-email-change', { token }, { noRetry })

/** The person's newest record. */
export const readMe = () => api.get<User>('/users/@me')

export const resendVerification = () => api.post('/auth/resend-verification')

export const requestPasswordReset = (email: string) => api.post('/auth/forgot', { email }, { noRetry })

export const resetPassword = (token: string, password: string) =>
  api.post('/auth/reset', { token, password }, { noRetry })

export const saveBirthDate = (dateOfBirth: { year?: number; month?: number }) =>
  api.put<User>('/users/@me/birth-date', { dateOfBirth })
