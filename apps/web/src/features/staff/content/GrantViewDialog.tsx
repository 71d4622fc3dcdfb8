import type { Snowflake } from '@kelva/contract/records'
import type { ContentAccessGrant } from '@kelva/contract/staff/content'
import { Modal, useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { runAt } from '../../../core/hooks/runAt'
import { formatTime } from '../../../core/texts/format'
import { StaffData, useStaffI18n } from '../kit'
import { staffContentKeys, useGrantMessages } from './api'
import { ConversationMessages } from './ConversationMessages'
import { conversationLabel } from './place'
import { RemoveMessageDialog } from './removeDialogs'

/** After sleep, a computer notices within this time that the access has ended. */
const CLOCK_CHECK_MS = 1000

interface GrantViewDialogProps {
  grant: ContentAccessGrant
  onClose: () => void
}

/** The content of a granted access, while it lasts. Nothing of it is kept after the dialog. */
export function GrantViewDialog({ grant, onClose }: GrantViewDialogProps) {
  const { t, lang } = useStaffI18n()
  const { toast } = useToast()
  const queryClient = useQueryClient()
  const query = useGrantMessages(grant.id)
  const [removing, setRemoving] = useState<Snowflake | null>(null)
  const { expiresAt, canView } = grant

  function close() {
    void queryClient.invalidateQueries({ queryKey: staffContentKeys.grants })
    onClose()
  }
  const end = useEffectEvent(() => {
    toast({ tone: 'info', title: t('errors.GRANT_CLOSED') })
    close()
  })
  useEffect(() => {
    const moment = expiresAt ? Date.parse(expiresAt) : 0
    // If it seems to be over right after its start, this computer's clock is ahead; the history will report the end.
    return moment > Date.now() ? runAt(moment, end, Date.now, CLOCK_CHECK_MS) : undefined
  }, [expiresAt])
  // It was ended in another window, or the server's clock has reached the end first.
  useEffect(() => {
    if (!canView) end()
  }, [canView])

  return (
    <>
      <Modal
        open
        onOpenChange={(open) => !open && close()}
        size="lg"
        title={t('content.grants.viewTitle', { place: conversationLabel(grant.place, t) })}
        description={expiresAt && t('content.grants.viewDescription', { time: formatTime(new Date(expiresAt), lang) })}
      >
        <StaffData query={query} rows={5} avatars>
          {({ messages }) => (
            <ConversationMessages messages={messages} anchorId={grant.anchorId} onRemove={setRemoving} />
          )}
        </StaffData>
      </Modal>
      {removing && <RemoveMessageDialog messageId={removing} grantId={grant.id} onClose={() => setRemoving(null)} />}
    </>
  )
}
