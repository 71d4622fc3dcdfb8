/*
 * Draws one entry of the audit log as a list item: the action and its target, the person with
 * their role, then the optional reason and change, and last the number with the shortened hash.
 * The link and the text of the change come from the helpers in auditText, whose null results
 * decide what is left out.
 */
import type { AuditEntry } from '@kelva/contract/staff/governance'
import { Badge } from '@kelva/ui'
import { Link } from 'react-router'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { StaffPersonChip, StaffRoleBadge, useStaffI18n } from '../kit'
import { auditTargetPath, formatAuditDiff } from './auditText'
import './audit.css'

/** The displayed part of a hash; the line's title has all of it. */
const HASH_SHOWN = 12

export const StaffAuditRow = recordRow(function StaffAuditRow({ entry }: { entry: AuditEntry }) {
  const { t } = useStaffI18n()
  const { seq, hash, action, actor, actorRole, reason, details, createdAt } = entry
  // Without a label the raw id is shown, for example "features" for a setting.
  const target = entry.targetLabel ?? entry.targetId
  // Null for targets without a page; the target then appears as plain text instead of a link.
  const targetPath = auditTargetPath(entry)
  // Null unless the details contain both an old and a new value, and the line is then omitted.
  const change = formatAuditDiff(details)
  return (
    <li className="staff-audit-row">
      <div className="staff-audit-line">
        <Badge tone="neutral">{t(`audit.actions.${action}`, { defaultValue: action })}</Badge>
        {target && targetPath ? (
          <Link to={targetPath} className="qv-link staff-audit-target">
            {target}
          </Link>
        ) : (
          target && <span className="qv-t-sm staff-audit-target">{target}</span>
        )}
        <span className="qv-t-caption qv-c-3 staff-audit-time">
          <RelativeTime date={createdAt} />
        </span>
      </div>
      <div className="staff-audit-line">
        <StaffPersonChip user={actor} sub={actorRole ? undefined : t('common.system')} />
        {actorRole && <StaffRoleBadge role={actorRole} />}
        {Boolean(details.solo) && <Badge tone="outline">{t('approvals.solo')}</Badge>}
      </div>
      {reason && <p className="qv-t-sm staff-audit-reason">{reason}</p>}
      {change && <code className="staff-audit-code">{change}</code>}
      <code className="staff-audit-code qv-c-3" title={hash}>
        {`#${seq} · ${hash.slice(0, HASH_SHOWN)}`}
      </code>
    </li>
  )
}, 'li')
