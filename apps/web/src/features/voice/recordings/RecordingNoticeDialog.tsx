/*
 * Holds back the entry into a recorded channel until the user agrees. The session store carries
 * the notice, and its presence opens the dialog. Agreeing stores the acknowledgement, clears the
 * notice and joins again with the same arguments; closing in another way gives up the join.
 */
import { RECORDING_LIMITS } from '@kelva/contract/recordings'
import { Button, Modal } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { translateWithTags, useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { acknowledgeRecording, patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { giveUpJoining, joinVoice } from '../runtime'
import { formatRecordingTime } from './format'
import './recordings.css'

/** Before entering a recorded channel, people read who records it and who may listen. */
export function RecordingNoticeDialog() {
  const { t } = useI18nNamespace('recordings')
  const locale = useLanguage()
  const notice = useVoiceSessionStore((session) => session.recordingNotice)
  // The dialog keeps its text while it fades out.
  const [shown, setShown] = useState(notice)
  // Setting state during rendering is allowed here because the comparison ends it after one
  // repetition. A null notice is not copied, which is what preserves the text.
  if (notice && notice !== shown) setShown(notice)
  const channelName = useGatewayStore((state) => (shown ? state.channels[shown.channelId]?.name : undefined))
  if (!shown) return null

  // Whatever the notice holds besides these two fields goes back to `joinVoice` unchanged as its
  // second argument.
  const { recording, channelId, ...arrival } = shown
  const close = () => giveUpJoining('recordingNotice')
  const join = () => {
    // This comes before the join because `RecordingToasts` looks up the same id on arrival and
    // then does not announce the recording again. A later recording has another id and is not
    // covered.
    acknowledgeRecording(recording.id)
    patchVoiceSession({ recordingNotice: null })
    void joinVoice(channelId, arrival)
  }
  const time = formatRecordingTime(recording.startedAt, locale)
  const name = recording.startedBy?.name
  return (
    <Modal
      open={notice !== null}
      onOpenChange={close}
      size="sm"
      title={t('notice.title')}
      description={channelName}
      footer={
        <>
          <Button variant="ghost" onClick={close}>
            {t('notice.cancel')}
          </Button>
          <Button variant="success" icon="voice-channel" onClick={join}>
            {t('notice.join')}
          </Button>
        </>
      }
    >
      <div className="rec-notice">
        <p>
          {name
            ? translateWithTags(t, 'notice.by', { name, time }, { b: <strong /> })
            : t('notice.byUnknown', { time })}{' '}
          {t(recording.mode === 'video' ? 'notice.whatVideo' : 'notice.whatAudio')}
        </p>
        <p>{t('notice.who', { days: RECORDING_LIMITS.retentionDays })}</p>
        <p className="qv-c-3">{t('notice.law')}</p>
      </div>
    </Modal>
  )
}
