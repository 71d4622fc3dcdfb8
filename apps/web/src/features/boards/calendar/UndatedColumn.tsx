import { useDraggable, useDroppable } from '@dnd-kit/core'
import type { BoardCard } from '@kelva/contract/boards'
import { joinClassNames, NearRows } from '@kelva/ui'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { CardTile, type CardTileProps } from '../card/CardTile'

export const NO_DATE = 'nodate'
/** The number of cards to render at once, before it is known how many fit into the window. */
const FIRST_CARDS = 12

interface UndatedColumnProps extends Omit<CardTileProps, 'card'> {
  cards: readonly BoardCard[]
  canDrag: boolean
}

/** The cards that are due on no day. */
export function UndatedColumn({ cards, canDrag, ...tile }: UndatedColumnProps) {
  const { t } = useI18nNamespace('boards')
  const { setNodeRef, isOver } = useDroppable({ id: NO_DATE, disabled: !canDrag })
  const Slot = canDrag ? DraggableTile : CardTile
  return (
    <section
      ref={setNodeRef}
      aria-label={t('calendar.undated')}
      className={joinClassNames('board-undated', isOver && 'is-over')}
    >
      <div className="board-undated-head">
        <h2 className="qv-t-label">{t('calendar.undated')}</h2>
        <span className="qv-t-caption qv-c-3">{cards.length}</span>
      </div>
      {canDrag && <p className="qv-t-caption qv-c-3">{t('calendar.dragHelp')}</p>}
      {cards.length === 0 && <p className="qv-t-sm qv-c-3">{t('calendar.noUndated')}</p>}
      <div className="board-undated-cards">
        <NearRows
          items={cards}
          itemKey={({ id }) => id}
          renderItem={(card) => <Slot key={card.id} card={card} {...tile} />}
          opening={FIRST_CARDS}
        />
      </div>
    </section>
  )
}

function DraggableTile(props: CardTileProps) {
  const { setNodeRef, listeners, isDragging } = useDraggable({ id: props.card.id })
  return (
    <div ref={setNodeRef} {...listeners} className={isDragging ? 'is-dragging' : undefined}>
      <CardTile {...props} />
    </div>
  )
}
