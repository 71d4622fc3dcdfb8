import { ConfirmDialog } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { joinVoice } from '../runtime'

/** Another room ends the screen share of this one, which others may be watching. */
export function MoveConfirmDialog() {
  const { t } = useI18nNamespace('voice')
  const question = useVoiceSessionStore((session) => session.pendingMove)
  // While the dialog fades out, it still names the channel.
  const [shown, setShown] = useState(question)
  if (question && question !== shown) setShown(question)
  const channel = useGatewayStore((state) => (shown ? (state.channels[shown.channelId]?.name ?? '') : ''))
  return (
    <ConfirmDialog
      open={question !== null}
      onOpenChange={() => patchVoiceSession({ pendingMove: null })}
      title={t('move.title')}
      description={t('move.body', { channel })}
      confirmLabel={t('move.confirm')}
      onConfirm={() => {
        // The room shows how joining goes on.
        if (!question) return
        const { channelId, ...arrival } = question
        void joinVoice(channelId, { ...arrival, force: true })
      }}
    />
  )
}
