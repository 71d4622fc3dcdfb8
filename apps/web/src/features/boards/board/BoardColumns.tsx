import {
  type Active,
  type Announcements,
  DndContext,
  type DragEndEvent,
  DragOverlay,
  KeyboardSensor,
  type Over,
  PointerSensor,
  type UniqueIdentifier,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import type { BoardCard, BoardDetail } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { EmptyState, useCoarsePointer } from '@kelva/ui'
import { memo, type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { cardApi } from '../api'
import { byId } from '../byId'
import { CardTile } from '../card/CardTile'
import { type CardFilter, cardMatchesFilter, isFilterActive } from '../filter/cardFilter'
import type { ChangeEagerly } from '../useEagerBoard'
import { AddColumnForm } from './AddColumnForm'
import { BoardColumn } from './BoardColumn'
import { groupCards, moveCardLocally, placeAfterDrop, resolveDrop } from './cardMoves'
import { findDropTarget, listOf, stepByKey } from './carrying'

// Constants: if one of these were a new object at each rendering, every card would be rendered again.
/** A shorter way is a click, which opens the card. */
const BY_POINTER = { activationConstraint: { distance: 5 } }
/** Enter opens a card that is not being carried. */
const BY_KEYBOARD = {
  keyboardCodes: { start: ['Space'], cancel: ['Escape'], end: ['Space', 'Enter'] },
  coordinateGetter: stepByKey,
}

interface BoardColumnsProps {
  detail: BoardDetail
  filter: CardFilter
  onOpen: (cardId: Snowflake) => void
  changeEagerly: ChangeEagerly
}

/** The columns of a board, whose cards are carried from one to the other. */
export const BoardColumns = memo(function BoardColumns({ detail, filter, onOpen, changeEagerly }: BoardColumnsProps) {
  const { t } = useI18nNamespace('boards')
  const { board, lists, cards } = detail
  const me = useGatewayStore((state) => state.me?.id)
  const isTouchFirst = useCoarsePointer()
  const people = useMemo(() => byId(detail.users), [detail.users])
  const labels = useMemo(() => byId(detail.labels), [detail.labels])
  const cardsByList = useCardsByList(detail)
  // What columns know of their board stays the same while cards change, so that only columns with other cards render.
  const frame = useMemo(() => ({ board, lists }), [board, lists])
  const isShown = useCallback((card: BoardCard) => cardMatchesFilter(card, filter, me), [filter, me])
  const visible = useMemo(
    () =>
      isFilterActive(filter)
        ? new Map([...cardsByList].map(([id, column]) => [id, column.filter(isShown)]))
        : cardsByList,
    [cardsByList, filter, isShown],
  )

  // Among hidden cards nobody could tell where one lands.
  const canMove = !isTouchFirst && !isFilterActive(filter)
  const canDrag = useCallback(
    (card: BoardCard) => canMove && (board.canEdit || (me !== undefined && card.assigneeIds.includes(me))),
    [canMove, board.canEdit, me],
  )

  const [draggedId, setDraggedId] = useState<Snowflake | null>(null)
  const dragged = draggedId && cards.find(({ id }) => id === draggedId)
  const { columns, focusWhenMoved } = useFocusOfMovedCard(detail)
  useFoundInSight(columns, filter, () => lists.map(({ id }) => visible.get(id)!.length > 0))
  function drop({ active, over, activatorEvent }: DragEndEvent) {
    setDraggedId(null)
    const id = String(active.id)
    const move = over && resolveDrop(detail, id, String(over.id))
    if (!move) return
    if (activatorEvent instanceof KeyboardEvent) focusWhenMoved(id)
    const { listId, index } = move
    void changeEagerly(
      (current) => moveCardLocally(current, id, listId, index),
      () => cardApi.move({ id, boardId: board.id }, listId, index),
      'moveFailed',
    )
  }

  const sensors = useSensors(useSensor(PointerSensor, BY_POINTER), useSensor(KeyboardSensor, BY_KEYBOARD))
  const announcements = useAnnouncements(detail)
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={findDropTarget}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t('dnd.instructions') } }}
      onDragStart={({ active }) => setDraggedId(String(active.id))}
      onDragEnd={drop}
      onDragCancel={() => setDraggedId(null)}
    >
      <div ref={columns} className="board-columns">
        {lists.map((list, index) => (
          <BoardColumn
            key={list.id}
            list={list}
            index={index}
            detail={frame}
            cards={visible.get(list.id)!}
            total={cardsByList.get(list.id)!.length}
            users={people}
            labels={labels}
            canDrag={canDrag}
            isShown={isShown}
            onOpen={onOpen}
          />
        ))}
        {board.canManage && <AddColumnForm boardId={board.id} />}
        {lists.length === 0 && (
          <EmptyState
            kind="no-threads"
            title={t('noLists')}
            description={board.canManage ? t('noListsManage') : null}
          />
        )}
      </div>
      {createPortal(
        // The usual animation flies back to where the card was, and would scroll there too.
        <DragOverlay dropAnimation={null}>
          {dragged && <CardTile card={dragged} users={people} labels={labels} onOpen={onOpen} overlay />}
        </DragOverlay>,
        document.body,
      )}
    </DndContext>
  )
})

