import type { Channel } from '@kelva/contract/records'
import { Input, useToast } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { setStageTopic } from './api'

const MAX_LENGTH = 120

export function StageTopicDialog({ channel, onClose }: { channel: Channel; onClose: () => void }) {
  const { t } = useTranslation('voice')
  const { toast } = useToast()
  const errorText = useApiErrorText()
  const [topic, setTopic] = useState(channel.stageTopic ?? '')
  const [isSaving, setIsSaving] = useState(false)

  async function save() {
    setIsSaving(true)
    try {
      await setStageTopic(channel.id, topic)
      onClose()
    } catch (error) {
      toast({ id: 'voice-stage', tone: 'error', title: t('stage.failed'), sub: errorText(error) })
      setIsSaving(false)
    }
  }
  return (
    <FormDialog
      title={t('stage.topicTitle')}
      submitLabel={t('stage.saveTopic')}
      canSubmit
      isSending={isSaving}
      onSubmit={() => void save()}
      onClose={onClose}
    >
      <Input
        label={t('stage.topicLabel')}
        placeholder={t('stage.topicPlaceholder')}
        value={topic}
        maxLength={MAX_LENGTH}
        autoFocus
        onChange={(event) => setTopic(event.target.value)}
      />
    </FormDialog>
  )
}
