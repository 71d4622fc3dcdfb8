import { textIn } from '@kelva/contract/localizedText'
import { EmptyState, Skeleton } from '@kelva/ui'
import { useParams } from 'react-router'
import { ApiError } from '../../../core/server/api'
import { useMarketGame } from '../api'
import { MarketSubpage } from '../MarketSubpage'
import { useMarketText } from '../useMarketText'
import { WalletChip } from '../wallet/WalletChip'
import { GameBanner } from './GameBanner'
import { GameFaq } from './GameFaq'
import { GamePacks } from './GamePacks'
import '@kelva/ui/components/Card/Card.css'
import '../marketSubpage.css'
import './game.css'

/** A game with the packs that are sold for it. */
export function MarketGamePage() {
  const { t, lang } = useMarketText()
  const { slug = '' } = useParams()
  const { data, error, isPending } = useMarketGame(slug)
  const isGone = error instanceof ApiError && error.status === 404
  const game = isGone ? undefined : data?.game
  const howTo = textIn(game?.howTo, lang)
  return (
    <MarketSubpage
      icon="gift"
      title={t('title')}
      label={textIn(game?.name, lang) || t('title')}
      actions={<WalletChip />}
      width="wide"
    >
      {isPending && <GameSkeleton />}
      {!isPending && !game && (
        <EmptyState kind="not-found" title={t('game.notFound')} description={t('game.notFoundHelp')} />
      )}
      {data && game && (
        <>
          <GameBanner game={game} />
          <GamePacks key={slug} items={data.items} isOpen={data.epinOpen} />
          {howTo && (
            <section className="qv-card eco-panel">
              <h2 className="qv-t-h3">{t('game.howTo')}</h2>
              <p className="qv-t-body qv-c-2 eco-how-to">{howTo}</p>
            </section>
          )}
          <GameFaq />
        </>
      )}
    </MarketSubpage>
  )
}

const GameSkeleton = () => (
  <>
    <Skeleton h={160} r={18} />
    <div className="eco-packs" aria-busy="true">
      {[1, 2, 3].map((place) => (
        <Skeleton key={place} h={180} r={14} />
      ))}
    </div>
  </>
)
