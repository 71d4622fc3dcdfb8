/*
 * Lists the open tasks as rows that link to the matching staff sections, leaving out those the
 * role has no permission for. All counts come from the one overview object, and nothing is fetched
 * here. A count that calls for action gets a coloured badge through its tone, while the others are
 * plain figures.
 */
import type { StaffOverview } from '@kelva/contract/staff/overview'
import { hasStaffPermission, type StaffPermission } from '@kelva/contract/staff/roles'
import { Badge, Chip, Icon } from '@kelva/ui'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { path } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { RelativeTime } from '../../../shell/parts/dates'
import { formatStaffNumber, StaffPanel, useStaffI18n } from '../kit'
import { useStaffRole } from './useStaffRole'
import '../kit/staffLists.css'

/**
 * Further reasons are dropped without a hint; the full number is still in the reports row above
 * them.
 */
const REASONS_SHOWN = 4

/** The open tasks of the viewer's role, with links to them. */
export function StaffWorkQueue({ overview }: { overview: StaffOverview }) {
  const { t, lang } = useStaffI18n()
  // The reason labels live in the moderation texts, so this namespace is needed beside the staff
  // one.
  const { t: moderation } = useI18nNamespace('moderation')
  const role = useStaffRole()
  // Decides which rows are drawn and nothing else. The approvals row isn't behind it, so the panel
  // has at least one row for each role.
  const may = (permission: StaffPermission) => hasStaffPermission(role, permission)
  // A reason without a label falls back to its raw key.
  const reasonText = (reason: string) => moderation(`reasons.${reason}.label`, { defaultValue: reason })

  const { live, reportsByAge, openReportsByReason, oldestOpenReport: oldest, privacyDueSoon } = overview
  // The privacy row shows overdue and due soon as one sum, so the two must not overlap. With 3 due
  // soon and 2 overdue it shows 5 in red; without overdue ones it would be 3 as a warning.
  const overdue = live.overduePrivacyRequests
  const number = (value: number) => formatStaffNumber(value, lang)
  // Object.entries gives a new array, so sorting in place leaves the query's cached data
  // untouched. Ties keep their order: SPAM 1, HATE 2, THREAT 1, NSFW 1, OTHER 1 becomes HATE,
  // SPAM, THREAT, NSFW.
  const reasons = Object.entries(openReportsByReason)
    .sort(([, a], [, b]) => b - a)
    .slice(0, REASONS_SHOWN)
  // Undefined for zero means no badge, so an empty queue doesn't draw the eye.
  const waiting = (count: number) => (count > 0 ? 'warning' : undefined)

  return (
    <StaffPanel title={t('overview.work.title')}>
      <div className="staff-rows">
        {may('reports.view') && (
          <>
            <StaffQueueRow
              to="/staff/reports"
              label={t('overview.work.reports')}
              count={number(live.openReports)}
              tone={waiting(live.openReports)}
              sub={
                live.openReports > 0
                  ? t('overview.work.reportsByAge', {
                      day: number(reportsByAge.day),
                      week: number(reportsByAge.week),
                      older: number(reportsByAge.older),
                    })
                  : t('overview.work.noReports')
              }
            />
            {reasons.length > 0 && (
              <div role="group" className="staff-work-reasons" aria-label={t('overview.work.byReason')}>
                {reasons.map(([reason, count]) => (
                  <Chip key={reason} tag>
                    {reasonText(reason)} <strong>{number(count)}</strong>
                  </Chip>
                ))}
              </div>
            )}
            {oldest && (
              <StaffQueueRow
                to={path`/staff/reports?report=${oldest.id}`}
                label={t('overview.work.oldest')}
                count={<RelativeTime date={oldest.createdAt} />}
                sub={reasonText(oldest.reason)}
              />
            )}
          </>
        )}
        <StaffQueueRow
          to="/staff/approvals"
          label={t('overview.work.approvals')}
          count={number(live.pendingApprovals)}
          tone={waiting(live.pendingApprovals)}
        />
        {may('privacy.manage') && (
          <StaffQueueRow
            to="/staff/privacy"
            label={t('overview.work.privacy')}
            count={number(privacyDueSoon + overdue)}
            tone={overdue > 0 ? 'danger' : waiting(privacyDueSoon)}
            sub={t('overview.work.privacyDue', { soon: number(privacyDueSoon), overdue: number(overdue) })}
          />
        )}
        {may('feedback.view') && (
          <>
            <StaffQueueRow
              to="/staff/contact"
              label={t('overview.work.contact')}
              count={number(live.newContact)}
              tone={waiting(live.newContact)}
            />
            <StaffQueueRow to="/staff/feedback" label={t('overview.work.feedback')} count={number(live.newFeedback)} />
          </>
        )}
        {may('users.view') && (
          <StaffQueueRow
            to="/staff/users?filter=suspended"
            label={t('overview.work.suspendedUsers')}
            count={number(live.suspendedUsers)}
          />
        )}
        {may('communities.view') && (
          <StaffQueueRow
            to="/staff/communities?filter=suspended"
            label={t('overview.work.suspendedCommunities')}
            count={number(live.suspendedCommunities)}
          />
        )}
      </div>
    </StaffPanel>
  )
}

interface StaffQueueRowProps {
  to: string
  label: string
  /**
   * A node rather than a number, because the row of the oldest report shows its age here.
   */
  count: ReactNode
  /**
   * Chooses the look of the count: a badge in this tone, or a plain figure if it is left out.
   */
  tone?: 'warning' | 'danger'
  sub?: string
}

/**
 * The whole row is one link, so neither count nor sub should contain another link or button.
 */
function StaffQueueRow({ to, label, count, tone, sub }: StaffQueueRowProps) {
  return (
    <Link to={to} className="staff-row">
      <span className="staff-row-text">
        <span className="qv-t-sm">{label}</span>
        {sub && <span className="qv-t-caption qv-c-3">{sub}</span>}
      </span>
      {tone ? <Badge tone={tone}>{count}</Badge> : <span className="staff-row-figure qv-t-sm">{count}</span>}
      <Icon name="chevron-right" size={16} className="qv-c-3" />
    </Link>
  )
}
