import type { ReactNode } from 'react'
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
  /** Only what cannot fail. A request needs a dialog that waits for its answer, so functions with a promise don't fit. */
  onConfirm?: () => undefined
  canConfirm?: boolean
  children?: ReactNode
}

/** Asks before something weighty is done at once. */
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

  function confirm() {
    onConfirm?.()
    onOpenChange(false)
  }

  return (
    <Modal
      open={open}
      onOpenChange={onOpenChange}
      title={title}
      description={description}
      size="sm"
      footer={
        <>
          <Button variant="ghost" onClick={() => onOpenChange(false)}>
            {cancelLabel ?? text('common.cancel')}
          </Button>
          <Button variant={destructive ? 'danger' : 'primary'} disabled={!canConfirm} onClick={confirm}>
            {confirmLabel}
          </Button>
        </>
      }
    >
      {children}
    </Modal>
  )
}
