import type { EarnSummary, WalletSummary } from '@kelva/contract/market'
import { Meter } from '@kelva/ui'
import { useMarketText } from '../useMarketText'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './earn.css'

interface EarnCapsProps {
  caps: EarnSummary['caps']
  /** The ZEL that expires next. */
  expiring: WalletSummary['expiring']
}

/** How much of the limits for routine earnings is used up. */
export function EarnCaps({ caps, expiring }: EarnCapsProps) {
  const { t, n, date } = useMarketText()
  return (
    <section className="qv-card eco-panel">
      <h2 className="qv-t-h3">{t('earn.caps')}</h2>
      <div className="eco-caps">
        {(['daily', 'weekly'] as const).map((period) => {
          const { used, cap } = caps[period]
          return (
            <Meter
              key={period}
              tone="normal"
              label={t(`earn.${period}`)}
              value={used}
              max={cap}
              valueText={t('earn.capValue', { used: n(used), cap: n(cap) })}
            />
          )
        })}
      </div>
      <p className="qv-t-caption qv-c-3">{t('earn.capsHelp')}</p>
      {expiring && (
        <p className="qv-t-sm qv-c-2">{t('wallet.expiring', { value: n(expiring.amount), date: date(expiring.at) })}</p>
      )}
    </section>
  )
}
