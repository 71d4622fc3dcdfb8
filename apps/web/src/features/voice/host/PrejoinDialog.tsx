import { Button, Modal } from '@kelva/ui'
import { useState } from 'react'
import { isAndroidApp } from '../../../core/host/config'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { useVoiceSelfStore } from '../../../core/voice/self'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { rememberPrejoin, requestMicrophone } from '../microphoneQuestion'
import { giveUpJoining, joinVoice } from '../runtime'

/** Explains why the browser will ask for the microphone, and offers to join without one. */
export function PrejoinDialog() {
  const { t } = useI18nNamespace('voice')
  const question = useVoiceSessionStore((session) => session.prejoin)
  const [isAsking, setIsAsking] = useState(false)

  function join(withMicrophone: boolean) {
    if (!withMicrophone) useVoiceSelfStore.getState().setMicOff(true)
    patchVoiceSession({ prejoin: null })
    if (!question) return
    const { channelId, ...arrival } = question
    void joinVoice(channelId, { ...arrival, force: true })
  }

  function listen() {
    rememberPrejoin('listen')
    join(false)
  }

  async function allow() {
    setIsAsking(true)
    const answer = await requestMicrophone()
    setIsAsking(false)
    // The browser's question has no time limit, so the user may be signed out by now.
    if (useVoiceSessionStore.getState().prejoin !== question) return
    if (answer !== 'granted') patchVoiceSession({ micIssue: answer })
    join(answer === 'granted')
  }

  return (
    <Modal
      open={question !== null}
      onOpenChange={() => giveUpJoining('prejoin')}
      size="sm"
      dismissable={!isAsking}
      title={t('prejoin.title')}
      description={t(isAndroidApp ? 'prejoin.bodyAndroid' : 'prejoin.body')}
      footer={
        <>
          <Button variant="ghost" disabled={isAsking} onClick={listen}>
            {t('prejoin.listen')}
          </Button>
          <Button icon="mic" loading={isAsking} onClick={allow}>
            {t('prejoin.allow')}
          </Button>
        </>
      }
    >
      {t('prejoin.remember')}
    </Modal>
  )
}
