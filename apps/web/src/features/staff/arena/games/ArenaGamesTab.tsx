/*
 * Lists the arena games with a short summary of each, and opens the editor for a new or an
 * existing one. The list comes from one query, and StaffData passes its games to the render
 * function. The buttons set the editing state, which alone decides whether ArenaGameEditor is
 * mounted and with which game.
 */
import type { StaffArenaGame } from '@kelva/contract/staff/arena'
import { Badge, Banner, Button, EmptyState } from '@kelva/ui'
import { useState } from 'react'
import { recordRow } from '../../../../shell/parts/recordRow'
import { StaffBlock, StaffData, useStaffI18n, useStaffPermission } from '../../kit'
import { useStaffArenaGames } from '../api'
import { ArenaGameEditor } from './ArenaGameEditor'
import '../../kit/staffLists.css'

/** The games for which players can find each other. */
export function ArenaGamesTab() {
  const { t } = useStaffI18n()
  // Without this permission the button for a new game is missing and the rows get no onEdit, so
  // they draw no edit button either.
  const canEdit = useStaffPermission('arena.manage')
  const query = useStaffArenaGames()
  // Null means that no editor is open, while an object whose game is null means an editor for a
  // new game. Testing editing.game instead of editing would make new games impossible to open.
  const [editing, setEditing] = useState<{ game: StaffArenaGame | null } | null>(null)
  return (
    <StaffData query={query} rows={4}>
      {({ games }) => (
        <>
          <Banner tone="accent" icon="info">
            {t('arena.games.draftNote')}
          </Banner>
          <StaffBlock
            title={t('arena.tab.games')}
            actions={
              canEdit && (
                <Button size="sm" icon="plus" onClick={() => setEditing({ game: null })}>
                  {t('arena.games.new')}
                </Button>
              )
            }
          >
            {games.length === 0 && (
              <EmptyState kind="no-search-results" headingLevel={2} title={t('arena.games.empty')} description={null} />
            )}
            <div className="staff-items">
              {games.map((game) => (
                <GameRow key={game.id} game={game} onEdit={canEdit ? () => setEditing({ game }) : undefined} />
              ))}
            </div>
          </StaffBlock>
          {editing && <ArenaGameEditor game={editing.game} onClose={() => setEditing(null)} />}
        </>
      )}
    </StaffData>
  )
}

const GameRow = recordRow(function GameRow({ game, onEdit }: { game: StaffArenaGame; onEdit?: () => void }) {
  const { t } = useStaffI18n()
  const { name, shortName, modes, teamSizes, ranks, roles, regions, profiles, enabled } = game
  // Modes that are not enabled are left out of the summary, while ranks and roles appear as
  // numbers. Sizes 2, 3 and 5 read "2 / 3 / 5". The badge shows the state of the game itself,
  // independent of its modes.
  return (
    <article className="staff-item is-row">
      <div className="staff-item-main">
        <h3 className="qv-t-label">{`${name} · ${shortName}`}</h3>
        <p className="qv-t-caption qv-c-3">
          {t('arena.games.summary', {
            modes: modes
              .filter((mode) => mode.enabled)
              .map(({ code }) => t(`arena.modes.${code}`))
              .join(', '),
            sizes: teamSizes.join(' / '),
            ranks: ranks.length,
            roles: roles.length,
            regions: regions.join(', '),
            profiles,
          })}
        </p>
      </div>
      <Badge tone={enabled ? 'success' : 'neutral'}>{t(enabled ? 'arena.games.on' : 'arena.games.off')}</Badge>
      {onEdit && (
        <Button size="sm" variant="secondary" onClick={onEdit}>
          {t('actions.edit')}
        </Button>
      )}
    </article>
  )
})
