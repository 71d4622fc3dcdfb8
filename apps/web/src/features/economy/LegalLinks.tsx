import { Icon } from '@kelva/ui'
import { siteLink } from '../../core/host/siteLinks'
import { useMarketText } from './useMarketText'
import './legalLinks.css'

interface LegalLinksProps {
  pages: readonly ('market' | 'presale' | 'sales')[]
}

/** Links to the market's terms on the public site. */
export function LegalLinks({ pages }: LegalLinksProps) {
  const { t, lang } = useMarketText()
  return (
    <ul className="eco-legal">
      {pages.map((page) => (
        <li key={page}>
          <a className="qv-link" href={siteLink(page, lang)} target="_blank" rel="noopener noreferrer">
            {t(`legal.${page}`)}
            <Icon name="external" size={14} />
          </a>
        </li>
      ))}
    </ul>
  )
}
