import type { IntegrationProvider } from '@kelva/contract/staff/integrations'
import { IconButton, useToast } from '@kelva/ui'
import { copyText } from '../../../core/host/clipboard'
import { useStaffI18n } from '../kit'
import './integrations.css'

/** Where a provider tells the platform of payments. */
export function CallbackAddress({ provider, address }: { provider: IntegrationProvider; address: string }) {
  const { t } = useStaffI18n()
  const { toast } = useToast()
  async function copy() {
    const isCopied = await copyText(address)
    toast({
      id: 'callback',
      tone: isCopied ? 'success' : 'error',
      title: t(`integrations.${isCopied ? 'copied' : 'copyFailed'}`),
    })
  }
  return (
    <div className="staff-callback">
      <span className="qv-t-label">{t('integrations.callback')}</span>
      <span className="staff-callback-address">
        <code>{address}</code>
        <IconButton icon="copy" size="sm" label={t('integrations.copy')} onClick={copy} />
      </span>
      <span className="qv-t-caption qv-c-3">{t(`integrations.providers.${provider}.callbackHelp`)}</span>
    </div>
  )
}
