import type { ArenaCatalog, ArenaGame } from '@kelva/contract/arena'
import { Banner, Button, Skeleton, Topbar } from '@kelva/ui'
import { Link } from 'react-router'
import { useRoomBreakpoint } from '../../../core/frame/layoutState'
import { useAddress } from '../../../core/routes/useAddress'
import { NotificationBell } from '../../../shell/NotificationBell'
import { useArenaCatalog } from '../api'
import { useArenaText } from '../arenaText'
import { ListingsPanel } from '../listings/ListingsPanel'
import { RatingModal } from '../rating/lazyRatingModal'
import { teamRoomPath } from '../useEnterTeamRoom'
import { ArenaGamePicker } from './ArenaGamePicker'
import { ArenaLobbyHeader } from './ArenaLobbyHeader'
import { ArenaSideColumn } from './ArenaSideColumn'
import { EligibilityBanner } from './EligibilityBanner'
import { QueueSettingsPanel } from './QueueSettingsPanel'
import './lobby.css'

/** Where a player picks a game and finds the people for it. */
export function ArenaLobby() {
  const { t } = useArenaText()
  const isWide = useRoomBreakpoint() === 'wide'
  const { data: catalog, isError, isFetching, refetch } = useArenaCatalog()
  // The chosen game, and the session whose ratings are open.
  const [address, { open, close, set }] = useAddress()
  const gameId = address.get('game')
  const ratedSession = address.get('rate')
  const game = catalog?.games.find(({ id }) => id === gameId) ?? catalog?.games[0]
  const mayPlay = catalog?.eligibility.ok ?? false
  const side = catalog && mayPlay && (
    <ArenaSideColumn catalog={catalog} game={game} wide={isWide} onRate={(sessionId) => open({ rate: sessionId })} />
  )

  return (
    <>
      <main className="qv-panel qv-panel--content qv-main" aria-label={t('title')}>
        <Topbar icon="gamepad" title={t('nav')} actions={<NotificationBell />} />
        <div className="arena-lobby">
          <ArenaLobbyHeader ok={mayPlay} />
          {catalog ? (
            <LobbyContent catalog={catalog} game={game} onPick={(id) => set({ game: id })} />
          ) : isError ? (
            <Banner
              tone="danger"
              icon="warning"
              action={
                <Button size="sm" variant="secondary" loading={isFetching} onClick={() => void refetch()}>
                  {t('retry')}
                </Button>
              }
            >
              {t('loadError')}
            </Banner>
          ) : (
            <div className="arena-lobby-loading" role="status" aria-busy="true" aria-label={t('loading')}>
              <Skeleton w="100%" h={96} r={14} />
              <Skeleton w="100%" h={320} r={14} />
            </div>
          )}
          {!isWide && side}
        </div>
      </main>
      {isWide && side && (
        <aside className="qv-panel arena-aside" aria-label={t('trust.title')}>
          {side}
        </aside>
      )}
      {ratedSession && (
        <RatingModal key={ratedSession} sessionId={ratedSession} onClose={() => close('rate')} isInAddress />
      )}
    </>
  )
}

interface LobbyContentProps {
  catalog: ArenaCatalog
  game: ArenaGame | undefined
  onPick: (gameId: string) => void
}

function LobbyContent({ catalog, game, onPick }: LobbyContentProps) {
  const { t } = useArenaText()
  const { activeSessionId, eligibility, games, profiles } = catalog
  return (
    <>
      <EligibilityBanner eligibility={eligibility} />
      {activeSessionId && (
        <Banner
          tone="accent"
          icon="voice-channel"
          action={
            <Link className="qv-btn qv-btn--primary qv-btn--sm" to={teamRoomPath(activeSessionId)}>
              {t('session.open')}
            </Link>
          }
        >
          <b>{t('session.current')}</b> {t('session.currentBody')}
        </Banner>
      )}
      <ArenaGamePicker games={games} selected={game?.id} onPick={onPick} />
      <div className="arena-lobby-columns">
        {game && eligibility.ok && (
          <QueueSettingsPanel
            // The choices belong to their game, and stay when the games are read again.
            key={game.id}
            catalog={catalog}
            game={game}
            profile={profiles.find(({ gameId }) => gameId === game.id)}
          />
        )}
        <ListingsPanel catalog={catalog} game={game} />
      </div>
    </>
  )
}
