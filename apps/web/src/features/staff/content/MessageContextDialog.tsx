/*
 * Shows one message among its neighbours in a modal, and lets a message be removed from there. The
 * state of useMessageContext decides the body: a skeleton while there is neither data nor error,
 * the messages once they arrive, and otherwise a banner for a private conversation or the text of
 * the error. Choosing a message for removal stores its identifier, which mounts a second dialog
 * beside the modal.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Button, Modal } from '@kelva/ui'
import { useState } from 'react'
import { ApiError } from '../../../core/server/api'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { useStaffErrorText, useStaffI18n } from '../kit'
import { useMessageContext } from './api'
import { ConversationMessages } from './ConversationMessages'
import { conversationLabel } from './place'
import { RemoveMessageDialog } from './removeDialogs'

interface MessageContextDialogProps {
  messageId: Snowflake
  onClose: () => void
  /**
   * Without this callback the banner for a private conversation still appears, but has no button.
   */
  onAskAccess?: (messageId: Snowflake) => void
}

/** A message with its neighbours. */
export function MessageContextDialog({ messageId, onClose, onAskAccess }: MessageContextDialogProps) {
  const { t } = useStaffI18n()
  const errorText = useStaffErrorText()
  const { data, error } = useMessageContext(messageId)
  const [removing, setRemoving] = useState<Snowflake | null>(null)
  // A private conversation is recognised by the reason in the details, not by the status, so other
  // refusals are shown as ordinary errors by DialogError.
  const isPrivate = error instanceof ApiError && error.details?.reason === 'CONTENT_PRIVATE'
  return (
    <>
      <Modal
        open
        onOpenChange={(open) => !open && onClose()}
        size="lg"
        title={t('content.contextTitle')}
        description={data && t('content.contextDescription', { place: conversationLabel(data.place, t) })}
      >
        {isPrivate ? (
          <Banner
            tone="warning"
            icon="lock"
            action={
              onAskAccess && (
                <Button size="sm" icon="lock" onClick={() => onAskAccess(messageId)}>
                  {t('content.askAccess')}
                </Button>
              )
            }
          >
            {t('content.privateHint')}
          </Banner>
        ) : (
          <DialogError text={error && errorText(error)} />
        )}
        {!data && !error && <SettingsSkeleton rows={4} avatars />}
        {data && <ConversationMessages messages={data.messages} anchorId={messageId} onRemove={setRemoving} />}
      </Modal>
      {removing && <RemoveMessageDialog messageId={removing} onClose={() => setRemoving(null)} />}
    </>
  )
}
