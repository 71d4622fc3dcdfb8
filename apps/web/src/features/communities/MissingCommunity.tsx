import { EmptyState } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useGatewayStore } from '../../core/realtime/store'
import '../../shell/shell.css'

/** Replaces a community's page while the community is unknown: it is still loading, or this person has no access. */
export function MissingCommunity() {
  const { t } = useTranslation('community')
  const isReady = useGatewayStore((state) => state.ready)
  if (!isReady) return <main className="qv-panel qv-panel--content qv-main" aria-busy="true" />
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <EmptyState
        kind="no-permission"
        headingLevel={1}
        title={t('home.unavailableTitle')}
        description={t('home.unavailableBody')}
        action={
          <Link to="/home" className="qv-btn qv-btn--secondary">
            {t('home.goHome')}
          </Link>
        }
      />
    </main>
  )
}
