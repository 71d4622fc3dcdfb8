/*
 * Wraps content in a section with a title, which also names the section for screen readers.
 */
import { Button, SectionTitle } from '@kelva/ui'
import type { ReactNode } from 'react'
import { useMarketText } from '../useMarketText'
import './market.css'

interface MarketSectionProps {
  /**
   * Goes on the title and is what aria-labelledby points to, so it must be unique on the page.
   */
  id: string
  title: string
  /**
   * Without it, the title has no button.
   */
  onSeeAll?: () => void
  children: ReactNode
}

export function MarketSection({ id, title, onSeeAll, children }: MarketSectionProps) {
  const { t } = useMarketText()
  return (
    <section className="eco-section" aria-labelledby={id}>
      <SectionTitle
        id={id}
        title={title}
        action={
          onSeeAll && (
            <Button size="sm" variant="ghost" iconRight="chevron-right" onClick={onSeeAll}>
              {t('all')}
            </Button>
          )
        }
      />
      {children}
    </section>
  )
}
