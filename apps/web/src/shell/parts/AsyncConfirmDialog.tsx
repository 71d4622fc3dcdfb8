import type { ModalProps } from '@kelva/ui/index'
import type { ReactNode } from 'react'
import { useApiErrorText } from '../../core/server/errorTexts'
import { FormDialog } from './FormDialog'
import { useSubmission } from './useSubmission'
import './dialogForms.css'

interface AsyncConfirmDialogProps {
  title: ReactNode
  description?: ReactNode
  confirmLabel: ReactNode
  destructive?: boolean
  /** Sends the request and does what follows from it; rejecting keeps the dialog open with the reason. */
  onConfirm: () => Promise<unknown>
  onClose: () => void
  canConfirm?: boolean
  size?: ModalProps['size']
  children?: ReactNode
}

/** Asks before a request is sent, waits for it, and says why it failed. Open for as long as it is mounted. */
export function AsyncConfirmDialog({
  confirmLabel,
  onConfirm,
  onClose,
  canConfirm = true,
  children,
  ...dialog
}: AsyncConfirmDialogProps) {
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  const confirm = () =>
    submit(async () => {
      await onConfirm()
      onClose()
    })
  return (
    <FormDialog
      {...dialog}
      submitLabel={confirmLabel}
      canSubmit={canConfirm}
      isSending={isSending}
      onSubmit={confirm}
      onClose={onClose}
    >
      {children}
      <DialogError text={error} />
    </FormDialog>
  )
}

const reveal = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' })

/** Why the last try of a dialog failed. It stands at the end of what may be long, and comes into sight. */
export function DialogError({ text }: { text: string | null }) {
  return (
    text && (
      <p ref={reveal} role="alert" className="dialog-error">
        {text}
      </p>
    )
  )
}
