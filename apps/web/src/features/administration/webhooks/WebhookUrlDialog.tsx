import { Banner, Button, Input, Modal, useToast } from '@kelva/ui'
import { maskInviteLink, useStreamerMode } from '../../../core/account/streamerMode'
import { copyText } from '../../../core/host/clipboard'
import { useCommunitySettingsI18n } from '../../../shell/parts/texts'
import { useDirtyFlag } from '../../../shell/parts/unsaved'
import type { WebhookWithAddress } from './api'
import { useChannelLabel } from './useChannelLabel'
import './webhooks.css'

interface WebhookUrlDialogProps {
  webhook: WebhookWithAddress
  /** It already had an address, which is no longer valid. */
  regenerated: boolean
  onClose: () => void
}

/** The only place that ever shows a webhook's address, and the only time. */
export function WebhookUrlDialog({ webhook: { name, url, channelId }, regenerated, onClose }: WebhookUrlDialogProps) {
  const { t } = useCommunitySettingsI18n()
  const { toast } = useToast()
  const channel = useChannelLabel(channelId)
  // Others are watching, and everybody who reads the address can write in the channel.
  const isStreaming = useStreamerMode()
  // Going back or closing the window would lose the address too.
  useDirtyFlag(true)

  async function copy() {
    const isCopied = await copyText(url)
    toast({
      id: 'cs-webhook-copy',
      tone: isCopied ? 'success' : 'error',
      title: t(isCopied ? 'webhooks.secret.copied' : 'webhooks.secret.copyFailed'),
    })
  }

  return (
    <Modal
      open
      // An Escape or a press beside the dialog, made by mistake, would lose the address.
      dismissable={false}
      title={t(regenerated ? 'webhooks.secret.regeneratedTitle' : 'webhooks.secret.createdTitle')}
      description={t('webhooks.secret.description', { name, channel })}
      footer={
        // The second half of a double click may have been meant for the dialog before.
        <Button onClick={(event) => event.detail < 2 && onClose()}>{t('webhooks.secret.done')}</Button>
      }
    >
      <div className="adm-hook-secret">
        <Banner tone="warning" icon="warning" live="off">
          {t('webhooks.secret.warning')}
        </Banner>
        <div className="adm-hook-url">
          <Input
            label={t('webhooks.secret.urlLabel')}
            readOnly
            autoFocus
            spellCheck={false}
            value={isStreaming ? maskInviteLink(url) : url}
            onFocus={(event) => event.target.select()}
          />
          <Button variant="secondary" icon="copy" onClick={copy}>
            {t('webhooks.secret.copy')}
          </Button>
        </div>
      </div>
    </Modal>
  )
}
