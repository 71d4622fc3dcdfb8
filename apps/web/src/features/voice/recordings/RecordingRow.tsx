/*
 * Renders one recording in the list with its facts, its player and the actions that its status and
 * rights permit. The row itself only holds whether the player is open. Downloading, stopping and
 * deleting live in a component of their own, each with its own busy state or dialog. Stopping and
 * deleting ask for the community's list again afterwards, and the row relies on that for its new
 * status.
 */
import type { Recording } from '@kelva/contract/recordings'
import type { LocaleCode, RecordingStatus, Snowflake } from '@kelva/contract/records'
import { Badge, type BadgeTone, Button, Icon, IconButton, Spinner, useToast } from '@kelva/ui'
import { useEffect, useRef, useState } from 'react'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { recordRow } from '../../../shell/parts/recordRow'
import { useAction } from '../../../shell/parts/useAction'
import { deleteRecording, recordingUrl, refreshRecordings, stopRecording, useRecordingErrorText } from './api'
import { formatRecordingDate, formatRecordingDateTime, formatRecordingDuration, formatRecordingSize } from './format'
import { RecordingPlayer } from './RecordingPlayer'

/**
 * Typed as a full record, so a new status does not compile until it has a tone.
 */
const RECORDING_STATUS_TONES: Record<RecordingStatus, BadgeTone> = {
  starting: 'live',
  recording: 'live',
  processing: 'neutral',
  ready: 'success',
  failed: 'danger',
}

interface RecordingRowProps {
  recording: Recording
  communityId: Snowflake
  /** A link has opened the list for this recording. */
  isHighlighted: boolean
}

export const RecordingRow = recordRow(function RecordingRow({
  recording,
  communityId,
  isHighlighted,
}: RecordingRowProps) {
  const { t } = useI18nNamespace('recordings')
  const locale = useLanguage()
  const { channelName, mode, status } = recording
  const isReady = status === 'ready'
  // The initial value is read only at the first render: a ready recording opened by a link starts
  // with its player open, but one that becomes ready later waits for a click.
  const [isPlaying, setIsPlaying] = useState(isHighlighted && isReady)
  const row = useRef<HTMLLIElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: only once, when the row is first rendered.
  useEffect(() => {
    // With `nearest` the list does not move if the row is already fully in view.
    if (isHighlighted) row.current?.scrollIntoView({ block: 'nearest' })
  }, [])
  return (
    <li ref={row} className={`rec-row ${isHighlighted ? 'is-highlighted' : ''}`}>
      <Icon name={mode === 'video' ? 'video' : 'voice'} size={18} />
      <div className="rec-row-text">
        <div className="rec-row-head">
          <strong className="qv-truncate">{channelName}</strong>
          <Badge tone={RECORDING_STATUS_TONES[status]}>{t(`list.status.${status}`)}</Badge>
          <span className="qv-t-caption qv-c-3">{t(`list.mode.${mode}`)}</span>
        </div>
        <Details recording={recording} locale={locale} />
      </div>
      <div className="rec-row-actions">
        {isReady && (
          <Button
            size="sm"
            variant="secondary"
            icon={isPlaying ? 'close' : 'voice'}
            aria-expanded={isPlaying}
            onClick={() => setIsPlaying(!isPlaying)}
          >
            {t(isPlaying ? 'list.hide' : 'list.play')}
          </Button>
        )}
        <RowActions recording={recording} communityId={communityId} locale={locale} />
      </div>
      {isReady && isPlaying && <RecordingPlayer recording={recording} />}
    </li>
  )
}, 'li')

function Details({ recording, locale }: { recording: Recording; locale: LocaleCode }) {
  const { t } = useI18nNamespace('recordings')
  const { status, startedAt, startedBy, durationMs, size, expiresAt, stopReason } = recording
  // In both of these states the recording is still running, so its duration is not shown as a
  // final fact.
  const isLive = status === 'recording' || status === 'starting'
  // Entries that do not apply are false and are filtered out before joining. A running recording
  // without a size, for example, shows just its start and who began it.
  const facts = [
    formatRecordingDateTime(startedAt, locale),
    durationMs !== null && !isLive && formatRecordingDuration(durationMs),
    size !== null && formatRecordingSize(size, locale),
    startedBy ? t('list.by', { name: startedBy.displayName }) : t('list.byUnknown'),
  ]
  // A ready recording with an expiry date names that date, even if a stop reason exists. In the
  // other cases the stop reason is shown, and without one the line is left out.
  const fate =
    status === 'ready' && expiresAt
      ? t('list.expires', { date: formatRecordingDate(expiresAt, locale) })
      : stopReason && t(`list.stopReason.${stopReason}`)
  return (
    <>
      <span className="qv-t-caption qv-c-2">{facts.filter(Boolean).join(' · ')}</span>
      {fate && <span className="qv-t-caption qv-c-3">{fate}</span>}
    </>
  )
}

function RowActions({
  recording,
  communityId,
  locale,
}: Omit<RecordingRowProps, 'isHighlighted'> & { locale: LocaleCode }) {
  const { t } = useI18nNamespace('recordings')
  const { toast } = useToast()
  const errorText = useRecordingErrorText()
  // Two separate actions, so that a download in progress does not make the stop button look busy.
  const download = useAction(errorText)
  const stop = useAction(errorText)
  const [isAsking, setIsAsking] = useState(false)
  const { id, channelName, startedAt, status, canStop, canDelete } = recording

  // The list belongs to the community, so the whole of it is refreshed, not just this row.
  const refresh = () => refreshRecordings(communityId)

  // The toast comes before the refresh, so it does not wait for the list. If deleting fails,
  // neither follows, and the error goes to the dialog through the rejected promise.
  async function remove() {
    await deleteRecording(id)
    toast({ tone: 'success', title: t('toast.deleted') })
    await refresh()
  }

  // The stop and delete buttons follow `canStop` and `canDelete` alone, while the download depends
  // on the status. It requests its address with `true`, where the player passes `false`, and hands
  // the result to `followDownload`.
  return (
    <>
      {status === 'ready' && (
        <IconButton
          icon="download"
          label={t('list.download')}
          disabled={download.isBusy}
          onClick={() => void download.run(() => recordingUrl(id, true), { done: followDownload })}
        />
      )}
      {canStop && (
        <Button
          size="sm"
          variant="danger"
          loading={stop.isBusy}
          onClick={() => void stop.run(() => stopRecording(id), { done: refresh })}
        >
          {t('list.stop')}
        </Button>
      )}
      {status === 'processing' && <Spinner size={16} label={t('list.status.processing')} />}
      {canDelete && <IconButton icon="delete" label={t('list.delete')} onClick={() => setIsAsking(true)} />}
      {isAsking && (
        <AsyncConfirmDialog
          title={t('deleteConfirm.title')}
          description={t('deleteConfirm.body', {
            channel: channelName,
            date: formatRecordingDateTime(startedAt, locale),
          })}
          confirmLabel={t('deleteConfirm.confirm')}
          destructive
          errorText={errorText}
          onConfirm={remove}
          onClose={() => setIsAsking(false)}
        />
      )}
    </>
  )
}

/** In a new window: if the address shows a page after all, the call on this page continues. */
function followDownload(url: string): void {
  // `Object.assign` returns the link it has filled, so the click lands on it directly; the link is
  // never added to the page.
  Object.assign(document.createElement('a'), { href: url, target: '_blank', rel: 'noopener', download: '' }).click()
}
