import { Route, Routes } from 'react-router'
import { NotFoundState } from '../../core/routes/errorPages'
import { ContentSkeleton } from '../../core/routes/placeholders'
import { useAnsweredSwitch, useEconomyVisible } from '../../core/server/platformConfig'
import { EarnPage } from './earn/EarnPage'
import { MarketGamePage } from './game/MarketGamePage'
import { MarketHomePage } from './market/MarketHomePage'
import { MarketOrderPage } from './order/MarketOrderPage'

/** Everything below `/market`, for whom the economy is open. */
export function MarketPage() {
  const economy = useAnsweredSwitch(useEconomyVisible())
  if (economy === 'unknown') return <ContentSkeleton />
  if (economy === 'off') return <NotFound />
  return (
    <Routes>
      <Route index element={<MarketHomePage />} />
      <Route path="games/:slug" element={<MarketGamePage />} />
      <Route path="earn" element={<EarnPage />} />
      <Route path="orders/:id" element={<MarketOrderPage />} />
      <Route path="*" element={<NotFound />} />
    </Routes>
  )
}

function NotFound() {
  return (
    <main className="qv-panel qv-panel--content qv-main">
      <NotFoundState />
    </main>
  )
}
