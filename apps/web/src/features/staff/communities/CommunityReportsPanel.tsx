/*
 * Shows how many reports concern a community, and links to the reports and the audit log. Platform
 * reports come as total and open, the community's own as open only.
 */
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { Link } from 'react-router'
import { formatStaffNumber, StaffFactList, StaffPanel, useStaffI18n } from '../kit'
import '../directory/directory.css'

export function CommunityReportsPanel({ community: { id, reports } }: { community: StaffCommunityDetail }) {
  const { t, lang } = useStaffI18n()
  const number = (value: number) => formatStaffNumber(value, lang)
  // Both numbers go into one text shared with the users' pages, so the names total and open must
  // match its placeholders.
  const about = { total: number(reports.platformTotal), open: number(reports.platformOpen) }
  // The audit link carries this community's type and id, while the reports link names no
  // community.
  return (
    <StaffPanel title={t('communities.reports')}>
      <StaffFactList
        rows={[
          [t('communities.platformReports'), t('users.reportsAboutValue', about)],
          [t('communities.communityReports'), number(reports.communityOpen)],
        ]}
      />
      <div className="staff-record-links">
        <Link className="qv-link" to="/staff/reports?scope=all">
          {t('communities.reportsLink')}
        </Link>
        <Link className="qv-link" to={`/staff/audit?targetType=COMMUNITY&targetId=${id}`}>
          {t('users.auditLink')}
        </Link>
      </div>
    </StaffPanel>
  )
}
