import type { LiveRecording } from '@kelva/contract/records'
import { Banner, Button, ConfirmDialog, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useNowWhile } from '../../../core/texts/format'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useAction } from '../../../shell/parts/useAction'
import { stopRecording, useRecordingErrorText } from './api'
import { formatRecordingDuration } from './format'
import { recordingStopped } from './recordingToasts'

/** Stands over a room for as long as it is recorded. */
export function RecordingBar({ recording, canStop }: { recording: LiveRecording; canStop: boolean }) {
  const { t } = useI18nNamespace('recordings')
  const { status, mode, startedAt, startedBy } = recording
  const elapsed = formatRecordingDuration(useNowWhile(true, 1000) - Date.parse(startedAt))
  const what = status === 'starting' ? 'starting' : mode
  return (
    // A notice has told of the beginning; the running time must not be read out every second.
    <Banner tone="danger" icon="voice" live="off" action={canStop && <StopButton recording={recording} />}>
      <strong>{t(`banner.${what}`)}</strong>{' '}
      {startedBy?.name ? t('banner.by', { name: startedBy.name, elapsed }) : elapsed}
    </Banner>
  )
}

function StopButton({ recording }: { recording: LiveRecording }) {
  const { t } = useI18nNamespace('recordings')
  const { toast } = useToast()
  const { run } = useAction(useRecordingErrorText())
  const [isAsking, setIsAsking] = useState(false)

  const stop = () =>
    run(async () => {
      await stopRecording(recording.id)
      toast(recordingStopped(t, recording, useGatewayStore.getState().me?.id))
    })
  return (
    <>
      <Button size="sm" variant="danger" onClick={() => setIsAsking(true)}>
        {t('banner.stop')}
      </Button>
      <ConfirmDialog
        open={isAsking}
        onOpenChange={setIsAsking}
        title={t('stopConfirm.title')}
        description={t('stopConfirm.body')}
        confirmLabel={t('stopConfirm.confirm')}
        destructive
        onConfirm={stop}
      />
    </>
  )
}
