/*
 * Lists the reports of one source under the current filters and lets a moderator open, claim,
 * dismiss or select them. The loaded pages are flattened into rows, and the users sent with them
 * go to the name lookup. A review opens the report and claims it in the background; a dismissal
 * asks in a dialog first and then moves the focus on in the list. Filters and selection belong to
 * the parent, while the report being dismissed is state of the queue itself.
 */
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import type { Snowflake } from '@kelva/contract/records'
import { Checkbox, EmptyState, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useId, useMemo, useRef, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { claimReport, useReportList } from '../api'
import type { ReportSource } from '../keys'
import { useModerationNames } from '../parts/people'
import { useModerationI18n } from '../parts/texts'
import { DEFAULT_REPORT_FILTERS, type ReportFilters } from '../reportFilters'
import { DismissDialog } from './DismissDialog'
import { goOnInQueue } from './goOnInQueue'
import { QueueFilters } from './QueueFilters'
import { ReportRow } from './ReportRow'
import './queue.css'

/** For pages that change many reports at once. Only open reports can be selected. */
export interface ReportSelection {
  selected: ReadonlySet<Snowflake>
  /**
   * Gets the ids to change and their new state, not the whole selection: one id from a row, or the
   * ids of all loaded open reports from the box above the list.
   */
  onChange: (ids: Snowflake[], on: boolean) => void
  rowLabel: (report: Report) => string
  allLabel: string
}

interface ReportQueueProps {
  source: ReportSource
  filters: ReportFilters
  onFilters: (changes: Partial<ReportFilters>) => void
  /**
   * `focus` is passed only by the button for taking action; a plain review leaves it out.
   */
  onOpen: (report: Report, focus?: 'actions') => void
  /** Offers a shortcut to the actions against a person. */
  caseActions?: boolean
  selection?: ReportSelection
}

/** The reports that need a decision, newest first; the list is updated when others decide. */
export function ReportQueue({ source, filters, onFilters, onOpen, caseActions = false, selection }: ReportQueueProps) {
  const list = useReportList(source, filters)
  const { data, error, refetch } = list
  // This array and the next keep their identity until `data` changes, so opening the dialog does
  // not build them again.
  const reports = useMemo(() => data?.pages.flatMap((page) => page.reports) ?? [], [data])
  const users = useMemo(() => data?.pages.flatMap((page) => page.users) ?? [], [data])
  const { name } = useModerationNames(source.kind === 'community' ? source.communityId : null, users)
  const { t } = useModerationI18n()
  const claim = useClaim()
  // The dialog is keyed by this report's id, so another report starts with fresh dialog state.
  // After the dismissal goOnInQueue is told to skip the report, because its row may still be
  // listed.
  const [dismissing, setDismissing] = useState<Report | null>(null)
  // goOnInQueue searches this element for the rows and, when none is left, for a radio with
  // tabindex 0. Whatever should receive the focus has to be inside it.
  const queue = useRef<HTMLDivElement>(null)

  const { hasNextPage, fetchNextPage } = list
  // Reports leave the list as they are decided, so the loaded pages can run empty while the server
  // has more. With 0 rows and hasNextPage true, the next page is fetched without a press, and the
  // empty state waits until there is no further page.
  const isWorkedOff = hasNextPage && reports.length === 0
  useEffect(() => {
    if (isWorkedOff) void fetchNextPage()
  }, [isWorkedOff, fetchNextPage])

  return (
    <div ref={queue} className="mod-queue">
      <QueueFilters
        source={source}
        filters={filters}
        onFilters={onFilters}
        isFetching={list.isFetching}
        onRefresh={() => void refetch()}
      />
      {selection && <SelectAll reports={reports} selection={selection} />}
      {!data && (error ? <LoadErrorCallout error={error} onRetry={refetch} /> : <SettingsSkeleton rows={4} avatars />)}
      {data && reports.length === 0 && !hasNextPage && <NoReports source={source} filters={filters} />}
      {reports.length > 0 && (
        <ul className="mod-reports" aria-label={t('queue.listLabel', { count: reports.length })}>
          {reports.map((report) => (
            <ReportRow
              key={report.id}
              report={report}
              name={name}
              choice={
                selection && {
                  label: selection.rowLabel(report),
                  isChosen: selection.selected.has(report.id),
                  onChange: (on) => selection.onChange([report.id], on),
                }
              }
              onReview={() => {
                // The report opens without waiting for the claim. useClaim turns a failure into a
                // toast, so the promise can be dropped here.
                onOpen(report)
                void claim(report)
              }}
              onTakeAction={caseActions ? () => onOpen(report, 'actions') : undefined}
              onDismiss={() => setDismissing(report)}
            />
          ))}
        </ul>
      )}
      <LoadMore byPress query={list} label={t('queue.more')} />
      {dismissing && (
        <DismissDialog
          key={dismissing.id}
          report={dismissing}
          onDismissed={() => queue.current && goOnInQueue(queue.current, dismissing.id, true)}
          onClose={() => setDismissing(null)}
        />
      )}
    </div>
  )
}

/** Opening a report assigns it to the moderator. */
function useClaim() {
  const cache = useQueryClient()
  const { toast } = useToast()
  const errorText = useApiErrorText()
  return async (report: Report) => {
    try {
      // Reads the viewer's id at the moment of the call, so the queue need not render again when
      // it changes.
      await claimReport(cache, report, useGatewayStore.getState().me?.id)
    } catch (error) {
      toast({ id: `claim-${report.id}`, tone: 'error', title: errorText(error) })
    }
  }
}

function SelectAll({ reports, selection }: { reports: readonly Report[]; selection: ReportSelection }) {
  const id = useId()
  // Closed reports have no checkbox in their row, so they must not count here, or the box could
  // never become checked.
  const open = reports.filter(isOpenReport).map((report) => report.id)
  if (open.length === 0) return null
  // With 3 open reports of which 2 are selected this is false, and a press selects all 3; the next
  // press clears them. `every` is true for an empty array, which is why the case without open
  // reports has returned before.
  const isAll = open.every((reportId) => selection.selected.has(reportId))
  const toggle = () => selection.onChange(open, !isAll)
  // The visible text is hidden from screen readers because the checkbox carries the same label; a
  // click on the text does the same as one on the box.
  return (
    <div className="mod-select-all">
      <Checkbox id={id} label={selection.allLabel} checked={isAll} onCheckedChange={toggle} />
      <span aria-hidden="true" className="qv-t-sm" onClick={toggle}>
        {selection.allLabel}
      </span>
    </div>
  )
}

function NoReports({ source, filters }: Pick<ReportQueueProps, 'source' | 'filters'>) {
  const { t } = useModerationI18n()
  const { status, severity, type } = filters
  // A status other than the default counts as a filter too. An empty queue under the default
  // filters gets the text for an empty queue, while an empty list of dismissed reports gets the
  // one for no results.
  const isFiltered = status !== DEFAULT_REPORT_FILTERS.status || severity !== '' || type !== ''
  return (
    <EmptyState
      kind={isFiltered ? 'no-search-results' : 'no-notifications'}
      size={110}
      // A community's queue has a heading of its own above it.
      headingLevel={source.kind === 'staff' ? 2 : 3}
      title={t(isFiltered ? 'queue.noResults' : 'queue.emptyTitle')}
      description={t(isFiltered ? 'queue.noResultsHelp' : 'queue.emptyDescription')}
    />
  )
}
