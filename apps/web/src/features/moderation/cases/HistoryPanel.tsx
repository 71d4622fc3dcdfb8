import type { ModerationCase } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Badge } from '@kelva/ui'
import { RelativeTime } from '../../../shell/parts/dates'
import { CaseTypeBadge } from '../parts/badges'
import { ModerationPanel } from '../parts/ModerationPanel'
import type { ModerationNames } from '../parts/people'
import { useDurationText, useModerationI18n } from '../parts/texts'
import { moderatorName } from './moderatorName'

interface HistoryPanelProps {
  cases: readonly ModerationCase[]
  /** The report of the page; cases that resulted from it are marked. */
  reportId: Snowflake | null
  name: ModerationNames['name']
}

/** What moderators have done about this person so far. */
export function HistoryPanel({ cases, reportId, name }: HistoryPanelProps) {
  const { t } = useModerationI18n()
  const durationText = useDurationText()
  const taken = cases.filter(({ type }) => type !== 'NOTE')
  return (
    <ModerationPanel id="mod-history" title={t('history.title')}>
      {taken.length === 0 ? (
        <p className="qv-t-sm qv-c-3">{t('history.empty')}</p>
      ) : (
        <ol className="mod-history">
          {taken.map((one) => (
            <li key={one.id}>
              <div className="mod-badges">
                <CaseTypeBadge type={one.type} />
                {one.durationSec && <span className="qv-t-sm">{durationText(one.durationSec)}</span>}
                {reportId && one.reportIds.includes(reportId) && (
                  <Badge tone="outline">{t('history.thisReport')}</Badge>
                )}
                <span className="qv-t-caption qv-c-3 mod-end">
                  <RelativeTime date={one.createdAt} />
                </span>
              </div>
              <p className={one.reason ? 'qv-t-sm' : 'qv-t-sm qv-c-3'}>{one.reason || t('history.noReason')}</p>
              <span className="qv-t-caption qv-c-3">
                {t('history.by', { name: moderatorName(one, name, t('automod')) })}
              </span>
            </li>
          ))}
        </ol>
      )}
    </ModerationPanel>
  )
}
