/** Sorting the channel list by dragging, with the pointer or the keyboard. */

import {
  type Announcements,
  DndContext,
  type DragEndEvent,
  type DragMoveEvent,
  type DragOverEvent,
  DragOverlay,
  type DragStartEvent,
  KeyboardSensor,
  PointerSensor,
  type UniqueIdentifier,
  useDroppable,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { SortableContext, useSortable, verticalListSortingStrategy } from '@dnd-kit/sortable'
import type { Snowflake } from '@kelva/contract/records'
import { Icon, joinClassNames, useToast } from '@kelva/ui'
import { type MouseEvent, type ReactNode, type Ref, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { channelIcon } from '../../../core/communities/channelIcons'
import { selectChannelTree } from '../../../core/realtime/channels'
import { useGatewayStore } from '../../../core/realtime/store'
import { useApiErrorText } from '../../../core/server/errorTexts'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { shiftBy } from '../../../shell/parts/zoomOf'
import { saveChannelOrder } from './api'
import type { Slots } from './ChannelTree'
import { bringToPointer, placeInList, placeOf, sidebarCollision, stepAmongAlike, typeOf } from './dragRules'
import {
  type DragKind,
  type DropPlace,
  dragChannelOver,
  dropOn,
  ROOT,
  type SidebarModel,
  sidebarChanges,
} from './sidebarModel'

// New options at each rendering would render all entries again.
const BY_POINTER = { activationConstraint: { distance: 6 } }
const BY_KEYBOARD = {
  coordinateGetter: stepAmongAlike,
  keyboardCodes: { start: ['Space'], cancel: ['Escape'], end: ['Space', 'Enter'] },
}
/** How long a dragged channel must stay over a group to move in. A group that it only passes stays as it is. */
const REST_MS = 200
const MEASURING = { droppable: { measure: placeInList } }
/** The list scrolls only near its last row at either end, as a share of its height: other rows must stay still. */
const AUTO_SCROLL = { threshold: { x: 0, y: 0.08 } }

// ── The parts of the list ───────────────────────────────────────────────────────────────────────────────────────────

export interface EntrySlotProps {
  id: Snowflake
  disabled?: boolean
  /** Renders the entry; its link or button takes the ref, and there the keyboard starts a drag. */
  children: (activator: Ref<HTMLElement> | undefined) => ReactNode
}

function useEntry(id: Snowflake, type: DragKind, disabled: boolean) {
  const { node, setNodeRef, setActivatorNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id,
    disabled: { draggable: disabled, droppable: disabled },
    data: { type },
  })
  return {
    listeners,
    activator: setActivatorNodeRef as (element: HTMLElement | null) => void,
    isDragging,
    props: {
      ref: setNodeRef,
      style: { transition, transform: shiftBy(transform, node.current) },
    },
  }
}

/** Links have a native drag, which would end ours. */
const preventLinkDrag = (event: React.DragEvent) => {
  if (event.target instanceof HTMLAnchorElement) event.preventDefault()
}

function SortableChannelSlot({ id, disabled = false, children }: EntrySlotProps) {
  const { props, listeners, activator, isDragging } = useEntry(id, 'channel', disabled)
  return (
    <div
      className={joinClassNames('csb-item', isDragging && 'is-dragging')}
      data-channel-id={id}
      onDragStart={preventLinkDrag}
      {...props}
      {...listeners}
    >
      {children(activator)}
    </div>
  )
}

export interface CategorySlotProps extends EntrySlotProps {
  /** The channels of the category. */
  rows: ReactNode
}

function SortableCategorySlot({ id, children, rows }: CategorySlotProps) {
  const { props, listeners, activator, isDragging } = useEntry(id, 'category', false)
  return (
    <div className={joinClassNames('csb-cat', isDragging && 'is-dragging')} {...props}>
      <div data-channel-id={id} {...listeners}>
        {children(activator)}
      </div>
      {rows}
    </div>
  )
}

function SortableRoot({ children }: { children: ReactNode }) {
  const { setNodeRef } = useDroppable({ id: ROOT, data: { type: ROOT } })
  return (
    <div ref={setNodeRef} className="csb-root">
      {children}
    </div>
  )
}

function SortableList({ id, items, children }: { id: string; items: readonly Snowflake[]; children: ReactNode }) {
  return (
    <SortableContext id={id} items={items as Snowflake[]} strategy={verticalListSortingStrategy}>
      {children}
    </SortableContext>
  )
}

export const SORTABLE: Slots = {
  Root: SortableRoot,
  List: SortableList,
  Channel: SortableChannelSlot,
  Category: SortableCategorySlot,
}

// ── The drag itself ─────────────────────────────────────────────────────────────────────────────────────────────────

/**
 * During a drag no group gets lower: when a channel leaves one, the next would move under the pointer and take the
 * channel instead of the intended one.
 */
function holdHeights(list: HTMLElement | null, isHeld: boolean) {
  for (const group of list?.querySelectorAll<HTMLElement>('.csb-root, .csb-cat') ?? []) {
    group.style.minHeight = isHeld ? `${group.offsetHeight}px` : ''
  }
}

interface SidebarDrag {
  id: Snowflake
  kind: DragKind
  model: SidebarModel
}

interface SortableSidebarProps {
  communityId: Snowflake
  model: SidebarModel
  /** Renders the list: in its own order, or in the one that the current drag would give. */
  children: (model: SidebarModel, dragged: DragKind | null) => ReactNode
}

export function SortableSidebar({ communityId, model, children }: SortableSidebarProps) {
  const { t } = useI18nNamespace('community')
  const { toast, dismiss } = useToast()
  const errorText = useApiErrorText()
  const [drag, setDrag] = useState<SidebarDrag | null>(null)
  const isClickSuppressed = useRef(false)
  const list = useRef<HTMLDivElement>(null)
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  const sensors = useSensors(useSensor(PointerSensor, BY_POINTER), useSensor(KeyboardSensor, BY_KEYBOARD))

  const announcements = useMemo<Announcements>(() => {
    const nameOf = ({ id }: { id: UniqueIdentifier }) => useGatewayStore.getState().channels[id]?.name ?? ''
    return {
      onDragStart: ({ active }) => t('sidebar.dnd.picked', { name: nameOf(active) }),
      onDragOver: ({ active, over }) =>
        over && over.id !== active.id
          ? t('sidebar.dnd.over', { name: nameOf(active), target: nameOf(over) || t('sidebar.dnd.top') })
          : undefined,
      onDragEnd: ({ active, over }) =>
        t(over ? 'sidebar.dnd.dropped' : 'sidebar.dnd.cancelled', { name: nameOf(active) }),
      onDragCancel: ({ active }) => t('sidebar.dnd.cancelled', { name: nameOf(active) }),
    }
  }, [t])

  function start({ active }: DragStartEvent) {
    setDrag({ id: String(active.id), kind: typeOf(active) === 'category' ? 'category' : 'channel', model })
  }

  function follow({ over }: DragMoveEvent | DragOverEvent) {
    clearTimeout(rest.current)
    if (over && drag?.kind === 'channel') rest.current = setTimeout(() => moveIn(placeOf(over)), REST_MS)
  }

  function moveIn(place: DropPlace) {
    holdHeights(list.current, true)
    setDrag((current) => current && { ...current, model: dragChannelOver(current.model, current.id, place) })
  }

  function stop() {
    clearTimeout(rest.current)
    holdHeights(list.current, false)
    setDrag(null)
  }

  function end({ over }: DragEndEvent) {
    stop()
    // The click that ends a pointer drag belongs to the drag.
    isClickSuppressed.current = true
    setTimeout(() => {
      isClickSuppressed.current = false
    })
    if (drag && over) save(dropOn(drag.model, drag.kind, drag.id, placeOf(over)))
  }

  function save(next: SidebarModel) {
    // Channels that are hidden, or left out by a role preview, have places too.
    const tree = selectChannelTree({ ...useGatewayStore.getState(), rolePreview: null }, communityId)
    const changes = sidebarChanges(next, tree)
    if (changes.length === 0) return
    const toastId = `order-${communityId}`
    dismiss(toastId)
    saveChannelOrder(communityId, changes).catch((error) =>
      toast({ id: toastId, tone: 'error', title: t('sidebar.reorderFailed'), sub: errorText(error) }),
    )
  }

  function swallowClick(event: MouseEvent) {
    if (!isClickSuppressed.current) return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={sidebarCollision}
      measuring={MEASURING}
      autoScroll={AUTO_SCROLL}
      modifiers={[bringToPointer]}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t('sidebar.dnd.instructions') } }}
      onDragStart={start}
      onDragMove={follow}
      onDragOver={follow}
      onDragEnd={end}
      onDragCancel={stop}
    >
      <div ref={list} className="csb-sortable" onClickCapture={swallowClick}>
        {children(drag?.model ?? model, drag?.kind ?? null)}
      </div>
      {/* Outside of the zoomed page, where it stays under the pointer. */}
      {createPortal(<DragOverlay>{drag && <DragPreview id={drag.id} />}</DragOverlay>, document.body)}
    </DndContext>
  )
}

function DragPreview({ id }: { id: Snowflake }) {
  const channel = useGatewayStore((state) => state.channels[id])
  if (!channel) return null
  if (channel.type === 'CATEGORY') {
    return (
      <div className="qv-cat csb-overlay csb-overlay--cat">
        <Icon name="chevron-down" size={12} stroke={2.4} />
        <span className="qv-truncate">{channel.name}</span>
      </div>
    )
  }
  return (
    <div className="qv-chan is-hover csb-overlay">
      <Icon name={channelIcon(channel.type)} size={18} />
      <span className="qv-truncate">{channel.name}</span>
    </div>
  )
}
