/*
 * Switches a community's moderation page between the overview and a single case, depending on the
 * `report` and `user` parameters. Opening, filtering and going back only change the address, and
 * what is shown follows from that. The section itself stays mounted through these changes, which
 * lets it remember the last case and put the focus back.
 */
import type { Snowflake } from '@kelva/contract/records'
import { useEffect, useRef } from 'react'
import { useAddress } from '../../core/routes/useAddress'
import { SettingsBlock } from '../../shell/settingsKit'
import { MemberCase } from './cases/MemberCase'
import { ReportCase } from './cases/ReportCase'
import { ModerationDashboard } from './dashboard/ModerationDashboard'
import { useModerationI18n } from './parts/texts'
import { goOnInQueue } from './queue/goOnInQueue'
import { ReportQueue } from './queue/ReportQueue'
import { parseReportFilters, reportFiltersInAddress } from './reportFilters'
import './moderation.css'

/** The moderators' page: the dashboard and the queue, or one case instead. The address holds the whole state. */
export function ModerationSection({ communityId }: { communityId: Snowflake }) {
  const { t } = useModerationI18n()
  const [params, { open, close, set }] = useAddress()
  const [reportId, userId] = [params.get('report'), params.get('user')]
  useReturn(reportId, userId)
  if (reportId || userId) {
    const page = {
      communityId,
      isActionWanted: params.get('focus') === 'actions',
      // `focus` is removed too, or the next case would open with its actions wanted.
      onBack: () => close('report', 'user', 'focus'),
    }
    // A report wins if both parameters are set. The keys make React build the page anew for
    // another case, so no state is carried over from the one before.
    return reportId ? (
      <ReportCase key={`${communityId} ${reportId}`} reportId={reportId} {...page} />
    ) : (
      <MemberCase key={`${communityId} ${userId}`} userId={userId!} {...page} />
    )
  }
  return (
    <>
      <p className="qv-t-body qv-c-2 mod-lead">{t('section.lead')}</p>
      <SettingsBlock id="mod-dashboard" title={t('section.dashboard')}>
        <ModerationDashboard communityId={communityId} onOpenUser={(user) => open({ user })} />
      </SettingsBlock>
      <SettingsBlock id="mod-queue" title={t('section.queue')} description={t('section.queueHelp')}>
        <ReportQueue
          source={{ kind: 'community', communityId }}
          filters={parseReportFilters(params)}
          onFilters={(changes) => set(reportFiltersInAddress(changes))}
          onOpen={({ id }, focus) => open({ report: id, focus })}
          caseActions
        />
      </SettingsBlock>
    </>
  )
}

/** After a case is closed, the focus returns to where it was opened. */
function useReturn(reportId: Snowflake | null, userId: Snowflake | null): void {
  // Holds the case shown by the previous run of the effect, or null for the overview.
  const left = useRef<{ reportId: Snowflake | null; userId: Snowflake | null }>(null)
  useEffect(() => {
    const from = left.current
    left.current = reportId || userId ? { reportId, userId } : null
    // Only the step from a case to the overview moves the focus, not the first visit or a change
    // from one case to another.
    if (!from || left.current) return
    const people = document.querySelectorAll<HTMLElement>('#mod-dashboard [data-person]')
    // Comparing in code spares escaping an id from the address for a selector. After a report, or
    // if the person is no longer listed, the queue takes over.
    const person = !from.reportId && [...people].find(({ dataset }) => dataset.person === from.userId)
    if (person) person.focus()
    else goOnInQueue(document.querySelector('#mod-queue')!, from.reportId)
  }, [reportId, userId])
}
