import { Button, Input, Modal } from '@kelva/ui'
import { type FormEvent, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { LIMITS } from '../../../core/domain/limits'
import type { Thread } from '../../../core/records'
import { actionErrorText, useThreadStore } from '../../chat'

export function RenameThreadDialog({ thread, onClose }: { thread: Thread; onClose: () => void }) {
  const { t } = useTranslation('threads')
  const formId = useId()
  const [name, setName] = useState(thread.name)
  const [error, setError] = useState<string | null>(null)
  const [isSaving, setIsSaving] = useState(false)
  const saving = useRef(false)

  async function save(event: FormEvent) {
    event.preventDefault()
    if (saving.current) return
    if (!name.trim()) {
      setError(t('create.nameRequired'))
      return
    }
    saving.current = true
    setIsSaving(true)
    setError(null)
    try {
      await useThreadStore.getState().update(thread.id, { name: name.trim() })
      onClose()
    } catch (problem) {
      setError(actionErrorText(problem, t('actions.failed')))
    } finally {
      saving.current = false
      setIsSaving(false)
    }
  }
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      title={t('actions.rename')}
      size="sm"
      dismissable={!isSaving}
      footer={
        <>
          <Button variant="ghost" disabled={isSaving} onClick={onClose}>
            {t('create.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={isSaving}>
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
