import { Button, Modal, type ModalProps } from '@kelva/ui'
import { type FormEvent, type ReactNode, useId } from 'react'
import { useApiErrorText } from '../core/server/errorTexts'
import { useI18nNamespace } from '../core/texts/i18n'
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
  title,
  description,
  confirmLabel,
  destructive = false,
  onConfirm,
  onClose,
  canConfirm = true,
  size = 'sm',
  children,
}: AsyncConfirmDialogProps) {
  const { t } = useI18nNamespace('community')
  const formId = useId()
  const { isSending, error, submit } = useSubmission(useApiErrorText())

  function confirm(event: FormEvent) {
    event.preventDefault()
    if (!canConfirm) return
    void submit(async () => {
      await onConfirm()
      onClose()
    })
  }

  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={title}
      description={description}
      size={size}
      dismissable={!isSending}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button
            type="submit"
            form={formId}
            variant={destructive ? 'danger' : 'primary'}
            loading={isSending}
            disabled={!canConfirm}
          >
            {confirmLabel}
          </Button>
        </>
      }
    >
      <form id={formId} className="dialog-form" onSubmit={confirm}>
        {children}
        <DialogError text={error} />
      </form>
    </Modal>
  )
}

/** Why the last try of a dialog failed. */
export function DialogError({ text }: { text: string | null }) {
  return (
    text && (
      <p role="alert" className="dialog-error">
        {text}
      </p>
    )
  )
}
