/*
 * Asks for a thread's name and, where allowed, whether it is private, then hands both to the
 * caller. The outer component mounts the form only while the dialog is open, so closing it throws
 * away the name, the switch and any error. Creating is left to `onSubmit`, and its promise decides
 * whether the dialog closes.
 */
import { LIMITS } from '@kelva/contract/limits'
import { Icon, Input, Switch } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import './threadList.css'

export interface CreateThreadDialogProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  defaultName?: string
  /** Offers a thread that only invited people see. */
  allowPrivate?: boolean
  /** A rejection keeps the dialog open and is shown in it. */
  onSubmit: (thread: { name: string; private: boolean }) => Promise<unknown>
}

/** Asks for the name of a new thread. It is empty each time it is opened. */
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
  // The default is read at mounting only, so a `defaultName` that changes while the dialog is open
  // does not overwrite what was typed.
  const [name, setName] = useState(defaultName)
  const [isPrivate, setIsPrivate] = useState(false)
  // One error text serves both a missing name and a failed submission, and it is shown under the
  // name field.
  const { isSending, error, setError, submit } = useSubmission((reason) => actionErrorText(reason, t('create.failed')))
  const close = () => onOpenChange(false)

  function create() {
    // The submit button stays usable with a blank name, so that pressing it can explain what is
    // missing. A name made of blanks counts as missing.
    if (!name.trim()) return setError(t('create.nameRequired'))
    // Closing comes after the await, so a rejection skips it and the typed name stays for another
    // try.
    void submit(async () => {
      await onSubmit({ name: name.trim(), private: isPrivate })
      close()
    })
  }

  return (
    <FormDialog
      title={t('create.title')}
      description={t('create.description')}
      submitLabel={t('create.submit')}
      canSubmit
      isSending={isSending}
      onSubmit={create}
      onClose={close}
    >
      <Input
        label={t('create.name')}
        placeholder={t('create.namePlaceholder')}
        onFocus={(event) => event.currentTarget.select()}
        maxLength={LIMITS.threadNameLength}
        value={name}
        onChange={(event) => {
          setName(event.target.value)
          // The message goes away with the first change, since it spoke about the earlier text.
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
    </FormDialog>
  )
}
