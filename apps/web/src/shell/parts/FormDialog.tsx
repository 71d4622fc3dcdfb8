import type { IconName } from '@kelva/ui/icons'
import { Button, Modal, type ModalProps } from '@kelva/ui/index'
import { type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { DialogForm } from './DialogForm'

interface FormDialogProps {
  title: ReactNode
  description?: ReactNode
  submitLabel: ReactNode
  submitIcon?: IconName
  submitTestId?: string
  destructive?: boolean
  canSubmit: boolean
  isSending: boolean
  onSubmit: () => void
  onClose: () => void
  /** Replaces the button that cancels. */
  otherAction?: ReactNode
  size?: ModalProps['size']
  /** Off if closing the dialog by accident would lose what it shows. */
  dismissable?: boolean
  losesText?: ModalProps['losesText']
  children: ReactNode
}

/**
 * A dialog around a few fields, sent by its button or Enter. It is open while it is mounted, so typed text is dropped
 * with it.
 */
export function FormDialog({
  title,
  description,
  submitLabel,
  submitIcon,
  submitTestId,
  destructive = false,
  canSubmit,
  isSending,
  onSubmit,
  onClose,
  otherAction,
  size = 'sm',
  dismissable = true,
  losesText,
  children,
}: FormDialogProps) {
  const { t } = useTranslation('common')
  const formId = useId()

  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={title}
      description={description}
      size={size}
      dismissable={dismissable && !isSending}
      losesText={losesText}
      footer={
        <>
          {otherAction ?? (
            <Button variant="ghost" disabled={isSending} onClick={onClose}>
              {t('actions.cancel')}
            </Button>
          )}
          <Button
            type="submit"
            form={formId}
            variant={destructive ? 'danger' : 'primary'}
            icon={submitIcon}
            loading={isSending}
            disabled={!canSubmit}
            data-testid={submitTestId}
            // The first click of a double click may show a warning or the next step, and nobody has read these yet.
            onClick={(click) => click.detail > 1 && click.preventDefault()}
          >
            {submitLabel}
          </Button>
        </>
      }
    >
      <DialogForm id={formId} isSending={isSending} onSubmit={() => canSubmit && onSubmit()}>
        {children}
      </DialogForm>
    </Modal>
  )
}
