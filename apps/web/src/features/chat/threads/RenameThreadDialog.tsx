import { LIMITS } from '@kelva/contract/limits'
import type { Thread } from '@kelva/contract/records'
import { Button, Input, Modal } from '@kelva/ui/index'
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useThreadStore } from './threadStore'

export function RenameThreadDialog({ thread, onClose }: { thread: Thread; onClose: () => void }) {
  const { t } = useTranslation('threads')
  const formId = useId()
  const [name, setName] = useState(thread.name)
  const { isSending, error, setError, submit } = useSubmission((reason) => actionErrorText(reason, t('actions.failed')))

  function save(event: FormEvent) {
    event.preventDefault()
    if (!name.trim()) return setError(t('create.nameRequired'))
    void submit(async () => {
      await useThreadStore.getState().update(thread.id, { name: name.trim() })
      onClose()
    })
  }
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('actions.rename')}
      size="sm"
      dismissable={!isSending}
      footer={
        <>
          <Button variant="ghost" disabled={isSending} onClick={onClose}>
            {t('create.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={isSending}>
            {t('actions.save')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={save}>
        <Input
          label={t('create.name')}
          autoFocus
          maxLength={LIMITS.threadNameLength}
          value={name}
          onChange={(event) => setName(event.target.value)}
          error={error}
        />
      </form>
    </Modal>
  )
}
