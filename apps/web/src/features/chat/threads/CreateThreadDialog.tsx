import { LIMITS } from '@kelva/contract/limits'
import { Button, Icon, Input, Modal, Switch } from '@kelva/ui'
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useSubmission } from '../../../shell/parts/useSubmission'
import './threadList.css'

export interface CreateThreadDialogProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  defaultName?: string
  /** Offers a thread that only invited people see. */
  allowPrivate?: boolean
  /** A rejection keeps the dialog open and is told in it. */
  onSubmit: (thread: { name: string; private: boolean }) => Promise<unknown>
}

/** Asks for the name of a new thread. It begins anew each time it is opened. */
export function CreateThreadDialog({ open, ...props }: CreateThreadDialogProps) {
  return open && <OpenDialog {...props} />
}

function OpenDialog({
  onOpenChange,
  defaultName = '',
  allowPrivate = false,
  onSubmit,
}: Omit<CreateThreadDialogProps, 'open'>) {
  const { t } = useTranslation('threads')
  const formId = useId()
  const [name, setName] = useState(defaultName)
  const [isPrivate, setIsPrivate] = useState(false)
  const { isSending, error, setError, submit } = useSubmission((reason) => actionErrorText(reason, t('create.failed')))

  function create(event: FormEvent) {
    event.preventDefault()
    if (!name.trim()) return setError(t('create.nameRequired'))
    void submit(async () => {
      await onSubmit({ name: name.trim(), private: isPrivate })
      onOpenChange(false)
    })
  }

  return (
    <Modal
      open
      onOpenChange={onOpenChange}
      title={t('create.title')}
      description={t('create.description')}
      size="sm"
      dismissable={!isSending}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={() => onOpenChange(false)}>
            {t('create.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={isSending}>
            {t('create.submit')}
          </Button>
        </>
      }
    >
      <form id={formId} className="thr-create" onSubmit={create}>
        <Input
          label={t('create.name')}
          placeholder={t('create.namePlaceholder')}
          autoFocus
          onFocus={(event) => event.currentTarget.select()}
          maxLength={LIMITS.threadNameLength}
          value={name}
          onChange={(event) => {
            setName(event.target.value)
            setError(null)
          }}
          error={error}
        />
        {allowPrivate && (
          <div className="thr-private">
            <Icon name="lock" size={18} />
            <div>
              <div className="qv-t-label">{t('create.private')}</div>
              <div className="qv-t-caption qv-c-3">{t('create.privateHint')}</div>
            </div>
            <Switch checked={isPrivate} label={t('create.private')} onCheckedChange={setIsPrivate} />
          </div>
        )}
      </form>
    </Modal>
  )
}
