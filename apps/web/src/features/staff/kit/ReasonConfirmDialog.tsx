import { TextArea } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useStaffI18n } from './texts'
import { useStaffSubmission } from './useStaffSubmission'

const REASON_MIN = 3
const REASON_MAX = 500

export interface ReasonConfirmDialogProps {
  title: ReactNode
  description?: ReactNode
  confirmLabel: ReactNode
  destructive?: boolean
  reasonLabel?: string
  reasonHelp?: string
  /** What has been written elsewhere already; the reason begins with it. */
  begun?: string
  /** Turns the reason into an optional note; leave an empty one out of the request. */
  reasonOptional?: boolean
  /** For decisions that are possible only once: a conflict means that it is too late, and has an English text too. */
  isOnce?: boolean
  /** Whether the fields among the children are filled in; Enter in one of them confirms too. */
  canConfirm?: boolean
  children?: ReactNode
  /** Sends the change. A rejection keeps the dialog open with the reason. */
  onConfirm: (reason: string) => Promise<unknown>
  /** Called after a success, and when the dialog is cancelled. */
  onClose: () => void
}

/** Asks for the reason of a change, for the audit log. It is open while it is mounted. */
export function ReasonConfirmDialog({
  confirmLabel,
  reasonOptional = false,
  reasonLabel,
  reasonHelp,
  begun = '',
  isOnce = false,
  canConfirm = true,
  children,
  onConfirm,
  onClose,
  ...dialog
}: ReasonConfirmDialogProps) {
  const { t } = useStaffI18n()
  const { isSending, error, submit } = useStaffSubmission(isOnce ? t('errors.alreadyDecided') : undefined)
  const [typed, setTyped] = useState(begun.slice(0, REASON_MAX))
  const reason = typed.trim()

  const confirm = () =>
    submit(async () => {
      await onConfirm(reason)
      onClose()
    })

  return (
    <FormDialog
      {...dialog}
      size="md"
      submitLabel={confirmLabel}
      submitTestId="staff-confirm"
      canSubmit={canConfirm && (reasonOptional || reason.length >= REASON_MIN)}
      isSending={isSending}
      onSubmit={confirm}
      onClose={onClose}
    >
      {children}
      <TextArea
        label={reasonLabel ?? t(reasonOptional ? 'actions.noteOptional' : 'actions.reason')}
        help={reasonHelp ?? t('actions.reasonHelp')}
        value={typed}
        maxLength={REASON_MAX}
        counter
        rows={2}
        required={!reasonOptional}
        // The reason gets the focus at once, unless there are other fields before it.
        data-autofocus={!children}
        onChange={(event) => setTyped(event.target.value)}
      />
      <DialogError text={error} />
    </FormDialog>
  )
}
