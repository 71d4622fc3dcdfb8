/*
 * Edits a thread's name in a draft and sends it through the thread store. A blank name is refused
 * first, then an unchanged draft just closes the dialog, and only a real change is submitted. The
 * dialog closes after the save has succeeded, so a failure leaves it open with its message.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Thread } from '@kelva/contract/records'
import { Input } from '@kelva/ui/index'
import { useTranslation } from 'react-i18next'
import { actionErrorText } from '../../../core/server/actionErrorText'
import { useDraft } from '../../../shell/parts/draft'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useThreadStore } from './threadStore'

export function RenameThreadDialog({ thread, onClose }: { thread: Thread; onClose: () => void }) {
  const { t } = useTranslation('threads')
  // Until the draft has a value of its own, the thread itself supplies the name.
  const { value = thread, dirty, update, save } = useDraft<Pick<Thread, 'name'>>(thread)
  const { isSending, error, setError, submit } = useSubmission((reason) => actionErrorText(reason, t('actions.failed')))
  // Only the checked and sent name is trimmed. The field shows the untrimmed draft, as otherwise a
  // blank typed between two words would vanish at once.
  const name = value.name.trim()

  function rename() {
    if (!name) return setError(t('create.nameRequired'))
    // Without a change nothing is sent: it would undo a new name that somebody else has given meanwhile.
    if (!dirty) return onClose()
    void submit(async () => {
      // The update runs inside `save`, which ties the draft to the outcome of the request.
      await save(() => useThreadStore.getState().update(thread.id, { name }))
      onClose()
    })
  }
  return (
    <FormDialog
      title={t('actions.rename')}
      submitLabel={t('actions.save')}
      canSubmit
      isSending={isSending}
      onSubmit={rename}
      onClose={onClose}
    >
      <Input
        label={t('create.name')}
        maxLength={LIMITS.threadNameLength}
        value={value.name}
        onChange={(event) => {
          update({ name: event.target.value })
          setError(null)
        }}
        error={error}
      />
    </FormDialog>
  )
}
