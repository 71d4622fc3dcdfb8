/*
 * Shows either the list of games or the page of one game, inside a single query for all games. The
 * visited state decides which: opening a row stores its id with isOpen true, and going back keeps
 * the id but sets isOpen to false. The list then passes that id down to its rows, and the row that
 * was open gets the focus again. Without the manage permission the button for a new game is left
 * out, and the game page is told so through canEdit.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffEpinGame } from '@kelva/contract/staff/market'
import { Badge, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import { formatStaffNumber, StaffBlock, StaffData, StaffTable, useStaffI18n, useStaffPermission } from '../../kit'
import { useStaffMarketGames } from '../api'
import { SaleBadge } from '../catalog/MarketCatalogTab'
import { Thing } from '../Thing'
import { useNameIn } from '../useNameIn'
import { EpinGameDialog } from './EpinGameDialog'
import { EpinGamePage } from './EpinGamePage'
import { GameLogo } from './GameLogo'
import { leaving, type Visited } from './visited'

/** The games with codes for sale, or one of them with its packs. */
export function MarketGamesTab() {
  const canEdit = useStaffPermission('market.manage')
  const query = useStaffMarketGames()
  // Null until a game is opened for the first time. After that it keeps the last id, even while
  // the list is showing.
  const [visited, setVisited] = useState<Visited>(null)
  return (
    <StaffData query={query} rows={5} avatars>
      {({ games }) => {
        // Looked up in the loaded games at each render, so the page gets fresh data after a
        // refresh. If the id is no longer among them, nothing is found and the list shows instead.
        const open = games.find(({ id }) => visited?.isOpen && id === visited.id)
        return open ? (
          <EpinGamePage key={open.id} game={open} canEdit={canEdit} onBack={() => setVisited(leaving)} />
        ) : (
          <GameList
            games={games}
            canEdit={canEdit}
            visitedId={visited?.id}
            onOpen={(id) => setVisited({ id, isOpen: true })}
          />
        )
      }}
    </StaffData>
  )
}

interface GameListProps {
  games: StaffEpinGame[]
  canEdit: boolean
  /**
   * Undefined until a game has been opened, and then no row matches it.
   */
  visitedId: Snowflake | undefined
  onOpen: (id: Snowflake) => void
}

/**
 * Keeps the state of its own dialog for a new game. The dialog is mounted just while isAdding is
 * true, so each opening starts with a fresh component. It sits outside the choice between empty
 * state and table, so the first game can be added from an empty list too.
 */
function GameList({ games, canEdit, visitedId, onOpen }: GameListProps) {
  const { t } = useStaffI18n()
  const [isAdding, setIsAdding] = useState(false)
  return (
    <StaffBlock
      title={t('market.games.title')}
      titleId="staff-market-games"
      lead={t('market.games.lead')}
      actions={
        canEdit && (
          <Button size="sm" icon="plus" onClick={() => setIsAdding(true)}>
            {t('market.games.new')}
          </Button>
        )
      }
    >
      {games.length === 0 ? (
        <EmptyState kind="no-messages" size={90} headingLevel={3} title={t('market.games.empty')} description={null} />
      ) : (
        <StaffTable
          labelledBy="staff-market-games"
          columns={[
            { label: t('market.games.game') },
            { label: t('market.games.packages') },
            { label: t('market.games.available') },
            { label: t('market.state') },
            { label: t('market.games.open'), hidden: true },
          ]}
        >
          {games.map((game) => (
            <GameRow key={game.id} game={game} isVisited={game.id === visitedId} onOpen={() => onOpen(game.id)} />
          ))}
        </StaffTable>
      )}
      {isAdding && <EpinGameDialog game={null} onClose={() => setIsAdding(false)} />}
    </StaffBlock>
  )
}

interface GameRowProps {
  game: StaffEpinGame
  isVisited: boolean
  onOpen: () => void
}

/**
 * The autoFocus of the button takes effect when the row mounts. That fits here, because the list
 * is unmounted while a game page is open and mounted again on the way back. The low stock badge
 * needs at least 1: a count of 0 shows no badge.
 */
const GameRow = recordRow(function GameRow({ game, isVisited, onOpen }: GameRowProps) {
  const { t, lang } = useStaffI18n()
  const nameIn = useNameIn()
  return (
    <tr>
      <td>
        <Thing mark={<GameLogo game={game} />} name={nameIn(game.name)} sub={game.slug} />
      </td>
      <td>{formatStaffNumber(game.packages, lang)}</td>
      <td>
        <span className="staff-cell">
          {formatStaffNumber(game.available, lang)}
          {game.lowStock > 0 && <Badge tone="warning">{t('market.games.lowStock', { value: game.lowStock })}</Badge>}
        </span>
      </td>
      <td>
        <SaleBadge enabled={game.enabled} />
      </td>
      <td>
        <span className="staff-cell">
          <Button size="sm" variant="ghost" autoFocus={isVisited} onClick={onOpen}>
            {t('market.games.open')}
          </Button>
        </span>
      </td>
    </tr>
  )
}, 'tr')
