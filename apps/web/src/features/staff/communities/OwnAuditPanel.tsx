/*
 * Lists the audit entries it is given, each with its actor, action and time, or a line of text
 * when there are none.
 */
import type { StaffCommunityDetail } from '@kelva/contract/staff/accounts'
import { RelativeTime } from '../../../shell/parts/dates'
import { StaffPanel, StaffPersonChip, useStaffI18n } from '../kit'
import '../kit/staffLists.css'

/** The latest entries of the community's own audit log. */
export function OwnAuditPanel({ entries }: { entries: StaffCommunityDetail['recentAudit'] }) {
  const { t } = useStaffI18n()
  // The entries keep the order in which they arrive. The action is passed on as its raw value and
  // not looked up as a text.
  return (
    <StaffPanel title={t('communities.ownAudit')}>
      {entries.length === 0 && <p className="qv-t-sm qv-c-3">{t('communities.ownAuditEmpty')}</p>}
      {entries.length > 0 && (
        <ul className="staff-lines">
          {entries.map(({ id, actor, action, createdAt }) => (
            <li key={id} className="staff-line">
              <StaffPersonChip user={actor} sub={action} />
              <span className="qv-t-caption qv-c-3">
                <RelativeTime date={createdAt} />
              </span>
            </li>
          ))}
        </ul>
      )}
    </StaffPanel>
  )
}
