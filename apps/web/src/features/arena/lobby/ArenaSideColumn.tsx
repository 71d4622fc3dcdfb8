import type { ArenaCatalog, ArenaGame } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { useGatewayStore } from '../../../core/realtime/store'
import { recordRow } from '../../../shell/parts/recordRow'
import { useArenaText } from '../arenaText'
import { PendingRatings } from '../rating/PendingRatings'
import { RecentTeammates } from '../squads/RecentTeammates'
import { SquadsSection } from '../squads/SquadsSection'
import { ArenaZelWeek, TrustCard } from '../trust'

interface ArenaSideColumnProps {
  catalog: ArenaCatalog
  game: ArenaGame | undefined
  onRate: (sessionId: Snowflake) => void
  /** Shown beside the page, with room for the trust card. */
  wide: boolean
}

/** The people whom the user has played with, and what they say. */
export function ArenaSideColumn({ catalog, game, onRate, wide }: ArenaSideColumnProps) {
  const { t } = useArenaText()
  return (
    <div className="arena-side">
      <PendingRatings onRate={onRate} />
      <SquadsSection />
      {wide && <TrustCard subtitle={<ArenaIdentityLine catalog={catalog} game={game} />} />}
      <RecentTeammates />
      <ArenaZelWeek />
      <p className="arena-side-note">{t('pool.lead')}</p>
    </div>
  )
}

/** The user's profile in the chosen game. */
const ArenaIdentityLine = recordRow(function ArenaIdentityLine({
  catalog,
  game,
}: Pick<ArenaSideColumnProps, 'catalog' | 'game'>) {
  const { t } = useArenaText()
  const handle = useGatewayStore((state) => state.me?.username)
  const rankId = catalog.profiles.find(({ gameId }) => gameId === game?.id)?.rankId
  const rank = game?.ranks.find(({ id }) => id === rankId)?.name ?? t('settings.rankNone')
  return [handle && `@${handle}`, game && t('trust.gameRank', { game: game.name, rank })].filter(Boolean).join(' · ')
})
