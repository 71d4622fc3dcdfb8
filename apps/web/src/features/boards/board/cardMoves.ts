/** The place of a dragged card, and the board after its drop. */
import { type BoardCard, type BoardDetail, compareCardPosition } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'

const COLUMN_PREFIX = 'col:'

/** The drop id of a column's own area, to distinguish it from the cards in it. */
export const columnDropId = (listId: Snowflake): string => COLUMN_PREFIX + listId

/** The cards of each column in their order. Those of a column that is gone are in none. */
export function groupCards({
  lists,
  cards,
}: Pick<BoardDetail, 'lists' | 'cards'>): ReadonlyMap<Snowflake, BoardCard[]> {
  const groups = new Map<Snowflake, BoardCard[]>(lists.map(({ id }) => [id, []]))
  for (const card of cards) groups.get(card.listId)?.push(card)
  for (const group of groups.values()) group.sort(compareCardPosition)
  return groups
}

const cardsOf = (detail: BoardDetail, listId: Snowflake): BoardCard[] =>
  detail.cards.filter((card) => card.listId === listId).sort(compareCardPosition)

const indexOf = (cards: readonly BoardCard[], id: Snowflake): number => cards.findIndex((card) => card.id === id)

/** The place among the other cards of a column that a card takes when it is dropped on one of them, or below them all. */
export function dropIndex(
  detail: BoardDetail,
  cardId: Snowflake,
  listId: Snowflake,
  overCardId: Snowflake | null,
): number {
  const others = cardsOf(detail, listId).filter(({ id }) => id !== cardId)
  const index = overCardId === null ? -1 : indexOf(others, overCardId)
  return index < 0 ? others.length : index
}

export interface CardMove {
  listId: Snowflake
  index: number
}

/** The request for a drop; null when the card stays where it is. */
export function resolveDrop(detail: BoardDetail, cardId: Snowflake, dropId: string): CardMove | null {
  const card = detail.cards.find(({ id }) => id === cardId)
  const isColumn = dropId.startsWith(COLUMN_PREFIX)
  const over = isColumn ? null : detail.cards.find(({ id }) => id === dropId)
  const listId = isColumn ? dropId.slice(COLUMN_PREFIX.length) : over?.listId
  if (!card || !listId) return null
  const source = cardsOf(detail, card.listId)
  // Within its column a card replaces the one below the pointer, whatever its direction.
  const index =
    over && over.listId === card.listId ? indexOf(source, over.id) : dropIndex(detail, cardId, listId, over?.id ?? null)
  return listId === card.listId && index === indexOf(source, cardId) ? null : { listId, index }
}

/** The place of a card in its column after a drop, counted from 1. */
export function placeAfterDrop(detail: BoardDetail, cardId: Snowflake, dropId: string): number {
  const listId = detail.cards.find(({ id }) => id === cardId)?.listId ?? ''
  return 1 + (resolveDrop(detail, cardId, dropId)?.index ?? indexOf(cardsOf(detail, listId), cardId))
}

/** The board as it will be once the server has moved the card. */
export function moveCardLocally(detail: BoardDetail, cardId: Snowflake, listId: Snowflake, index: number): BoardDetail {
  const card = detail.cards.find(({ id }) => id === cardId)
  if (!card) return detail
  const column = cardsOf(detail, listId).filter(({ id }) => id !== cardId)
  column.splice(Math.max(0, Math.min(index, column.length)), 0, { ...card, listId })
  const moved = new Map(column.map((one, position) => [one.id, one.position === position ? one : { ...one, position }]))
  return { ...detail, cards: detail.cards.map((one) => moved.get(one.id) ?? one) }
}
