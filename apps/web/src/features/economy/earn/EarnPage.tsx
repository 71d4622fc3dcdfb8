import { Banner, EmptyState, Skeleton } from '@kelva/ui'
import { useEarnRules, useWallet } from '../api'
import { MarketSubpage } from '../MarketSubpage'
import { useMarketText } from '../useMarketText'
import { EarnCaps } from './EarnCaps'
import { EarnRuleCard } from './EarnRuleCard'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './earn.css'

/** Shows how ZEL is earned, and how much the user has earned. */
export function EarnPage() {
  const { t } = useMarketText()
  return (
    <MarketSubpage icon="sparkle" title={t('earn.title')} description={t('earn.lead')}>
      <Banner icon="info" live="off">
        {t('earn.notMoney')}
      </Banner>
      <EarnRules />
    </MarketSubpage>
  )
}

function EarnRules() {
  const { t, n } = useMarketText()
  const { data: summary, isPending } = useEarnRules()
  const wallet = useWallet().data
  if (isPending) return <Skeleton h={220} r={14} />
  if (!summary) return <EmptyState kind="server-error" />
  const { multiplierPercent, caps, rules, voiceMinutesToday } = summary
  return (
    <>
      {multiplierPercent < 100 && (
        <Banner tone="warning" icon="warning">
          {t('earn.multiplier', { value: n(multiplierPercent) })}
        </Banner>
      )}
      <EarnCaps caps={caps} expiring={wallet?.expiring ?? null} />
      <ul className="eco-rules">
        {rules.map((rule) => (
          <EarnRuleCard key={rule.code} rule={rule} voiceMinutes={voiceMinutesToday} />
        ))}
      </ul>
      <section className="qv-card eco-panel">
        <h2 className="qv-t-h3">{t('earn.neverTitle')}</h2>
        <p className="qv-t-sm qv-c-2">{t('earn.never')}</p>
      </section>
    </>
  )
}
