import { type ModalProps, useToast } from '@kelva/ui/index'
import type { ReactNode } from 'react'
import { useIsShown } from '../../core/hooks/useIsShown'
import { actionErrorText } from '../../core/server/actionErrorText'
import { ApiError } from '../../core/server/api'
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
  /** As for `useAction`. */
  errorText?: string | ((reason: unknown) => string)
  canConfirm?: boolean
  size?: ModalProps['size']
  losesText?: ModalProps['losesText']
  children?: ReactNode
}

/** Asks before a request is sent, waits for it, and shows a failure. Open while it is mounted. */
export function AsyncConfirmDialog({
  confirmLabel,
  onConfirm,
  onClose,
  errorText,
  canConfirm = true,
  children,
  ...dialog
}: AsyncConfirmDialogProps) {
  const { toast } = useToast()
  const isShown = useIsShown()
  const usualText = useApiErrorText()
  const { isSending, error, submit } = useSubmission((reason) => {
    const text = typeof errorText === 'string' ? actionErrorText(reason, errorText) : (errorText ?? usualText)(reason)
    // Somebody who has left the page believes that it is done.
    if (!isShown() && reason instanceof ApiError) toast({ tone: 'error', title: text })
    return text
  })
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

/** Why the last try of a dialog failed. It scrolls into view, since the dialog may be long. */
export function DialogError({ text }: { text: string | null }) {
  return (
    text && (
      <p ref={reveal} role="alert" className="dialog-error">
        {text}
      </p>
    )
  )
}
