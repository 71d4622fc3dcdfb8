import { useDroppable } from '@dnd-kit/core'
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import type { BoardCard, BoardDetail, BoardLabel, BoardList } from '@kelva/contract/boards'
import type { Snowflake, User } from '@kelva/contract/records'
import { joinClassNames, NearRows } from '@kelva/ui'
import { memo, type RefObject, useCallback, useEffect, useMemo, useRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { shiftBy } from '../../../shell/parts/zoomOf'
import { CardTile } from '../card/CardTile'
import { AddCardForm } from './AddCardForm'
import { ColumnMenu } from './ColumnMenu'
import { columnDropId } from './cardMoves'
import type { InColumn } from './carrying'
import { useIsNear } from './useIsNear'

/** The number of columns and cards to render at once, before it is known how many fit into the window. */
const FIRST_COLUMNS = 4
const FIRST_CARDS = 8

interface Tables {
  users: ReadonlyMap<Snowflake, User>
  labels: ReadonlyMap<Snowflake, BoardLabel>
  onOpen: (cardId: Snowflake) => void
}

interface BoardColumnProps extends Tables {
  list: BoardList
  index: number
  detail: Pick<BoardDetail, 'board' | 'lists'>
  /** Those that the filter leaves. */
  cards: readonly BoardCard[]
  /** How many there are in all. */
  total: number
  canDrag: (card: BoardCard) => boolean
  /** Whether the filter lets a card through. */
  isShown: (card: BoardCard) => boolean
}

export const BoardColumn = memo(function BoardColumn({
  list,
  index,
  detail,
  cards,
  total,
  canDrag,
  isShown,
  ...tables
}: BoardColumnProps) {
  const { t } = useI18nNamespace('boards')
  const { board } = detail
  const { id, name, wipLimit } = list
  const { setNodeRef, isOver } = useDroppable({ id: columnDropId(id), data: { listId: id } satisfies InColumn })
  const ids = useMemo(() => cards.map((card) => card.id), [cards])
  const column = useRef<HTMLElement>(null)
  const isNear = useIsNear(column, index < FIRST_COLUMNS)
  const scrollToAdded = useScrollToAdded(column, cards)
  const isTooFull = wipLimit !== null && total > wipLimit
  return (
    <section ref={column} className="board-column" aria-label={t('columnLabel', { name, count: total })}>
      <div className="board-column-head">
        <h2 className="qv-t-label qv-truncate">{name}</h2>
        <span
          className={joinClassNames('board-column-count', isTooFull && 'is-over')}
          title={isTooFull ? t('wipOver') : undefined}
        >
          {wipLimit === null ? total : `${total} / ${wipLimit}`}
        </span>
        {board.canManage && <ColumnMenu list={list} index={index} detail={detail} />}
      </div>
      <div ref={setNodeRef} className={joinClassNames('board-column-cards', isOver && 'is-over')}>
        <SortableContext items={ids} strategy={verticalListSortingStrategy}>
          {isNear && (
            <NearRows
              items={cards}
              itemKey={({ id }) => id}
              renderItem={(card) => (
                <CardSlot
                  key={card.id}
                  card={card}
                  disabled={!canDrag(card)}
                  explains={index === 0 && card === cards[0]}
                  {...tables}
                />
              )}
              opening={FIRST_CARDS}
            />
          )}
        </SortableContext>
      </div>
      {board.canEdit && (
        <AddCardForm
          boardId={board.id}
          listId={id}
          onCreated={tables.onOpen}
          onAdded={scrollToAdded}
          isShown={isShown}
        />
      )}
    </section>
  )
})

/** Scrolls a full column to a card that was added to it. Returns the function that takes the card's identifier. */
function useScrollToAdded(column: RefObject<HTMLElement | null>, cards: readonly BoardCard[]) {
  const addedId = useRef<Snowflake | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the card is there once the column's cards have changed.
  useEffect(() => {
    const card = addedId.current && column.current?.querySelector(`[data-card="${addedId.current}"]`)
    if (!card) return
    card.scrollIntoView({ block: 'nearest' })
    addedId.current = null
  }, [cards])
  return useCallback((cardId: Snowflake) => {
    addedId.current = cardId
  }, [])
}

/** Makes room for a card that is dragged past, without rendering its own tile again. */
const CardSlot = memo(function CardSlot({
  card,
  disabled,
  explains,
  ...tables
}: Tables & { card: BoardCard; disabled: boolean; explains: boolean }) {
  const { t } = useI18nNamespace('boards')
  const { node, setNodeRef, attributes, listeners, transform, transition, isDragging, isOver, activeIndex } =
    useSortable({
      id: card.id,
      data: { listId: card.listId } satisfies InColumn,
      disabled,
      attributes: { roleDescription: t('dnd.role') },
    })
  const handle = useMemo(() => {
    if (disabled) return undefined
    // Screen readers get the instructions for dragging once, not with every card.
    const description = explains ? attributes['aria-describedby'] : undefined
    return { ...attributes, 'aria-describedby': description, ...listeners }
  }, [disabled, explains, attributes, listeners])
  // Only its own column makes room for a card. In the others a line shows where it goes.
  const isFromElsewhere = activeIndex < 0
  return (
    <div
      ref={setNodeRef}
      data-card={card.id}
      style={{ transform: shiftBy(transform, node.current), transition }}
      className={joinClassNames('board-slot', isDragging && 'is-dragging', isOver && isFromElsewhere && 'is-next')}
    >
      <CardTile card={card} handle={handle} {...tables} />
    </div>
  )
})
