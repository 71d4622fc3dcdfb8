import { LegalLinks } from '../LegalLinks'
import { useMarketText } from '../useMarketText'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './game.css'

/** Questions of people who buy codes, and the terms of the purchase. */
export function GameFaq() {
  const { t } = useMarketText()
  return (
    <section className="qv-card eco-panel">
      <h2 className="qv-t-h3">{t('game.faq')}</h2>
      <dl className="eco-faq">
        {(['delivery', 'refund', 'zel'] as const).map((question) => (
          <div key={question}>
            <dt className="qv-t-label">{t(`game.faqQ.${question}`)}</dt>
            <dd className="qv-t-sm qv-c-2">{t(`game.faqA.${question}`)}</dd>
          </div>
        ))}
      </dl>
      <LegalLinks pages={['market', 'presale', 'sales']} />
    </section>
  )
}
