import type { ArenaEligibility } from '@kelva/contract/arena'
import { Banner } from '@kelva/ui'
import { Link } from 'react-router'
import { useArenaText } from '../arenaText'

/** Says why the user may not play, and what they can do about it. */
export function EligibilityBanner({ eligibility }: { eligibility: ArenaEligibility }) {
  const { t } = useArenaText()
  const { ok, reason, verifyAvailable } = eligibility
  if (ok || !reason) return null
  if (reason === 'unverified') {
    return (
      <Banner
        tone="accent"
        icon="shield"
        action={
          verifyAvailable && (
            <Link className="qv-btn qv-btn--primary qv-btn--sm" to="/settings/account#us-account-age">
              {t('blocked.verify')}
            </Link>
          )
        }
      >
        <b>{t('blocked.unverified')}</b> {t(verifyAvailable ? 'blocked.unverifiedBody' : 'blocked.verifySoon')}
      </Banner>
    )
  }
  if (reason === 'teen_closed') {
    return (
      <Banner icon="info">
        <b>{t('blocked.teen_closed')}</b> {t('blocked.teen_closedBody')}
      </Banner>
    )
  }
  return (
    <Banner tone="warning" icon="info">
      {t(`blocked.${reason}`)}
    </Banner>
  )
}
