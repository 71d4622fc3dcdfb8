import { EmptyState } from '@kelva/ui'
import { useParams } from 'react-router'
import { useGatewayStore } from '../../core/realtime/store'
import { useI18nNamespace } from '../../core/texts/i18n'
import { BoardView } from './board/BoardView'
import { BoardsHome } from './home/BoardsHome'
import { useBoardLiveUpdates } from './realtime'
import '../../shell/shell.css'

/** The boards of a community, or one of them. */
export function BoardsPage() {
  const { t } = useI18nNamespace('boards')
  const { communityId = '', boardId } = useParams()
  const name = useGatewayStore((state) => state.communities[communityId]?.name)
  const isReady = useGatewayStore((state) => state.ready)
  useBoardLiveUpdates(communityId)
  if (name !== undefined) {
    return boardId ? (
      <BoardView key={boardId} communityId={communityId} boardId={boardId} />
    ) : (
      <BoardsHome communityId={communityId} name={name} />
    )
  }
  return (
    <main className="qv-panel qv-panel--content qv-main shell-center" aria-busy={!isReady}>
      {isReady && <EmptyState kind="no-permission" headingLevel={1} title={t('notFound')} />}
    </main>
  )
}
