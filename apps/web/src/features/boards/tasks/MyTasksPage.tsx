import type { BoardLabel, MyCard } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { Button, EmptyState, Topbar } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { type ReactNode, useCallback, useMemo, useState } from 'react'
import { Link } from 'react-router'
import { useAddress } from '../../../core/routes/useAddress'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { LoadMore } from '../../../shell/parts/LoadMore'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { boardKeys, useMyCards } from '../api'
import { byId } from '../byId'
import { CardTile } from '../card/CardTile'
import { useMyTasksLiveUpdates } from '../realtime'
import { type DueBucket, groupByDueBucket } from '../schedule'
import { MyTaskCardHost } from './MyTaskCardHost'
import './tasks.css'

/** The cards of every community that wait for the signed-in user. */
export function MyTasksPage() {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const [withDone, setWithDone] = useState(false)
  const query = useMyCards(withDone)
  useMyTasksLiveUpdates()
  // The card whose dialog is open stands in the address, so that the way back closes it.
  const [address, changes] = useAddress()
  const boardId = address.get('board')
  const cardId = address.get('card')

  const pages = query.data?.pages
  // A card that moved to another page between two requests is listed once.
  const cards = useMemo(() => byId((pages ?? []).flatMap((page) => page.cards)), [pages])
  const people = useMemo(() => byId((pages ?? []).flatMap((page) => page.users)), [pages])
  const labels = useMemo(() => byId((pages ?? []).flatMap((page) => page.labels)), [pages])
  const groups = useMemo(() => groupByDueBucket([...cards.values()]), [cards])

  const open = useCallback(
    (id: Snowflake) => changes.open({ board: cards.get(id)?.boardId, card: id }),
    [changes, cards],
  )
  function close() {
    changes.close('board', 'card')
    void queryClient.invalidateQueries({ queryKey: boardKeys.mineAll })
  }

  function body(): ReactNode {
    const { error } = query
    if (error instanceof ApiError && error.code === 'FEATURE_DISABLED') {
      return <EmptyState kind="no-permission" title={t('mine.off')} description={null} />
    }
    if (!pages)
      return error ? <LoadErrorCallout error={error} onRetry={query.refetch} /> : <SettingsSkeleton rows={4} />
    if (cards.size === 0) {
      return <EmptyState kind="no-threads" title={t('mine.empty')} description={t('mine.emptyHelp')} />
    }
    return (
      <>
        {groups.map(({ group, cards }) => (
          <TaskGroup key={group} group={group} cards={cards} people={people} labels={labels} onOpen={open} />
        ))}
        <LoadMore byPress query={query} label={t('mine.more')} />
      </>
    )
  }

  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={t('mine.title')}>
      <Topbar icon="check" title={t('mine.title')} description={t('mine.lead')} actions={<NotificationBell />} />
      <div className="board-tasks">
        <div className="board-tasks-bar">
          <Button
            size="sm"
            icon="check"
            variant={withDone ? 'primary' : 'secondary'}
            aria-pressed={withDone}
            onClick={() => setWithDone(!withDone)}
          >
            {t('mine.showDone')}
          </Button>
        </div>
        {body()}
      </div>
      {boardId && cardId && <MyTaskCardHost key={cardId} boardId={boardId} cardId={cardId} onClose={close} />}
    </main>
  )
}

interface TaskGroupProps {
  group: DueBucket
  cards: readonly MyCard[]
  people: ReadonlyMap<Snowflake, User>
  labels: ReadonlyMap<Snowflake, BoardLabel>
  onOpen: (cardId: Snowflake) => void
}

function TaskGroup({ group, cards, people, labels, onOpen }: TaskGroupProps) {
  const { t } = useI18nNamespace('boards')
  const title = t(`mine.group.${group}`)
  return (
    <section className="board-task-group" aria-label={title}>
      <h2 className="qv-t-h3">
        {title} <span className="qv-t-sm qv-c-3">{cards.length}</span>
      </h2>
      <ul>
        {cards.map((card) => (
          <li key={card.id}>
            <Link to={`/c/${card.communityId}/boards/${card.boardId}`} className="qv-link board-task-where">
              {t('mine.where', { community: card.communityName, board: card.boardName, list: card.listName })}
            </Link>
            <CardTile card={card} users={people} labels={labels} onOpen={onOpen} />
          </li>
        ))}
      </ul>
    </section>
  )
}
