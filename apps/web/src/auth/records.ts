import type { IsoTime } from '@kelva/contract/records'
import type { SessionPayload } from '../core/account/session'
import type { ClientPlatform } from '../core/host/config'

/** A sign-in from an unknown device that waits for the link which was mailed to the account's owner. */
export interface DeviceChallenge {
  challenge: string
  /** In the server's form, partly hidden. */
  email: string
  /** When the mailed link stops working. */
  expiresAt: IsoTime
  pollIntervalMs: number
}

export type SessionOutcome = { kind: 'session' } & SessionPayload

/** The answer to every sign-in call. */
export type SignInOutcome =
  | SessionOutcome
  | { kind: 'mfa'; ticket: string }
  | ({ kind: 'device-verification' } & DeviceChallenge)
  /** The owner deactivated the account. */
  | { kind: 'reactivate'; ticket: string }
  /** The account will be deleted, but can still be kept. */
  | { kind: 'restore'; ticket: string; deletionScheduledAt: IsoTime }

export interface DevicePollStatus {
  /** Every value except `expired` means: continue to wait. */
  status: string
  reason?: string | null
}

export interface DeviceResendAnswer {
  expiresAt: IsoTime
  resendsLeft: number
}

/** The mailed link's information about the device that asked. */
export interface DeviceApproval {
  deviceName: string
  platform: ClientPlatform
  /** `waiting` while its sign-in screen is still asking, `signed-in` when it is already through. */
  deviceStatus: string
}

export interface QrSignInCode {
  qrId: string
  pollSecret: string
  /** The address that a signed-in device opens to approve the sign-in. */
  url: string
}
