import { Banner, Topbar } from '@kelva/ui'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useMarketText } from '../useMarketText'

export function MarketHomePage() {
  const { t } = useMarketText()
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
      <Topbar icon="gift" title={t('title')} description={t('lead')} actions={<NotificationBell />} />
      <div className="eco-page">
        <Banner tone="accent" icon="info">
          {t('closed')}
        </Banner>
      </div>
    </main>
  )
}
