/*
 * Renders a full-page notice with one way out, a link to the community if the store knows it and
 * otherwise to the home page.
 */
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { useGatewayStore } from '../../../core/realtime/store'
import '../../../shell/shell.css'

/** Shown for a deleted channel, or one that the user may not see. */
export function UnavailableChannel({ communityId }: { communityId: Snowflake }) {
  const { t } = useTranslation('chat')
  // Subscribes to the yes or no alone, so other changes to the communities don't render this
  // again. If the community disappears while the notice is shown, the link switches to `/home`.
  const isKnown = useGatewayStore((state) => communityId in state.communities)
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center">
      <EmptyState
        kind="no-permission"
        headingLevel={1}
        title={t('unavailable.title')}
        description={t('unavailable.body')}
        action={
          <Link to={isKnown ? `/c/${communityId}` : '/home'} className="qv-btn qv-btn--secondary">
            {t(isKnown ? 'unavailable.goCommunity' : 'unavailable.goHome')}
          </Link>
        }
      />
    </main>
  )
}
