/*
 * Shows a banner for each restriction on an account: suspension, deactivation, legal hold and age
 * block. The checks are independent, so several banners can stand together, and an account without
 * restrictions shows none.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { Banner } from '@kelva/ui'
import { useDateText } from '../../../shell/parts/dates'
import { useStaffI18n } from '../kit'
import { useSuspensionText } from '../suspensions/useSuspensionText'

/** The restrictions of an account. */
export function UserBanners({ detail }: { detail: StaffUserDetail }) {
  const { t } = useStaffI18n()
  const { full } = useDateText()
  const suspensionText = useSuspensionText()
  // A scheduled deletion has no banner of its own here. It only adds a second sentence to the
  // legal hold; its date stands in the account panel.
  const { state, deactivatedAt, deletionScheduledAt, legalHold, ageBlock } = detail
  return (
    <>
      {state === 'suspended' && (
        <Banner tone="danger" icon="block">
          {suspensionText(detail)}
        </Banner>
      )}
      {deactivatedAt && (
        <div data-testid="staff-deactivated">
          <Banner icon="bell-off">{t('users.deactivatedBanner', { date: full(deactivatedAt) })}</Banner>
        </div>
      )}
      {legalHold && (
        <Banner tone="warning" icon="lock">
          {t('users.legalHold', { reference: legalHold.reference })}
          {deletionScheduledAt && ` ${t('users.legalHoldPurge')}`}
        </Banner>
      )}
      {ageBlock && (
        <div data-testid="staff-age-block">
          <Banner tone="warning" icon="warning">
            {t('users.ageBlocked', { date: full(ageBlock.deleteAt) })}
          </Banner>
        </div>
      )}
    </>
  )
}
