import type { Snowflake } from '@kelva/contract/records'
import { compareIdStrings } from '@kelva/contract/snowflake'
import { Segmented } from '@kelva/ui'
import { useEffect, useRef } from 'react'
import { useAddress } from '../../../core/routes/useAddress'
import {
  goOnInQueue,
  parseReportFilters,
  ReportQueue,
  reportFiltersInAddress,
  type StaffScope,
  useModerationI18n,
} from '../../moderation'
import { StaffSectionHeader, useStaffI18n, useStaffPermission } from '../kit'
import { BulkBar } from './BulkBar'
import { StaffReportCase } from './StaffReportCase'
import { useReportSelection } from './useReportSelection'

/** Reports outside of communities, or all of them: the queue, or one case instead. The address has the whole state. */
export function StaffReportsPage() {
  const { t } = useStaffI18n()
  const { t: tModeration } = useModerationI18n()
  const canManage = useStaffPermission('reports.manage')
  const [params, { open, close, set }] = useAddress()
  const reportId = params.get('report')
  const scope: StaffScope = params.get('scope') === 'all' ? 'all' : 'platform'
  const source = { kind: 'staff', scope } as const
  const filters = parseReportFilters(params)
  const selection = useReportSelection(source, filters)
  const queue = useQueueFocus(reportId)

  function finish(ids: ReadonlySet<Snowflake>) {
    selection.clear()
    const [oldest = null] = [...ids].sort(compareIdStrings)
    queue.goOn(oldest, true)
  }

  const scopes: { value: StaffScope; label: string }[] = [
    { value: 'platform', label: tModeration('staff.scopePlatform') },
    { value: 'all', label: tModeration('staff.scopeAll') },
  ]
  return (
    <>
      <StaffSectionHeader
        title={t('sections.reports')}
        description={t('reports.lead')}
        actions={
          !reportId && (
            <Segmented
              label={tModeration('staff.scope')}
              value={scope}
              options={scopes}
              onValueChange={(value) => {
                selection.clear()
                set({ scope: value === 'all' ? value : null })
              }}
            />
          )
        }
      />
      {reportId ? (
        <StaffReportCase key={reportId} reportId={reportId} onBack={() => close('report')} />
      ) : (
        <div ref={queue.ref}>
          <ReportQueue
            source={source}
            filters={filters}
            onFilters={(changes) => {
              selection.clear()
              set(reportFiltersInAddress(changes))
            }}
            onOpen={({ id }) => open({ report: id })}
            selection={
              canManage
                ? {
                    selected: selection.selected,
                    onChange: selection.change,
                    rowLabel: ({ reason }) => t('reports.select', { reason: tModeration(`reasons.${reason}.label`) }),
                    allLabel: t('reports.selectAll'),
                  }
                : undefined
            }
          />
          {canManage && <BulkBar selected={selection.selected} onClear={selection.clear} onDone={finish} />}
        </div>
      )}
    </>
  )
}

/** After a case is closed, the focus returns to where it was opened. */
function useQueueFocus(reportId: Snowflake | null) {
  const queue = useRef<HTMLDivElement>(null)
  const left = useRef<Snowflake>(null)
  const goOn = (from: Snowflake | null, isDone = false) => queue.current && goOnInQueue(queue.current, from, isDone)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only leaving a case counts.
  useEffect(() => {
    if (!reportId && left.current) goOn(left.current)
    left.current = reportId
  }, [reportId])
  return { ref: queue, goOn }
}
