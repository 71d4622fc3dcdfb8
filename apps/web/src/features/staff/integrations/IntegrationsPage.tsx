/*
 * Loads all integrations with one query and draws a card for each, below notes that concern them
 * all.
 */
import { Banner } from '@kelva/ui'
import { StaffData, StaffSectionHeader, useStaffI18n } from '../kit'
import { useIntegrations } from './api'
import { IntegrationCard } from './IntegrationCard'

/** The outside providers for payments, text messages and checks of age. */
export function IntegrationsPage() {
  const { t } = useStaffI18n()
  // The answer also carries `realCalls`; when it is false, a note about mock operation appears.
  // The note on secrets is shown with every loaded answer.
  const query = useIntegrations()
  return (
    <>
      <StaffSectionHeader title={t('sections.integrations')} description={t('integrations.lead')} />
      <StaffData query={query} rows={4}>
        {({ realCalls, integrations }) => (
          <>
            {!realCalls && <Banner icon="info">{t('integrations.mockNote')}</Banner>}
            <Banner icon="lock">{t('integrations.secretNote')}</Banner>
            {integrations.map((integration) => (
              <IntegrationCard key={integration.provider} integration={integration} />
            ))}
          </>
        )}
      </StaffData>
    </>
  )
}
