/*
 * Shows an address ready for copying, between a label and a help text.
 */
import type { IntegrationProvider } from '@kelva/contract/staff/integrations'
import { CopyableCode, useStaffI18n } from '../kit'
import './integrations.css'

/** The address to which a provider reports payments. */
export function CallbackAddress({ provider, address }: { provider: IntegrationProvider; address: string }) {
  // The provider only selects the help text, so each one with a callback address needs its own
  // `callbackHelp` translation. The address is shown exactly as received.
  const { t } = useStaffI18n()
  return (
    <div className="staff-callback">
      <span className="qv-t-label">{t('integrations.callback')}</span>
      <CopyableCode
        code={address}
        texts={{
          copy: t('integrations.copy'),
          copied: t('integrations.copied'),
          failed: t('integrations.copyFailed'),
        }}
      />
      <span className="qv-t-caption qv-c-3">{t(`integrations.providers.${provider}.callbackHelp`)}</span>
    </div>
  )
}
