import { type Modifier, useDraggable } from '@dnd-kit/core'
import type { BoardCard } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { joinClassNames } from '@kelva/ui'
import type { ComponentPropsWithRef } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { dueStatus } from '../dueStatus'

interface CalendarChipProps {
  card: BoardCard
  onOpen: (cardId: Snowflake) => void
  /** The attributes that make it draggable. */
  handle?: ComponentPropsWithRef<'button'>
}

/** A card as one line of a day. */
export function CalendarChip({ card, onOpen, handle }: CalendarChipProps) {
  const { t } = useI18nNamespace('boards')
  const status = dueStatus(card)
  return (
    <button
      {...handle}
      type="button"
      title={`${card.title} · ${t(`due.${status}`)}`}
      className={joinClassNames('board-day-chip', `is-${status}`, handle?.className)}
      onClick={() => onOpen(card.id)}
    >
      {card.title}
    </button>
  )
}

export function DraggableChip({ card, onOpen }: Omit<CalendarChipProps, 'handle'>) {
  const { setNodeRef, listeners, isDragging } = useDraggable({ id: card.id })
  const handle = { ...listeners, ref: setNodeRef, className: isDragging ? 'is-dragging' : undefined }
  return <CalendarChip card={card} onOpen={onOpen} handle={handle} />
}

/** The copy that follows the pointer. */
export const ChipFace = ({ card }: { card: BoardCard }) => (
  <div className={`board-day-chip is-${dueStatus(card)} is-overlay`}>{card.title}</div>
)

/** Keeps that copy centred under the pointer, wherever the card was grabbed: it lands on the day under the pointer. */
export const underPointer: Modifier = ({ activatorEvent, draggingNodeRect: rect, transform }) => {
  if (!rect || !(activatorEvent instanceof PointerEvent)) return transform
  const { clientX, clientY } = activatorEvent
  return {
    ...transform,
    x: transform.x + clientX - rect.left - rect.width / 2,
    y: transform.y + clientY - rect.top - rect.height / 2,
  }
}