/** The cards of each column. One whose cards are still the same ones keeps its list. */
function useCardsByList({ lists, cards }: BoardDetail) {
  const latest = useRef<ReturnType<typeof groupCards>>(new Map())
  return useMemo(() => {
    const groups = new Map(groupCards({ lists, cards }))
    for (const [id, column] of groups) {
      const before = latest.current.get(id)
      if (before?.length === column.length && column.every((card, place) => card === before[place])) {
        groups.set(id, before)
      }
    }
    latest.current = groups
    return groups
  }, [lists, cards])
}

/** On a phone one column fills the screen. A search must not seem to find nothing because the card is in another. */
function useFoundInSight(columns: RefObject<HTMLElement | null>, filter: CardFilter, holdsFound: () => boolean[]) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new search may move the board
  useEffect(() => {
    const board = columns.current
    if (!board || !isFilterActive(filter)) return
    const holds = holdsFound()
    const found = [...board.children].filter((_, index) => holds[index])
    const { left, right } = board.getBoundingClientRect()
    const isInSight = (column: Element) => {
      const box = column.getBoundingClientRect()
      const middle = (box.left + box.right) / 2
      return middle > left && middle < right
    }
    if (!found.some(isInSight)) found[0]?.scrollIntoView({ block: 'nearest', inline: 'start' })
  }, [filter])
}

/** A card in another column is a new element. After a move by keyboard, it gets the focus back. */
function useFocusOfMovedCard(detail: BoardDetail) {
  const columns = useRef<HTMLDivElement>(null)
  const movedId = useRef<Snowflake | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the card is in its new place once the board has changed.
  useEffect(() => {
    if (!movedId.current) return
    columns.current?.querySelector<HTMLElement>(`[data-card="${movedId.current}"] > [role="button"]`)?.focus()
    movedId.current = null
  }, [detail])
  const focusWhenMoved = (cardId: Snowflake) => {
    movedId.current = cardId
  }
  return { columns, focusWhenMoved }
}

/** The announcements while a card is moved by keyboard. */
function useAnnouncements(detail: BoardDetail): Announcements {
  const { cards, lists } = detail
  const { t } = useI18nNamespace('boards')
  return useMemo(() => {
    const place = ({ id }: Active, over: Over) =>
      t('dnd.place', { place: placeAfterDrop(detail, String(id), String(over.id)) })
    const title = (item: { id: UniqueIdentifier }) => cards.find(({ id }) => id === item.id)?.title ?? ''
    const column = (item: Over) => lists.find(({ id }) => id === listOf(item))?.name ?? ''
    return {
      onDragStart: ({ active }) => t('dnd.start', { name: title(active) }),
      onDragOver: ({ active, over }) =>
        over ? `${t('dnd.over', { name: title(active), list: column(over) })} ${place(active, over)}` : undefined,
      onDragEnd: ({ active, over }) =>
        over
          ? `${t('dnd.end', { name: title(active), list: column(over) })} ${place(active, over)}`
          : t('dnd.cancel', { name: title(active) }),
      onDragCancel: ({ active }) => t('dnd.cancel', { name: title(active) }),
    }
  }, [t, detail, cards, lists])
}
