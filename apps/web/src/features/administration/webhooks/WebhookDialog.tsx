import type { CommunityDetail } from '@kelva/contract/communities'
import type { Webhook } from '@kelva/contract/integrations'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { WEBHOOK_LIMITS, webhookNameProblem } from '@kelva/contract/webhooks'
import { Input, SelectField } from '@kelva/ui'
import { useState } from 'react'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { DialogError } from '../../../shell/parts/AsyncConfirmDialog'
import { FormDialog } from '../../../shell/parts/FormDialog'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { type ImageChange, useImageUpload } from '../../../shell/parts/useImageUpload'
import { useSubmission } from '../../../shell/parts/useSubmission'
import { useCommunityWebhooks } from '../api'
import { useUploadTexts } from '../useUploadTexts'
import { createWebhook, patchWebhook, type WebhookWithAddress } from './api'
import { WebhookAvatarField } from './WebhookAvatarField'
import { hasWebhookRoom, webhookPatch } from './webhookLists'

interface WebhookDialogProps {
  /** The webhook when its editing began; absent to create one. */
  webhook: Webhook | null
  communityId: Snowflake
  /** The webhooks on the screen. A channel has room for a limited number. */
  listed: readonly Webhook[]
  /** The channels in which the user may create webhooks. */
  targets: readonly Channel[]
  /** Services write where newcomers are greeted, and not among the rules, unless somebody wants it. */
  community: Pick<CommunityDetail, 'systemChannelId' | 'rulesChannelId'> | undefined
  onClose: () => void
  onCreated: (webhook: WebhookWithAddress) => void
  onSaved: (webhook: Webhook) => void
}

export function WebhookDialog({
  webhook,
  communityId,
  listed,
  targets,
  community,
  onClose,
  onCreated,
  onSaved,
}: WebhookDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { isSending, error, submit } = useSubmission(useApiErrorText())
  // Also from the settings of one channel, a webhook can be moved to any other that is not full.
  const { data: all } = useCommunityWebhooks(communityId, webhook !== null)
  const webhooks = (webhook && all) || listed
  const canHold = (id: Snowflake) => id === webhook?.channelId || hasWebhookRoom(webhooks, id, webhook?.id)
  const [name, setName] = useState(webhook?.name ?? '')
  const [isNameDone, setIsNameDone] = useState(false)
  const [chosenId, setChosenId] = useState(() => {
    const open = targets.filter(({ id }) => canHold(id))
    const fitting =
      open.find(({ id }) => id === community?.systemChannelId) ??
      open.find(({ id }) => id !== community?.rulesChannelId) ??
      open[0]
    return webhook?.channelId ?? fitting?.id
  })
  const [avatar, setAvatar] = useState<ImageChange | null>(null)
  const upload = useImageUpload('avatar', useAvatarTexts(), setAvatar)

  // A channel may go or fill up while the dialog is open.
  const channelId = targets.some(({ id }) => id === chosenId && canHold(id)) ? chosenId : undefined
  const problem = webhookNameProblem(name)
  const patch = webhook && channelId ? webhookPatch(webhook, { name, channelId, avatar }) : null
  const isChanged = !webhook || (patch !== null && Object.keys(patch).length > 0)

  const save = () =>
    submit(async () => {
      if (!channelId) return
      if (webhook && patch) onSaved(await patchWebhook(webhook.id, patch))
      else {
        const avatarAttachmentId = avatar?.kind === 'set' ? avatar.attachmentId : undefined
        onCreated(await createWebhook(channelId, { name: name.trim(), avatarAttachmentId }))
      }
      onClose()
    })

  const texts = webhook ? 'edit' : 'create'
  return (
    <FormDialog
      size="md"
      title={t(`webhooks.form.${texts}Title`)}
      description={t(`webhooks.form.${texts}Description`)}
      submitLabel={t(webhook ? 'webhooks.form.submitSave' : 'webhooks.form.submitCreate')}
      canSubmit={!problem && channelId !== undefined && isChanged && upload.percent === null}
      isSending={isSending}
      onSubmit={save}
      onClose={onClose}
    >
      <Input
        label={t('webhooks.form.name')}
        placeholder={t('webhooks.form.namePlaceholder')}
        error={isNameDone && problem && t(`webhooks.form.errors.${problem}`, { max: WEBHOOK_LIMITS.nameLength })}
        maxLength={WEBHOOK_LIMITS.nameLength}
        autoComplete="off"
        autoFocus
        value={name}
        onChange={(event) => setName(event.target.value)}
        onBlur={() => setIsNameDone(true)}
        // A form that cannot be sent fires no submit event.
        onKeyDown={({ key }) => key === 'Enter' && setIsNameDone(true)}
      />
      <SelectField
        label={t('webhooks.form.channel')}
        help={t('webhooks.form.channelHelp')}
        value={channelId ?? ''}
        onChange={(event) => setChosenId(event.target.value)}
      >
        {!channelId && (
          <option value="" disabled>
            {t('webhooks.form.errors.channel')}
          </option>
        )}
        {targets.map(({ id, name: channel }) => (
          <option key={id} value={id} disabled={!canHold(id)}>
            {canHold(id) ? `#${channel}` : t('webhooks.form.channelFull', { name: `#${channel}` })}
          </option>
        ))}
      </SelectField>
      <WebhookAvatarField
        name={name.trim()}
        current={webhook?.avatarUrl ?? null}
        change={avatar}
        onChange={setAvatar}
        upload={upload}
      />
      <DialogError text={error} />
    </FormDialog>
  )
}

function useAvatarTexts() {
  const { t } = useCommunitySettingsI18n()
  return { ...useUploadTexts(), tooLarge: (size: number) => t('webhooks.form.errors.avatarTooLarge', { size }) }
}
