/** The place of a dragged card: what is under it, and how far an arrow key moves it. */
import {
  type ClientRect,
  type CollisionDetection,
  closestCorners,
  type DroppableContainer,
  type KeyboardCoordinateGetter,
} from '@dnd-kit/core'
import type { Snowflake } from '@kelva/contract/records'
import { columnDropId } from './cardMoves'

/** The data of every card and column for the drag layer. */
export interface InColumn {
  listId: Snowflake
}

type Rects = ReadonlyMap<DroppableContainer['id'], ClientRect>
type Item = Pick<DroppableContainer, 'id' | 'data'>

export const listOf = ({ data }: Pick<Item, 'data'>) => (data.current as InColumn | undefined)?.listId
const isColumn = (item: Item) => item.id === columnDropId(listOf(item) ?? '')

/** The items of a column, or the columns, with their places. Of cards far from the window only the last has one. */
const placesOf = (items: readonly Item[], rects: Rects) =>
  items.flatMap(({ id }) => {
    const rect = rects.get(id)
    return rect ? [{ id, rect }] : []
  })

const cardsIn = (listId: Snowflake | undefined, items: readonly Item[], rects: Rects) =>
  placesOf(
    items.filter((item) => listOf(item) === listId && !isColumn(item)),
    rects,
  ).sort((a, b) => a.rect.top - b.rect.top)

/** The nearest card or column. Below the last card of another column it is the column, which takes the card at its end. */
export const findDropTarget: CollisionDetection = (args) => {
  const { active, collisionRect, droppableContainers, droppableRects } = args
  const collisions = closestCorners(args)
  const nearest = droppableContainers.find(({ id }) => id === collisions[0]?.id)
  const listId = nearest && listOf(nearest)
  if (!listId || listId === listOf(active)) return collisions
  const last = cardsIn(listId, droppableContainers, droppableRects).at(-1)
  const isBelow = last && collisionRect.top + collisionRect.height / 2 > last.rect.bottom
  return isBelow ? collisions.filter(({ id }) => id === columnDropId(listId)) : collisions
}

/** Up and down lead through the column, left and right to the same height in the one beside it. */
export const stepByKey: KeyboardCoordinateGetter = (event, { context }) => {
  const { code } = event
  if (!code.startsWith('Arrow')) return
  // Also at the end of the column, where the key would otherwise scroll something else.
  event.preventDefault()
  const { active, over, collisionRect, droppableRects: rects, droppableContainers } = context
  if (!active || !over || !collisionRect) return
  const items = droppableContainers.getEnabled()
  const step = code === 'ArrowUp' || code === 'ArrowLeft' ? -1 : 1
  if (code === 'ArrowLeft' || code === 'ArrowRight') {
    const columns = placesOf(items.filter(isColumn), rects).sort((a, b) => a.rect.left - b.rect.left)
    const next = columns[columns.findIndex(({ id }) => id === columnDropId(listOf(over)!)) + step]
    if (!next) return
    const distance = ({ rect }: typeof next) => Math.abs(rect.top - collisionRect.top)
    const cards = cardsIn(listOf(droppableContainers.get(next.id)!), items, rects)
    const { left, top } = (cards.sort((a, b) => distance(a) - distance(b))[0] ?? next).rect
    return { x: left, y: top }
  }

  const cards = cardsIn(listOf(over), items, rects)
  const isAtHome = listOf(over) === listOf(active)
  const isAtEnd = over.id === columnDropId(listOf(over)!)
  const next = cards[(isAtEnd ? cards.length : cards.findIndex(({ id }) => id === over.id)) + step]
  const x = over.rect.left
  if (!next) {
    const last = cards.at(-1)
    return step > 0 && last && !isAtHome && !isAtEnd ? { x, y: last.rect.bottom } : undefined
  }
  // Its own column makes room: below where it came from, a card ends where the one it replaces did.
  const isBelowHome = isAtHome && next.rect.top > (rects.get(active.id)?.top ?? 0)
  return { x, y: isBelowHome ? next.rect.bottom - collisionRect.height : next.rect.top }
}
