import { type ReactNode, useRef, useState } from 'react'
import { useFirstText } from '../../firstLocale'
import { Button } from '../Button/Button'
import { Modal } from '../Modal/Modal'

export interface ConfirmDialogProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  title: ReactNode
  description?: ReactNode
  confirmLabel: ReactNode
  cancelLabel?: ReactNode
  destructive?: boolean
  /** The dialog waits for its promise and closes when it succeeds; a failure is the caller's to report. */
  onConfirm?: () => unknown
  canConfirm?: boolean
  children?: ReactNode
}

/** Asks before a weighty action, and stays open while the action runs or when it fails. */
export function ConfirmDialog({
  open,
  onOpenChange,
  title,
  description,
  confirmLabel,
  cancelLabel,
  destructive = false,
  onConfirm,
  canConfirm = true,
  children,
}: ConfirmDialogProps) {
  const text = useFirstText()
  const [busy, setBusy] = useState(false)
  // The busy state arrives with the next render, which is too late for a double click.
  const running = useRef(false)

  async function confirm() {
    if (running.current) return
    running.current = true
    setBusy(true)
    try {
      await onConfirm?.()
      onOpenChange(false)
    } finally {
      running.current = false
      setBusy(false)
    }
  }

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      title={title}
      description={description}
      size="sm"
      dismissable={!busy}
      footer={
        <>
          <Button variant="ghost" disabled={busy} onClick={() => onOpenChange(false)}>
            {cancelLabel ?? text('common.cancel')}
          </Button>
          <Button variant={destructive ? 'danger' : 'primary'} loading={busy} disabled={!canConfirm} onClick={confirm}>
            {confirmLabel}
          </Button>
        </>
      }
    >
      {children}
    </Modal>
  )
}
