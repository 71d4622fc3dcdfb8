import type { LiveRecording, Snowflake } from '@kelva/contract/records'
import type { ToastOptions } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { leaveVoice } from '../runtime'

/** All notices about a room's recording share one id, so that the newest replaces the others. */
const TOAST_ID = 'recording'
/** Long enough to decide whether to stay. */
const OTHERS_START_MS = 15_000

const isOwn = ({ startedBy }: LiveRecording, userId: Snowflake | undefined) =>
  userId !== undefined && startedBy?.id === userId

export function recordingStarted(t: TFunction, recording: LiveRecording, userId: Snowflake | undefined): ToastOptions {
  const title = t('toast.started')
  if (isOwn(recording, userId)) {
    return { id: TOAST_ID, tone: 'info', icon: 'voice', title, sub: t('toast.startedSelf') }
  }
  const name = recording.startedBy?.name
  return {
    id: TOAST_ID,
    tone: 'warning',
    title,
    sub: t('toast.startedBy', { name: name || t('list.byUnknown') }),
    duration: OTHERS_START_MS,
    action: { label: t('toast.leave'), onClick: () => void leaveVoice() },
  }
}

/** Only the person who started the recording will be notified of the file. */
export function recordingStopped(t: TFunction, recording: LiveRecording, userId: Snowflake | undefined): ToastOptions {
  const sub = isOwn(recording, userId) ? t('toast.stoppedSub') : undefined
  return { id: TOAST_ID, tone: 'info', icon: 'voice', title: t('toast.stopped'), sub }
}
