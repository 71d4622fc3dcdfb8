/*
 * Shows a single report with its facts, the reporter's text and the buttons that its present state
 * allows. ReportCard hands the note draft and one set of changes to OpenReport while the report is
 * open, and only the changes to ClosedReport afterwards. A button press goes through `send` to
 * updateReport. The card keeps no copy of the report, so a new state reaches it as a new `report`
 * prop. The assign button and the buttons below share one `running` value, which tells which of
 * them shows its progress.
 */
import { isOpenReport, type Report } from '@kelva/contract/moderation'
import type { ReportPatch } from '@kelva/contract/moderationRequests'
import { Button, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { RelativeTime } from '../../../shell/parts/dates'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { updateReport } from '../api'
import { ReportStatusBadge, SeverityBadge } from '../parts/badges'
import { Facts, type FactsProps } from '../parts/Facts'
import { ModerationPanel } from '../parts/ModerationPanel'
import { useModerationI18n } from '../parts/texts'
import { ResolutionField, sentResolution } from './ResolutionField'
import { useReportNote } from './useReportNote'
import './queue.css'

interface ReportCardProps {
  report: Report
  /**
   * Takes null and undefined as well, so an id that is absent can be passed without a check at the
   * call.
   */
  name: (id: string | null | undefined) => string
  /** Further details, for people who work on several queues. */
  facts?: FactsProps['facts']
}

/**
 * Names the button whose request is running. The two outcomes are spelled like the report's
 * status, so `close` can use one value both here and in the patch.
 */
type Running = 'assign' | 'review' | 'ACTIONED' | 'DISMISSED' | 'reopen'

/** One report on its own page, with the buttons that change its state. */
export function ReportCard({ report, name, facts = [] }: ReportCardProps) {
  const { t } = useModerationI18n()
  // Undefined until the gateway has told who is signed in; the assign button is left out until
  // then.
  const me = useGatewayStore((state) => state.me?.id)
  const changes = useReportChanges(report)
  // The text stays when somebody else closes the report meanwhile.
  const { note, setNote } = useReportNote(report.id)
  const { id, reporterId, assigneeId, reason, severity, status, targetType, details } = report
  const isOpen = isOpenReport(report)
  const panelId = `mod-report-${id}`
  // A button disappears after its action, and the focus with it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the buttons depend on these.
  useEffect(() => {
    // When the focused button is removed, the focus falls back to the body. Only then does the
    // title get it, so a focus that is somewhere else, such as in the note field, is not pulled
    // away. The effect also runs after the first render.
    if (document.activeElement === document.body) document.getElementById(`${panelId}-title`)?.focus()
  }, [panelId, status, assigneeId])
  return (
    <ModerationPanel id={panelId} title={t('case.reportTitle')}>
      <div className="mod-badges">
        <SeverityBadge severity={severity} />
        <ReportStatusBadge status={status} />
        <span className="qv-t-label">
          {t(`reasons.${reason}.label`)}
          <span className="qv-t-caption qv-c-3">{` · ${t(`targetType.${targetType}`)}`}</span>
        </span>
      </div>
      <Facts
        facts={[
          [t('case.reporter'), name(reporterId)],
          [t('case.reportedAt'), <RelativeTime key="at" date={report.createdAt} />],
          [
            t('case.assignee'),
            <span key="who" className="mod-assignee">
              {assigneeId ? name(assigneeId) : t('queue.unassigned')}
              {isOpen && me && me !== assigneeId && (
                <Button
                  size="sm"
                  variant="ghost"
                  loading={changes.running === 'assign'}
                  disabled={changes.running !== null}
                  onClick={() => void changes.send('assign', { assigneeId: me })}
                >
                  {t('case.assignMe')}
                </Button>
              )}
            </span>,
          ],
          ...facts,
        ]}
      />
      {details ? (
        <blockquote className="mod-quote qv-t-body">
          <span className="qv-sr">{`${t('case.detailsLabel')}: `}</span>
          {details}
        </blockquote>
      ) : (
        <p className="qv-t-sm qv-c-3">{t('case.noDetails')}</p>
      )}
      {isOpen ? (
        <OpenReport report={report} changes={changes} note={note} onNote={setNote} />
      ) : (
        <ClosedReport report={report} changes={changes} />
      )}
      <DialogError text={changes.error} />
    </ModerationPanel>
  )
}

/** The card's requests, one at a time, and which of them is running. */
function useReportChanges({ id }: Report) {
  const cache = useQueryClient()
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  // Keeps its value after the request has ended, so it says nothing alone: `running` combines it
  // with isSending. After a finished review it is still 'review', while `running` is null again.
  const [latest, setLatest] = useState<Running | null>(null)
  // `done` runs only after updateReport has resolved. If the request fails, the note stays in its
  // field for another try and no success toast appears.
  const send = (kind: Running, change: ReportPatch, done?: () => void) =>
    submit(async () => {
      setLatest(kind)
      await updateReport(cache, id, change)
      done?.()
    })
  return { running: isSending ? latest : null, error, send }
}

interface StateProps {
  report: Report
  changes: ReturnType<typeof useReportChanges>
}

interface OpenReportProps extends StateProps {
  note: string
  onNote: (note: string) => void
}

function OpenReport({ report: { status, assigneeId }, changes: { running, send }, note, onNote }: OpenReportProps) {
  const { t } = useModerationI18n()
  const { toast } = useToast()
  const me = useGatewayStore((state) => state.me?.id)
  // Also true while the assign button further up is sending, as that request changes the same
  // report.
  const isBusy = running !== null

  // Closes the report with the note typed so far and takes it over in the same patch if nobody has
  // it. For an unassigned report, viewer '2' and an empty note, DISMISSED sends status 'DISMISSED'
  // and assigneeId '2'. If there is an assignee already, the patch names none.
  function close(outcome: 'ACTIONED' | 'DISMISSED') {
    const taking = !assigneeId && me ? { assigneeId: me } : {}
    void send(outcome, { status: outcome, ...sentResolution(note), ...taking }, () => {
      onNote('')
      toast({ tone: 'success', title: t(outcome === 'ACTIONED' ? 'resolution.actioned' : 'dismiss.done') })
    })
  }

  return (
    <>
      <ResolutionField value={note} onChange={onNote} />
      <div role="group" aria-label={t('resolution.group')} className="mod-buttons">
        {status === 'OPEN' && (
          <Button
            size="sm"
            variant="secondary"
            icon="eye"
            disabled={isBusy}
            loading={running === 'review'}
            onClick={() => void send('review', { status: 'REVIEWING', assigneeId: assigneeId ?? me ?? null })}
          >
            {t('resolution.reviewing')}
          </Button>
        )}
        <Button
          size="sm"
          variant="success"
          icon="check"
          disabled={isBusy}
          loading={running === 'ACTIONED'}
          onClick={() => close('ACTIONED')}
        >
          {t('resolution.markActioned')}
        </Button>
        <Button
          size="sm"
          variant="ghost"
          disabled={isBusy}
          loading={running === 'DISMISSED'}
          onClick={() => close('DISMISSED')}
        >
          {t('queue.dismiss')}
        </Button>
      </div>
    </>
  )
}

/**
 * A status other than ACTIONED is worded as dismissed here, so a further closed status would need
 * its own text. The time and the note are left out when the report has none.
 */
function ClosedReport({ report: { status, resolvedAt, resolution }, changes: { running, send } }: StateProps) {
  const { t } = useModerationI18n()
  const { toast } = useToast()

  // The patch names the status alone, without the assignee or the earlier resolution. Once the
  // `report` prop is open again, ReportCard replaces this part with OpenReport.
  const reopen = () =>
    send('reopen', { status: 'OPEN' }, () => toast({ tone: 'success', title: t('resolution.reopened') }))

  return (
    <div className="mod-closed">
      <p className="qv-t-sm">
        {t(status === 'ACTIONED' ? 'resolution.wasActioned' : 'resolution.wasDismissed')}
        {resolvedAt && (
          <>
            {' · '}
            <RelativeTime date={resolvedAt} />
          </>
        )}
      </p>
      {resolution && <p className="qv-t-sm qv-c-2">{t('resolution.note', { note: resolution })}</p>}
      <Button size="sm" variant="secondary" icon="refresh" loading={running === 'reopen'} onClick={() => void reopen()}>
        {t('resolution.reopen')}
      </Button>
    </div>
  )
}
