/** Where the entries of the channel list can be dropped. */
import {
  type ClientRect,
  type CollisionDetection,
  closestCenter,
  type DroppableContainer,
  type KeyboardCoordinateGetter,
  type Modifier,
  pointerWithin,
  type UniqueIdentifier,
} from '@dnd-kit/core'
import { sortableKeyboardCoordinates } from '@dnd-kit/sortable'
import { zoomOf } from '../../../shell/parts/zoomOf'
import type { DragKind, DropPlace } from './sidebarModel'

/** Pixels. */
const CATEGORY_HEIGHT = 28

type Item = { id: UniqueIdentifier; data: { current?: Record<string, unknown> } }

export const typeOf = (item: Item) => item.data.current?.type as DropPlace['type'] | undefined
export const placeOf = (item: Item): DropPlace => ({ id: String(item.id), type: typeOf(item) ?? 'channel' })

const ofType = (containers: readonly DroppableContainer[], type: DragKind) =>
  containers.filter((container) => typeOf(container) === type)

/** The place of an entry in the list, without the shift that sorting gives it. */
export function placeInList(element: HTMLElement): ClientRect {
  const { left, top, width, height } = element.getBoundingClientRect()
  const { transform } = getComputedStyle(element)
  const shift = transform && transform !== 'none' ? new DOMMatrixReadOnly(transform).m42 * zoomOf(element) : 0
  return { left, top: top - shift, width, height, right: left + width, bottom: top - shift + height }
}

/** Categories are dropped among categories. A channel is dropped on the one under the pointer, else into that group. */
export const sidebarCollision: CollisionDetection = ({ droppableContainers, ...rest }) => {
  const { active, pointerCoordinates } = rest
  // Measured each time: a channel that goes into another group moves everything below it.
  const droppableRects = new Map(
    droppableContainers.flatMap(({ id, node }) => (node.current ? [[id, placeInList(node.current)]] : [])),
  )
  const args = { ...rest, droppableContainers, droppableRects }
  if (typeOf(active) === 'category') {
    return closestCenter({ ...args, droppableContainers: ofType(droppableContainers, 'category') })
  }
  const channels = ofType(droppableContainers, 'channel')
  if (!pointerCoordinates) return closestCenter({ ...args, droppableContainers: channels })

  const others = droppableContainers.filter(({ id }) => id !== active.id)
  const under = pointerWithin({ ...args, droppableContainers: others })
  const rows = under.filter(({ id }) => channels.some((channel) => channel.id === id))
  if (rows.length > 0) return rows
  if (under.length > 0) return under
  return closestCenter({ ...args, droppableContainers: channels.filter(({ id }) => id !== active.id) })
}

/** The usual steps of sorted lists, but only from channel to channel and from category to category. */
export const stepAmongAlike: KeyboardCoordinateGetter = (event, args) => {
  const { active, droppableContainers } = args.context
  const alike = Object.create(droppableContainers, {
    getEnabled: {
      value: () => droppableContainers.getEnabled().filter((entry) => active && typeOf(entry) === typeOf(active)),
    },
    get: { value: (id: UniqueIdentifier) => droppableContainers.get(id) },
  })
  return sortableKeyboardCoordinates(event, { ...args, context: { ...args.context, droppableContainers: alike } })
}

/** Dragging a category collapses all of them, so its heading would be far from the pointer: this moves it there. */
export const bringToPointer: Modifier = ({ active, activatorEvent, draggingNodeRect, transform }) => {
  if (!active || typeOf(active) !== 'category' || !draggingNodeRect || !(activatorEvent instanceof PointerEvent)) {
    return transform
  }
  return { ...transform, y: transform.y + activatorEvent.clientY - draggingNodeRect.top - CATEGORY_HEIGHT / 2 }
}
