import { useSearchParams } from 'react-router'

export const MARKET_TABS = ['featured', 'epin', 'cosmetics', 'quests', 'orders'] as const
export type MarketTab = (typeof MARKET_TABS)[number]

/** The open tab, as the address names it. Codes for games have a tab only while they are offered. */
export function useMarketTab(hasEpins: boolean) {
  const [query, setQuery] = useSearchParams()
  const asked = MARKET_TABS.find((tab) => tab === query.get('tab'))
  const tab: MarketTab = asked && (asked !== 'epin' || hasEpins) ? asked : 'featured'

  function setTab(next: MarketTab) {
    setQuery(
      (current) => {
        const changed = new URLSearchParams(current)
        changed.delete('item')
        if (next === 'featured') changed.delete('tab')
        else changed.set('tab', next)
        return changed
      },
      { replace: true },
    )
  }
  return { tab, setTab, markedId: query.get('item') }
}
