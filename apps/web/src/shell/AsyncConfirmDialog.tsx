import { Button, Modal, type ModalProps } from '@kelva/ui'
import { type FormEvent, type ReactNode, useId, useRef, useState } from 'react'
import { useApiErrorText } from '../core/errorTexts'
import { useI18nNamespace } from '../core/i18n'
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
  const errorText = useApiErrorText()
  const formId = useId()
  const [isRunning, setIsRunning] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // The busy state arrives with the next render, which is too late for a double click.
  const running = useRef(false)

  async function confirm(event: FormEvent) {
    event.preventDefault()
    if (!canConfirm || running.current) return
    running.current = true
    setIsRunning(true)
    setError(null)
    try {
      await onConfirm()
      onClose()
    } catch (reason) {
      setError(errorText(reason))
    } finally {
      running.current = false
      setIsRunning(false)
    }
  }

  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={title}
      description={description}
      size={size}
      dismissable={!isRunning}
      footer={
        <>
          <Button variant="ghost" disabled={isRunning} onClick={onClose}>
            {t('actions.cancel')}
          </Button>
          <Button
            type="submit"
            form={formId}
            variant={destructive ? 'danger' : 'primary'}
            loading={isRunning}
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
