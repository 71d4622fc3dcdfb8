import type { BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, Icon, IconButton, joinClassNames, Topbar, useBreakpoint } from '@kelva/ui'
import { useCallback, useDeferredValue, useState } from 'react'
import { Link } from 'react-router'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useAddress } from '../../../core/routes/useAddress'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { useBoard } from '../api'
import { CardDialog } from '../card/CardDialog'
import { BoardFilterBar } from '../filter/BoardFilterBar'
import { EMPTY_CARD_FILTER } from '../filter/cardFilter'
import { ArchivedCardsDialog } from '../settings/ArchivedCardsDialog'
import { BoardSettingsDialog } from '../settings/BoardSettingsDialog'
import { type ChangeEagerly, useEagerBoard } from '../useEagerBoard'
import { BoardColumns } from './BoardColumns'
import '../../../shell/shell.css'
import './board.css'

const BoardCalendar = lazyComponent(() => import('../calendar/BoardCalendar').then((module) => module.BoardCalendar))

interface BoardViewProps {
  communityId: Snowflake
  boardId: Snowflake
}

/** One board, as columns or as a calendar. */
export function BoardView({ communityId, boardId }: BoardViewProps) {
  const { t } = useI18nNamespace('boards')
  const { data, error } = useBoard(boardId)
  const { detail, changeEagerly } = useEagerBoard(boardId, data)
  // A failed read keeps its old data: a board that was deleted or closed to the user would stay on the screen.
  const isGone = error instanceof ApiError && error.status === 404
  if (detail && !isGone) {
    return <LoadedBoard communityId={communityId} detail={detail} changeEagerly={changeEagerly} />
  }
  const back = <BoardsLink communityId={communityId} />
  return (
    <main className={joinClassNames('qv-panel qv-panel--content qv-main', error && 'shell-center')} aria-busy={!error}>
      {isGone ? (
        <EmptyState
          kind="not-found"
          headingLevel={1}
          title={t('notFound')}
          description={t('notFoundHelp')}
          action={back}
        />
      ) : error ? (
        <EmptyState kind="server-error" headingLevel={1} title={t('loadFailed')} action={back} />
      ) : (
        <div className="board-loading">
          <SettingsSkeleton rows={4} />
        </div>
      )}
    </main>
  )
}

function BoardsLink({ communityId }: { communityId: Snowflake }) {
  const { t } = useI18nNamespace('boards')
  return (
    <Link to={`/c/${communityId}/boards`} className="qv-btn qv-btn--ghost qv-btn--sm">
      <Icon name="back" size={16} />
      {t('allBoards')}
    </Link>
  )
}

interface LoadedBoardProps {
  communityId: Snowflake
  detail: BoardDetail
  changeEagerly: ChangeEagerly
}

function LoadedBoard({ communityId, detail, changeEagerly }: LoadedBoardProps) {
  const { t } = useI18nNamespace('boards')
  const { board } = detail
  const isPhone = useBreakpoint() === 'mobile'
  const { cardId, openCard, closeCard, isCalendar, toggleCalendar } = useBoardAddress()
  const [filter, setFilter] = useState(EMPTY_CARD_FILTER)
  // Typing must not wait for the rendering of two thousand cards.
  const shownFilter = useDeferredValue(filter)
  const [dialog, setDialog] = useState<'settings' | 'archive' | null>(null)
  const close = () => setDialog(null)
  const view = { detail, filter: shownFilter, onOpen: openCard, changeEagerly }
  return (
    <main className="qv-panel qv-panel--content qv-main board-page" aria-label={board.name}>
      <Topbar
        icon="grid"
        title={board.name}
        description={board.description || undefined}
        actions={
          <>
            {/* On phones the frame's own back button leads there. */}
            {!isPhone && <BoardsLink communityId={communityId} />}
            <IconButton icon="save" label={t('archiveTitle')} onClick={() => setDialog('archive')} />
            {board.canManage && (
              <IconButton icon="settings" label={t('settings.title')} onClick={() => setDialog('settings')} />
            )}
            <NotificationBell />
          </>
        }
      />
      <BoardFilterBar
        detail={detail}
        filter={filter}
        onFilter={setFilter}
        calendar={isCalendar}
        onToggleCalendar={toggleCalendar}
      />
      {isCalendar ? (
        <BoardCalendar
          {...view}
          placeholder={
            <div className="board-loading">
              <SettingsSkeleton rows={4} />
            </div>
          }
        />
      ) : (
        <BoardColumns {...view} />
      )}
      {cardId && (
        <CardDialog key={cardId} communityId={communityId} detail={detail} cardId={cardId} onClose={closeCard} />
      )}
      {dialog === 'settings' && <BoardSettingsDialog communityId={communityId} detail={detail} onClose={close} />}
      {dialog === 'archive' && (
        <ArchivedCardsDialog
          detail={detail}
          onOpen={(id) => {
            close()
            openCard(id)
          }}
          onClose={close}
        />
      )}
    </main>
  )
}

/** The open card and the view stand in the address, so that links lead to them and the way back closes a card. */
function useBoardAddress() {
  const [address, { open, close, set }] = useAddress()
  const isCalendar = address.get('view') === 'calendar'
  return {
    cardId: address.get('card'),
    openCard: useCallback((id: Snowflake) => open({ card: id }), [open]),
    closeCard: () => close('card'),
    isCalendar,
    toggleCalendar: () => set({ view: isCalendar ? null : 'calendar' }),
  }
}
