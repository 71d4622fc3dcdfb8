import type { UserState } from '@kelva/contract/staff/choices'
import type { Account } from '../state'
import { suspensionOf } from './suspensions'

/** The state of an account, as the staff's lists show it. */
export function userStateOf(account: Account, now: number): UserState {
  if (account.erasedAt) return 'purged'
  if (suspensionOf(account, now)) return 'suspended'
  if (account.deletionScheduledAt) return 'deleting'
  return account.deactivatedAt ? 'deactivated' : 'active'
}
