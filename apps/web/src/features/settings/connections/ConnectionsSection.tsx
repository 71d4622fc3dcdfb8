/*
 * Loads the connections and draws a card for each provider in CONNECTION_PROVIDERS, connected or
 * not, so the order on screen does not depend on the order of the loaded list.
 */
import { CONNECTION_PROVIDERS } from '@kelva/contract/connections'
import { Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { apiErrorText } from '../../../core/server/errorTexts'
import { SettingsRowsSkeleton } from '../../../shell/settingsKit'
import { useConnections } from './api'
import { ConnectionCard } from './ConnectionCard'
import './connections.css'

/** The accounts on other services that the user's profile shows. */
export function ConnectionsSection() {
  const { t } = useTranslation('settings')
  const { data: connections, error, refetch } = useConnections()
  if (!connections && !error) return <SettingsRowsSkeleton />
  // Loaded data wins over an error: when a later request fails, the query keeps its old data and
  // the cards stay. The message with the retry button appears only while nothing has been loaded.
  if (!connections) {
    return (
      <div className="connections-failed">
        <p role="alert">{apiErrorText(error)}</p>
        <Button variant="secondary" icon="refresh" onClick={() => refetch()}>
          {t('retry')}
        </Button>
      </div>
    )
  }
  return (
    <>
      <p className="qv-t-body qv-c-2 connections-intro">{t('connections.intro')}</p>
      <ul className="connections-list" aria-label={t('sections.connections')}>
        {CONNECTION_PROVIDERS.map((provider) => (
          <ConnectionCard
            key={provider}
            provider={provider}
            connection={connections.findLast((connection) => connection.provider === provider)}
          />
        ))}
      </ul>
    </>
  )
}
