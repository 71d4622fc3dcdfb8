import type { Webhook } from '@kelva/contract/integrations'
import { useToast } from '@kelva/ui'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { deleteWebhook, listWebhook, renewWebhookAddress, type WebhookScope, type WebhookWithAddress } from './api'
import { useChannelLabel } from './useChannelLabel'

export type WebhookAction = 'regenerate' | 'delete'

interface WebhookConfirmDialogProps {
  scope: WebhookScope
  webhook: Webhook
  action: WebhookAction
  onRegenerated: (webhook: WebhookWithAddress) => void
  onClose: () => void
}

/** Asks before an address stops working for good. */
export function WebhookConfirmDialog({ scope, webhook, action, onRegenerated, onClose }: WebhookConfirmDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const channel = useChannelLabel(webhook.channelId)
  const { id, name, type } = webhook
  const isFollower = type === 'FOLLOWER'
  const texts = action === 'delete' && isFollower ? 'unfollow' : action

  async function confirm() {
    if (action === 'regenerate') {
      const renewed = await renewWebhookAddress(id)
      listWebhook(scope, renewed)
      onRegenerated(renewed)
    } else {
      await deleteWebhook(scope, id)
      toast({ tone: 'success', title: t(isFollower ? 'webhooks.unfollowed' : 'webhooks.deleted') })
    }
  }

  return (
    <AsyncConfirmDialog
      destructive
      title={t(`webhooks.${texts}Title`, { name })}
      description={t(`webhooks.${texts}Description`, { channel })}
      confirmLabel={t(texts === 'unfollow' ? 'webhooks.unfollow' : `webhooks.${texts}Confirm`)}
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}
