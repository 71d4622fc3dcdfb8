import type { BoardSummary } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Badge, Button, EmptyState, Icon, Topbar } from '@kelva/ui'
import { useState } from 'react'
import { Link } from 'react-router'
import { useHasCommunityPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { NotificationBell } from '../../../shell/NotificationBell'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { useBoards } from '../api'
import { CreateBoardDialog } from './CreateBoardDialog'
import '@kelva/ui/components/Card/Card.css'
import './home.css'

interface BoardsHomeProps {
  communityId: Snowflake
  name: string
}

/** Every board of a community that the user may see. */
export function BoardsHome({ communityId, name }: BoardsHomeProps) {
  const { t } = useI18nNamespace('boards')
  const { data: boards, error, refetch } = useBoards(communityId)
  const isPending = useGatewayStore((state) => state.communities[communityId]?.member.pending ?? false)
  const mayCreate = useHasCommunityPermission(communityId, 'MANAGE_BOARDS') && !isPending
  const [isCreating, setIsCreating] = useState(false)
  const create = (
    <Button size="sm" icon="plus" onClick={() => setIsCreating(true)}>
      {t('create')}
    </Button>
  )
  const title = t('title', { name })
  return (
    <main className="qv-panel qv-panel--content qv-main" aria-label={title}>
      <Topbar icon="grid" title={title} description={t('lead')} actions={<NotificationBell />} />
      <div className="board-home">
        <div className="board-home-bar">
          {mayCreate && create}
          <Link to="/tasks" className="qv-btn qv-btn--ghost qv-btn--sm">
            <Icon name="check" size={16} />
            {t('myTasksAll')}
          </Link>
        </div>
        {!boards && (error ? <LoadErrorCallout error={error} onRetry={refetch} /> : <SettingsSkeleton rows={3} />)}
        {boards?.length === 0 && (
          <EmptyState
            kind="no-threads"
            title={t('empty')}
            description={t(mayCreate ? 'emptyManage' : 'emptyMember')}
            action={mayCreate && create}
          />
        )}
        {boards && boards.length > 0 && (
          <ul className="board-home-grid">
            {boards.map((board) => (
              <li key={board.id}>
                <BoardTile communityId={communityId} board={board} />
              </li>
            ))}
          </ul>
        )}
      </div>
      {isCreating && <CreateBoardDialog communityId={communityId} onClose={() => setIsCreating(false)} />}
    </main>
  )
}

function BoardTile({ communityId, board }: { communityId: Snowflake; board: BoardSummary }) {
  const { t } = useI18nNamespace('boards')
  const { id, name, description, viewAll, openCards, myCards } = board
  return (
    <Link to={`/c/${communityId}/boards/${id}`} className="qv-card is-interactive board-tile">
      <span className="board-tile-head">
        <Icon name="grid" size={18} />
        <span className="qv-t-label qv-truncate">{name}</span>
        {!viewAll && <Badge icon="lock">{t('restricted')}</Badge>}
      </span>
      {description && <span className="qv-t-sm qv-c-2 board-tile-text">{description}</span>}
      <span className="qv-t-caption qv-c-3">
        {t('openCards', { count: openCards })}
        {myCards > 0 && ` · ${t('myCards', { count: myCards })}`}
      </span>
    </Link>
  )
}
