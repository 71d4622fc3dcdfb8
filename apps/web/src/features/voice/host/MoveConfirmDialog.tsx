import { ConfirmDialog } from '@kelva/ui'
import { useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { callTargetName } from '../../../core/voice/callTarget'
import { patchVoiceSession, useVoiceSessionStore } from '../../../core/voice/session'
import { giveUpJoining, joinVoice } from '../runtime'

/** Joining another room ends the user's screen share, which others may be watching. */
export function MoveConfirmDialog() {
  const { t } = useI18nNamespace('voice')
  const question = useVoiceSessionStore((session) => session.pendingMove)
  // The dialog still shows the channel's name while it fades out.
  const [shown, setShown] = useState(question)
  if (question && question !== shown) setShown(question)
  const channelId = shown?.channelId ?? null
  const name = useGatewayStore((state) => callTargetName(state, channelId))
  const conversation = useGatewayStore((state) => (channelId ? state.privateChannels[channelId] : undefined))
  const body = !conversation ? 'body' : conversation.type === 'DM' ? 'bodyCall' : 'bodyGroupCall'
  return (
    <ConfirmDialog
      open={question !== null}
      onOpenChange={() => giveUpJoining('pendingMove')}
      title={t('move.title')}
      description={t(`move.${body}`, { channel: name })}
      confirmLabel={t(conversation ? 'move.confirmCall' : 'move.confirm')}
      onConfirm={() => {
        // The room shows the progress of the join.
        if (!question) return
        patchVoiceSession({ pendingMove: null })
        const { channelId: target, ...arrival } = question
        void joinVoice(target, { ...arrival, force: true })
      }}
    />
  )
}
