import type { ArenaGame } from '@kelva/contract/arena'
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, joinClassNames, Scene } from '@kelva/ui'
import { useChosenInSight } from '@kelva/ui/chosenInSight'
import { useId } from 'react'
import { recordRow } from '../../../shell/parts/recordRow'
import { useArenaText } from '../arenaText'
import { sceneForGame } from './gameScene'

const PICTURE_WIDTH = '200px'

interface ArenaGamePickerProps {
  games: readonly ArenaGame[]
  selected: Snowflake | undefined
  onPick: (gameId: Snowflake) => void
}

export function ArenaGamePicker({ games, selected, onPick }: ArenaGamePickerProps) {
  const { t } = useArenaText()
  const titleId = useId()
  const row = useChosenInSight(selected)
  return (
    <section className="arena-games" aria-labelledby={titleId}>
      <h2 id={titleId} className="qv-t-h3">
        {t('games.title')}
      </h2>
      {games.length > 0 ? (
        <div ref={row} className="arena-game-tiles">
          {games.map((game) => (
            <GameTile key={game.id} game={game} isOn={game.id === selected} onPick={onPick} />
          ))}
        </div>
      ) : (
        <EmptyState
          kind="no-search-results"
          headingLevel={3}
          title={t('games.empty')}
          description={t('games.emptyBody')}
        />
      )}
    </section>
  )
}

interface GameTileProps {
  game: ArenaGame
  isOn: boolean
  onPick: (gameId: Snowflake) => void
}

const GameTile = recordRow(function GameTile({ game, isOn, onPick }: GameTileProps) {
  const { t } = useArenaText()
  const { image, searching, openListings } = game
  return (
    <button
      type="button"
      aria-pressed={isOn}
      className={joinClassNames('arena-game', isOn && 'is-on')}
      onClick={() => onPick(game.id)}
    >
      <span className="arena-game-picture">
        {image ? (
          <img src={image.url} srcSet={image.srcSet ?? undefined} sizes={PICTURE_WIDTH} alt="" loading="lazy" />
        ) : (
          <Scene kind={sceneForGame(game.slug)} />
        )}
      </span>
      <span className="arena-game-name qv-truncate">{game.name}</span>
      <span className={joinClassNames('arena-game-count', searching > 0 && 'is-live')}>
        {searching > 0 || openListings === 0
          ? t('games.searching', { count: searching })
          : t('games.listings', { count: openListings })}
      </span>
    </button>
  )
})
