/*
 * Lets a stage's topic be edited as a draft over the stored one and saved with `setStageTopic`.
 * Typing goes into the draft, and submitting either saves it or, without a change, just closes the
 * dialog.
 */
import { LIMITS } from '@kelva/contract/limits'
import type { Channel } from '@kelva/contract/records'
import { Input } from '@kelva/ui'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { useDraft } from '../../../shell/parts/draft'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useAction } from '../../../shell/parts/useAction'
import { setStageTopic } from './api'

export function StageTopicDialog({ channel, onClose }: { channel: Channel; onClose: () => void }) {
  const { t } = useTranslation('voice')
  const { isBusy, run } = useAction(t('stage.failed'))
  // A missing topic becomes a string, which keeps the input controlled. The memo keeps the draft's
  // base the same object until the topic itself changes.
  const stored = useMemo(() => ({ topic: channel.stageTopic ?? '' }), [channel.stageTopic])
  const { value = stored, dirty, update, save } = useDraft(stored)
  // `canSubmit` is always on, so the unchanged case has to be handled here.
  const submit = () => {
    // Without a change nothing is sent: it would undo a newer text by another moderator.
    if (!dirty) return onClose()
    // The callback uses the second argument, which holds the topic, and ignores the first. Closing
    // is left to `done`.
    void run(() => save((_, { topic }) => setStageTopic(channel.id, topic)), { done: onClose })
  }
  return (
    <FormDialog
      title={t('stage.topicTitle')}
      submitLabel={t('stage.saveTopic')}
      canSubmit
      isSending={isBusy}
      onSubmit={submit}
      onClose={onClose}
    >
      <Input
        label={t('stage.topicLabel')}
        placeholder={t('stage.topicPlaceholder')}
        value={value.topic}
        maxLength={LIMITS.stageTopicLength}
        autoFocus
        onChange={(event) => update({ topic: event.target.value })}
      />
    </FormDialog>
  )
}
