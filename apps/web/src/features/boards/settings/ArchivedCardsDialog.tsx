import type { BoardCard, BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Button, Modal } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { RelativeTime } from '../../../shell/parts/dates'
import { LoadErrorCallout, SettingsSkeleton } from '../../../shell/settingsKit'
import { boardKeys, cardApi, useArchivedCards } from '../api'
import { useCardWrite } from '../card/useCardWrite'
import '@kelva/ui/components/Card/Card.css'
import './settings.css'

interface ArchivedCardsDialogProps {
  detail: BoardDetail
  onOpen: (cardId: Snowflake) => void
  onClose: () => void
}

/** The archived cards, with buttons that restore them. */
export function ArchivedCardsDialog({ detail, onOpen, onClose }: ArchivedCardsDialogProps) {
  const { t } = useI18nNamespace('boards')
  const { data: archive, error, refetch } = useArchivedCards(detail.board.id, true)
  return (
    <Modal open onOpenChange={(open) => !open && onClose()} title={t('archiveTitle')} description={t('archiveLead')}>
      {!archive && (error ? <LoadErrorCallout error={error} onRetry={refetch} /> : <SettingsSkeleton rows={3} />)}
      {archive?.cards.length === 0 && <p className="qv-t-body qv-c-3">{t('archiveEmpty')}</p>}
      <ul className="board-archive">
        {archive?.cards.map((card) => (
          <ArchivedCard key={card.id} card={card} detail={detail} onOpen={() => onOpen(card.id)} />
        ))}
      </ul>
    </Modal>
  )
}

function ArchivedCard({ card, detail, onOpen }: { card: BoardCard; detail: BoardDetail; onOpen: () => void }) {
  const { t } = useI18nNamespace('boards')
  const queryClient = useQueryClient()
  const write = useCardWrite()
  const [isRestoring, setIsRestoring] = useState(false)

  async function restore() {
    setIsRestoring(true)
    if (await write(() => cardApi.restore(card))) {
      await queryClient.invalidateQueries({ queryKey: boardKeys.archive(card.boardId) })
    }
    setIsRestoring(false)
  }

  return (
    <li className="qv-card board-archive-row">
      <button type="button" className="board-archive-card" onClick={onOpen}>
        <span className="qv-t-label qv-truncate">{card.title}</span>
        <span className="qv-t-caption qv-c-3">
          {detail.lists.find(({ id }) => id === card.listId)?.name ?? '—'}
          {card.archivedAt && (
            <>
              {' · '}
              <RelativeTime date={card.archivedAt} />
            </>
          )}
        </span>
      </button>
      {detail.board.canEdit && (
        <Button size="sm" variant="secondary" icon="refresh" loading={isRestoring} onClick={() => void restore()}>
          {t('card.restore')}
        </Button>
      )}
    </li>
  )
}
