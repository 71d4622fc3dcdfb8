import type { BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { Banner, Modal } from '@kelva/ui'
import { ApiError } from '../../../core/server/api'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { SettingsSkeleton } from '../../../shell/settingsKit'
import { useCard } from '../api'
import { CardBody } from './CardBody'

interface CardDialogProps {
  communityId: Snowflake
  /** The board of the card. */
  detail: BoardDetail
  cardId: Snowflake
  /** Also called when the card has been deleted. */
  onClose: () => void
}

/** One card with all that belongs to it. */
export function CardDialog({ communityId, detail, cardId, onClose }: CardDialogProps) {
  const { t } = useI18nNamespace('boards')
  const { data, error } = useCard(detail.board.id, cardId)
  // Cards are cached without their board, so an address may name another board's. A failed read keeps its old data.
  const isForeign = data !== undefined && data.boardId !== detail.board.id
  const isGone = isForeign || (error instanceof ApiError && error.status === 404)
  const card = isGone ? undefined : data

  const list = detail.lists.find(({ id }) => id === card?.listId)?.name ?? '—'
  const place = !card ? t('card.title') : card.archivedAt ? t('card.archivedIn', { list }) : t('card.inList', { list })
  return (
    <Modal
      open
      onOpenChange={(open) => !open && onClose()}
      size="lg"
      isInAddress
      losesText={false}
      title={
        <>
          {card && <span className="qv-sr">{card.title}, </span>}
          {place}
        </>
      }
      className="board-dialog"
    >
      {card ? (
        <CardBody key={card.id} communityId={communityId} detail={detail} card={card} onClose={onClose} />
      ) : isGone || error ? (
        <CardLoadError isGone={isGone} />
      ) : (
        <SettingsSkeleton rows={5} />
      )}
    </Modal>
  )
}

export function CardLoadError({ isGone }: { isGone: boolean }) {
  const { t } = useI18nNamespace('boards')
  return (
    <Banner tone="danger" icon="warning">
      {isGone ? t('card.notFound') : t('loadFailed')}
    </Banner>
  )
}
