/*
 * Shows a banner with the kind of recording, who began it and how long it has run, and lets those
 * who may do so stop it. The clock makes the banner render anew each second, while the stop button
 * keeps its own state for the question it asks first. After a confirmed stop, the same toast text
 * is used as for a recording that ends by itself.
 */
import type { LiveRecording } from '@kelva/contract/records'
import { Banner, Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { stopRecording, useRecordingErrorText } from './api'
import { formatRecordingDuration } from './format'
import { recordingStopped } from './recordingToasts'

/** Shown above a room while it is recorded. */
export function RecordingBar({ recording, canStop }: { recording: LiveRecording; canStop: boolean }) {
  const { t } = useI18nNamespace('recordings')
  const { status, mode, startedAt, startedBy } = recording
  // Both sides are milliseconds: a start 90 seconds ago gives 90000, which the formatter turns
  // into text.
  const elapsed = formatRecordingDuration(useNowWhile(true, 1000) - Date.parse(startedAt))
  // While the recording is starting, that status takes the place of the mode in the text key.
  const what = status === 'starting' ? 'starting' : mode
  return (
    // A notice has announced the beginning; the running time must not be read out every second.
    <Banner tone="danger" icon="voice" live="off" action={canStop && <StopButton recording={recording} />}>
      <strong>{t(`banner.${what}`)}</strong>{' '}
      {startedBy?.name ? t('banner.by', { name: startedBy.name, elapsed }) : elapsed}
    </Banner>
  )
}

function StopButton({ recording }: { recording: LiveRecording }) {
  const { t } = useI18nNamespace('recordings')
  const { toast } = useToast()
  const errorText = useRecordingErrorText()
  const [isAsking, setIsAsking] = useState(false)

  // A failed request is not caught here: it skips the toast and rejects the promise given to the
  // dialog, which also receives `errorText`.
  async function stop() {
    await stopRecording(recording.id)
    toast(recordingStopped(t, recording, useGatewayStore.getState().me?.id))
  }
  return (
    <>
      <Button size="sm" variant="danger" onClick={() => setIsAsking(true)}>
        {t('banner.stop')}
      </Button>
      {isAsking && (
        <AsyncConfirmDialog
          title={t('stopConfirm.title')}
          description={t('stopConfirm.body')}
          confirmLabel={t('stopConfirm.confirm')}
          destructive
          errorText={errorText}
          onConfirm={stop}
          onClose={() => setIsAsking(false)}
        />
      )}
    </>
  )
}
