import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { useDateText } from '../../../shell/parts/dates'
import { useStaffI18n } from '../kit'

/** Returns the function that describes how long somebody is suspended, and why. */
export function useSuspensionText() {
  const { t } = useStaffI18n()
  const { full } = useDateText()
  return ({ suspendedUntil, suspensionReason }: StaffUserDetail): string => {
    const length = suspendedUntil
      ? t('users.suspendedUntil', { date: full(suspendedUntil) })
      : t('users.suspendedForever')
    return suspensionReason ? `${length} — ${suspensionReason}` : length
  }
}
