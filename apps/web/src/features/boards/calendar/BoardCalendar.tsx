import { DndContext, type DragEndEvent, DragOverlay, PointerSensor, useSensor, useSensors } from '@dnd-kit/core'
import { type BoardCard, type BoardDetail, compareCardPosition } from '@kelva/contract/boards'
import type { IsoTime, Snowflake } from '@kelva/contract/records'
import { Button, IconButton, useCoarsePointer } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { memo, useMemo, useState } from 'react'
import { createPortal } from 'react-dom'
import { weekdayNames } from '../../../core/events/months'
import { useGatewayStore } from '../../../core/realtime/store'
import { formatMonthYear } from '../../../core/texts/format'
import { useI18nNamespace, useLanguage } from '../../../core/texts/i18n'
import { cardApi } from '../api'
import { byId } from '../byId'
import { writeCard } from '../cachedCards'
import { type CardFilter, cardMatchesFilter } from '../filter/cardFilter'
import { cardsByDay, dayKey, dayKeyOf, monthWeeks, moveDueToDay, parseDayKey, shiftMonth } from '../schedule'
import type { ChangeEagerly } from '../useEagerBoard'
import { ChipFace, underPointer } from './CalendarChip'
import { DAY_PREFIX, MonthDayCell } from './MonthDayCell'
import { NO_DATE, UndatedColumn } from './UndatedColumn'
import './calendar.css'

/** A shorter way is a click. A constant, since a new object would render every day again. */
const BY_POINTER = { activationConstraint: { distance: 5 } }

const MODIFIERS = [underPointer]

interface BoardCalendarProps {
  detail: BoardDetail
  filter: CardFilter
  onOpen: (cardId: Snowflake) => void
  changeEagerly: ChangeEagerly
}

/** A board's cards on the days on which they are due. */
export const BoardCalendar = memo(function BoardCalendar({
  detail,
  filter,
  onOpen,
  changeEagerly,
}: BoardCalendarProps) {
  const { t } = useI18nNamespace('boards')
  const language = useLanguage()
  const locale = language === 'en' ? 'en-GB' : 'tr-TR'
  const me = useGatewayStore((state) => state.me?.id)
  const isTouchFirst = useCoarsePointer()
  const canDrag = detail.board.canEdit && !isTouchFirst
  const { shown, isCurrent, step, reset } = useShownMonth()

  const visible = useMemo(
    () => detail.cards.filter((card) => cardMatchesFilter(card, filter, me)),
    [detail.cards, filter, me],
  )
  const byDay = useMemo(() => cardsByDay(visible), [visible])
  const undated = useMemo(() => visible.filter(({ dueAt }) => !dueAt).sort(compareCardPosition), [visible])
  const users = useMemo(() => byId(detail.users), [detail.users])
  const labels = useMemo(() => byId(detail.labels), [detail.labels])
  const weeks = useMemo(() => monthWeeks(shown.year, shown.month), [shown])

  const { dragged, setDraggedId, drop } = useDueDrag(detail, changeEagerly)
  const sensors = useSensors(useSensor(PointerSensor, BY_POINTER))

  const month = formatMonthYear(new Date(shown.year, shown.month), language)
  const today = dayKey(new Date())
  return (
    <DndContext
      sensors={sensors}
      modifiers={MODIFIERS}
      onDragStart={({ active }) => setDraggedId(String(active.id))}
      onDragEnd={(event) => void drop(event)}
      onDragCancel={() => setDraggedId(null)}
    >
      <div className="board-calendar">
        <section className="board-month" aria-label={t('calendar.label', { month })}>
          <div className="board-month-head">
            <h2 className="qv-t-h3">{month}</h2>
            <IconButton size="sm" icon="back" label={t('calendar.prev')} onClick={() => step(-1)} />
            <Button size="sm" variant={isCurrent ? 'secondary' : 'ghost'} onClick={reset}>
              {t('calendar.today')}
            </Button>
            <IconButton size="sm" icon="forward" label={t('calendar.next')} onClick={() => step(1)} />
          </div>
          <table className="board-month-grid" aria-label={month}>
            <thead>
              <tr>
                {weekdayNames(language).map((name) => (
                  <th key={name} scope="col" className="qv-t-caption qv-c-3">
                    {name}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {weeks.map((week) => (
                <tr key={dayKey(week[0]!)}>
                  {week.map((day) => {
                    const key = dayKey(day)
                    return (
                      <MonthDayCell
                        key={key}
                        day={day}
                        dayKey={key}
                        locale={locale}
                        cards={byDay.get(key)}
                        outside={day.getMonth() !== shown.month}
                        today={key === today}
                        canDrag={canDrag}
                        onOpen={onOpen}
                      />
                    )
                  })}
                </tr>
              ))}
            </tbody>
          </table>
        </section>
        <UndatedColumn cards={undated} users={users} labels={labels} canDrag={canDrag} onOpen={onOpen} />
      </div>
      {createPortal(
        <DragOverlay dropAnimation={null}>{dragged && <ChipFace card={dragged} />}</DragOverlay>,
        document.body,
      )}
    </DndContext>
  )
})

function useShownMonth() {
  const now = new Date()
  const current = { year: now.getFullYear(), month: now.getMonth() }
  const [shown, setShown] = useState(current)
  return {
    shown,
    isCurrent: shown.year === current.year && shown.month === current.month,
    step: (months: number) => setShown(shiftMonth(shown, months)),
    reset: () => setShown(current),
  }
}

/** The new due time of a card that is dropped; undefined when it stays as it is. */
export function dueAfterDrop({ dueAt }: Pick<BoardCard, 'dueAt'>, dropId: string): IsoTime | null | undefined {
  if (dropId === NO_DATE) return dueAt ? null : undefined
  const key = dropId.slice(DAY_PREFIX.length)
  return dueAt && dayKeyOf(dueAt) === key ? undefined : moveDueToDay(dueAt, parseDayKey(key))
}

function useDueDrag({ cards }: BoardDetail, changeEagerly: ChangeEagerly) {
  const queryClient = useQueryClient()
  const [draggedId, setDraggedId] = useState<Snowflake | null>(null)

  async function drop({ active, over }: DragEndEvent) {
    setDraggedId(null)
    const card = cards.find(({ id }) => id === active.id)
    const dueAt = card && over ? dueAfterDrop(card, String(over.id)) : undefined
    if (!card || dueAt === undefined) return
    const saved = await changeEagerly(
      (detail) => ({ ...detail, cards: detail.cards.map((one) => (one.id === card.id ? { ...one, dueAt } : one)) }),
      () => cardApi.patch(card, { dueAt }),
      'calendar.moveFailed',
    )
    if (saved) void writeCard(queryClient, saved)
  }
  return { dragged: draggedId && cards.find(({ id }) => id === draggedId), setDraggedId, drop }
}
