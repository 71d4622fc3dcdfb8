import { useDroppable } from '@dnd-kit/core'
import type { BoardCard } from '@kelva/contract/boards'
import type { Snowflake } from '@kelva/contract/records'
import { joinClassNames, ResponsivePopover } from '@kelva/ui'
import { useMemo } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { CalendarChip, DraggableChip } from './CalendarChip'

export const DAY_PREFIX = 'day:'
const MAX_DAY_CHIPS = 3

interface MonthDayCellProps {
  day: Date
  dayKey: string
  locale: string
  cards?: readonly BoardCard[]
  /** The day belongs to a neighbouring month. */
  outside: boolean
  today: boolean
  canDrag: boolean
  onOpen: (cardId: Snowflake) => void
}

export function MonthDayCell({ day, dayKey, locale, cards = [], outside, today, canDrag, onOpen }: MonthDayCellProps) {
  const { t } = useI18nNamespace('boards')
  const { setNodeRef, isOver } = useDroppable({ id: DAY_PREFIX + dayKey, disabled: !canDrag })
  // Every day is rendered again whenever a card is dragged from one to another.
  const name = useMemo(
    () => day.toLocaleDateString(locale, { weekday: 'long', day: 'numeric', month: 'long' }),
    [day, locale],
  )
  const Chip = canDrag ? DraggableChip : CalendarChip
  const hidden = cards.length - MAX_DAY_CHIPS
  return (
    <td
      ref={setNodeRef}
      data-day={dayKey}
      aria-label={cards.length > 0 ? t('calendar.dayCards', { day: name, count: cards.length }) : name}
      className={joinClassNames('board-day', outside && 'is-outside', today && 'is-today', isOver && 'is-over')}
    >
      <span className="board-day-number">{day.getDate()}</span>
      {cards.slice(0, MAX_DAY_CHIPS).map((card) => (
        <Chip key={card.id} card={card} onOpen={onOpen} />
      ))}
      {hidden > 0 && (
        <ResponsivePopover
          label={name}
          trigger={
            <button type="button" className="board-day-more">
              {t('calendar.more', { count: hidden })}
            </button>
          }
        >
          <div className="board-day-all">
            <div className="qv-t-label">{name}</div>
            {cards.map((card) => (
              <CalendarChip key={card.id} card={card} onOpen={onOpen} />
            ))}
          </div>
        </ResponsivePopover>
      )}
    </td>
  )
}
