/*
 * Shows the documents of a purchase in a card of their own. An order without a terms version loses
 * only the line that names it; the links to the legal pages do not depend on it.
 */
import { LegalLinks } from '../LegalLinks'
import { useMarketText } from '../useMarketText'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'

/** The terms that a buyer who paid in lira has accepted. */
export function OrderDocuments({ termsVersion }: { termsVersion: string | null }) {
  const { t } = useMarketText()
  return (
    <section className="qv-card eco-panel">
      <h2 className="qv-t-h3">{t('order.documents')}</h2>
      <p className="qv-t-sm qv-c-2">{t('order.documentsHelp')}</p>
      {termsVersion && <p className="qv-t-caption qv-c-3">{t('order.termsVersion', { version: termsVersion })}</p>}
      <LegalLinks pages={['presale', 'sales', 'market']} />
    </section>
  )
}
