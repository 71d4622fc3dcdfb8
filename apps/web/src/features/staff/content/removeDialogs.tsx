/** Removing what somebody sent, for everybody. */
import type { Snowflake } from '@kelva/contract/records'
import { path } from '../../../core/server/api'
import { ReasonConfirmDialog, useStaffI18n } from '../kit'
import { useContentRemoval } from './useContentRemoval'

interface RemoveMessageDialogProps {
  /**
   * This goes into the address of the request, while the reason and the grant travel in its body.
   */
  messageId: Snowflake
  /** The access that allows to see a private message. */
  grantId?: Snowflake
  onClose: () => void
}

/**
 * The promise of the removal is returned to ReasonConfirmDialog and rejects when the request
 * fails, so the dialog can learn of it. Without a grantId the body holds only the reason; an
 * undefined one adds no field.
 */
export function RemoveMessageDialog({ messageId, grantId, onClose }: RemoveMessageDialogProps) {
  const { t } = useStaffI18n()
  const remove = useContentRemoval()
  return (
    <ReasonConfirmDialog
      title={t('content.removeMessageTitle')}
      description={t('content.removeMessageDescription')}
      confirmLabel={t('content.remove')}
      destructive
      onConfirm={(reason) =>
        remove(path`/staff/content/messages/${messageId}/remove`, { reason, ...(grantId && { grantId }) })
      }
      onClose={onClose}
    />
  )
}

/**
 * A file is removed by its own identifier, without naming the message it was sent with, and the
 * body carries only the reason.
 */
export function RemoveFileDialog({ fileId, onClose }: { fileId: Snowflake; onClose: () => void }) {
  const { t } = useStaffI18n()
  const remove = useContentRemoval()
  return (
    <ReasonConfirmDialog
      title={t('content.removeFileTitle')}
      description={t('content.removeFileDescription')}
      confirmLabel={t('content.remove')}
      destructive
      onConfirm={(reason) => remove(path`/staff/content/attachments/${fileId}/remove`, { reason })}
      onClose={onClose}
    />
  )
}
