/*
 * Shows counts about an account's conduct and links to the audit log, narrowed to this account by
 * the target type and id in the address. All numbers come ready-made with the detail record, so
 * the panel requests nothing itself.
 */
import type { StaffUserDetail } from '@kelva/contract/staff/accounts'
import { Link } from 'react-router'
import { formatStaffNumber, StaffFactList, StaffPanel, useStaffI18n } from '../kit'

/** Reports about somebody, and the cases of communities' moderators. */
export function SafetyPanel({ detail }: { detail: StaffUserDetail }) {
  const { t, lang } = useStaffI18n()
  const number = (value: number) => formatStaffNumber(value, lang)
  // Both numbers share one row: a total of 3 with 1 open fills the two places of a single text.
  const { reportsAbout } = detail
  return (
    <StaffPanel title={t('users.safety')}>
      <StaffFactList
        rows={[
          [
            t('users.reportsAbout'),
            t('users.reportsAboutValue', { total: number(reportsAbout.total), open: number(reportsAbout.open) }),
          ],
          [t('users.reportsFiled'), number(detail.reportsFiled)],
          [t('users.cases'), number(detail.moderationCases)],
          [t('users.memberships'), number(detail.memberships)],
        ]}
      />
      <div>
        <Link className="qv-link" to={`/staff/audit?targetType=USER&targetId=${detail.user.id}`}>
          {t('users.auditLink')}
        </Link>
      </div>
    </StaffPanel>
  )
}
