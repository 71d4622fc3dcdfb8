/*
 * Draws one report of the queue as a list item with its severity, reason, preview and the buttons
 * that fit its state. Presses go to the parent through callbacks; the only state kept here is
 * whether the report was fresh. A closed report keeps its review button but loses the checkbox and
 * the other actions. goOnInQueue finds rows by data-report and their buttons by the class
 * mod-report-actions, so these two names must change together with it.
 */
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import { Button, Checkbox, joinClassNames } from '@kelva/ui'
import { useState } from 'react'
import { RelativeTime } from '../../../shell/parts/dates'
import { recordRow } from '../../../shell/parts/recordRow'
import { ReportStatusBadge, SeverityBadge } from '../parts/badges'
import { ModerationMarkdownScope } from '../parts/ModerationMarkdownScope'
import { ReportSnapshotPreview } from '../parts/ReportSnapshotPreview'
import { useModerationI18n } from '../parts/texts'

/**
 * In milliseconds, so a report counts as new for 15 seconds after its creation.
 */
const NEW_FOR_MS = 15_000

interface ReportRowProps {
  report: Report
  name: (id: string | null | undefined) => string
  /** Absent where reports cannot be selected. */
  choice?: { label: string; isChosen: boolean; onChange: (chosen: boolean) => void }
  onReview: () => void
  /** Absent where no action can be taken from here. */
  onTakeAction?: () => void
  onDismiss: () => void
}

export const ReportRow = recordRow(function ReportRow({
  report,
  name,
  choice,
  onReview,
  onTakeAction,
  onDismiss,
}: ReportRowProps) {
  const { t } = useModerationI18n()
  const { id, communityId, reason, severity, status, targetType, targetUserId, snapshot, details, assigneeId } = report
  // Worked out once, when the row mounts. An age of 10,000 ms is below 15,000, so the row is new
  // and stays so until it unmounts, however often it renders. A date that cannot be parsed gives
  // NaN, which makes the comparison false.
  const [isNew] = useState(() => Date.now() - Date.parse(report.createdAt) < NEW_FOR_MS)
  // Without a message in the snapshot there is no channel, and the caption shows the target type
  // alone.
  const channel = snapshot.message?.channelName
  // Labels the list item with the reason. Hidden text in the same span adds the target type and
  // the person, which helps to tell reports with the same reason apart.
  const labelId = `mod-report-reason-${id}`
  // The review button has to stay first among the actions, since goOnInQueue focuses the first
  // button there. Taking action also needs a targetUserId, as there is nobody to act against
  // without one.
  return (
    <li
      data-report={id}
      aria-labelledby={labelId}
      className={joinClassNames(
        'qv-card mod-report',
        `mod-report--${severity}`,
        isNew && 'is-new',
        choice?.isChosen && 'is-selected',
      )}
    >
      <div className="mod-report-head">
        {choice && isOpenReport(report) && (
          <Checkbox label={choice.label} checked={choice.isChosen} onCheckedChange={choice.onChange} />
        )}
        <SeverityBadge severity={severity} />
        <span id={labelId} className="qv-t-label">
          {t(`reasons.${reason}.label`)}
          <span className="qv-sr">{` — ${t(`targetType.${targetType}`)}, ${name(targetUserId)}`}</span>
        </span>
        <span className="qv-t-caption qv-c-3">{t(`targetType.${targetType}`) + (channel ? ` · #${channel}` : '')}</span>
        <span className="qv-t-caption qv-c-3 mod-end">
          <RelativeTime date={report.createdAt} />
        </span>
      </div>
      <div className="mod-report-target">
        <ModerationMarkdownScope communityId={communityId ?? null} links={false}>
          <ReportSnapshotPreview report={report} compact />
        </ModerationMarkdownScope>
      </div>
      {details && <p className="qv-t-sm qv-c-2 mod-report-details">{t('queue.details', { details })}</p>}
      <div className="mod-report-foot">
        <ReportStatusBadge status={status} />
        <span className="qv-t-caption qv-c-3">
          {[
            t('queue.reporter', { name: name(report.reporterId) }),
            assigneeId ? t('queue.assignee', { name: name(assigneeId) }) : t('queue.unassigned'),
          ].join(' · ')}
        </span>
        <div className="mod-report-actions">
          <Button size="sm" icon="eye" onClick={onReview}>
            {t('queue.review')}
          </Button>
          {onTakeAction && isOpenReport(report) && targetUserId && (
            <Button size="sm" variant="secondary" icon="shield" onClick={onTakeAction}>
              {t('queue.takeAction')}
            </Button>
          )}
          {isOpenReport(report) && (
            <Button size="sm" variant="ghost" onClick={onDismiss}>
              {t('queue.dismiss')}
            </Button>
          )}
        </div>
      </div>
    </li>
  )
}, 'li')
