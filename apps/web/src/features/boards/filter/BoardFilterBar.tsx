import type { BoardDetail } from '@kelva/contract/boards'
import { Button, Input, Menu } from '@kelva/ui'
import type { IconName } from '@kelva/ui/icons'
import { memo, useMemo } from 'react'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { type CardFilter, DUE_WINDOWS, EMPTY_CARD_FILTER, isFilterActive } from './cardFilter'
import './filter.css'

interface BoardFilterBarProps {
  detail: BoardDetail
  filter: CardFilter
  onFilter: (filter: CardFilter) => void
  /** Whether the calendar is shown instead of the columns. */
  calendar: boolean
  onToggleCalendar: () => void
}

/** Narrows a board to some of its cards. */
export const BoardFilterBar = memo(function BoardFilterBar({
  detail,
  filter,
  onFilter,
  calendar,
  onToggleCalendar,
}: BoardFilterBarProps) {
  const { t } = useI18nNamespace('boards')
  const change = (part: Partial<CardFilter>) => onFilter({ ...filter, ...part })
  const people = useMemo(() => {
    const assigned = new Set(detail.cards.flatMap(({ assigneeIds }) => assigneeIds))
    return detail.users.filter(({ id }) => assigned.has(id))
  }, [detail])
  const chosenLabel = detail.labels.find(({ id }) => id === filter.label)
  const labelName = (name: string) => name || t('label.unnamed')

  return (
    <div role="toolbar" aria-label={t('filter.label')} className="board-filter">
      <Button
        size="sm"
        icon="profile"
        variant={filter.mine ? 'primary' : 'secondary'}
        aria-pressed={filter.mine}
        onClick={() => change({ mine: !filter.mine })}
      >
        {t('filter.mine')}
      </Button>
      <FilterMenu
        label={t('filter.member')}
        icon="members"
        chosen={people.find(({ id }) => id === filter.assignee)?.displayName}
        items={[
          {
            id: 'any',
            label: t('filter.anyone'),
            checked: filter.assignee === null,
            onSelect: () => change({ assignee: null }),
          },
          ...people.map(({ id, displayName }) => ({
            id: `m-${id}`,
            label: displayName,
            checked: id === filter.assignee,
            onSelect: () => change({ assignee: id }),
          })),
        ]}
      />
      <FilterMenu
        label={t('filter.labelPick')}
        icon="filter"
        chosen={chosenLabel && labelName(chosenLabel.name)}
        items={[
          {
            id: 'any',
            label: t('filter.anyLabel'),
            checked: filter.label === null,
            onSelect: () => change({ label: null }),
          },
          ...detail.labels.map(({ id, name }) => ({
            id: `l-${id}`,
            label: labelName(name),
            checked: id === filter.label,
            onSelect: () => change({ label: id }),
          })),
        ]}
      />
      <FilterMenu
        label={t('filter.dueLabel')}
        icon="clock"
        chosen={filter.due === 'all' ? undefined : t(`filter.due.${filter.due}`)}
        unchosen={t('filter.due.all')}
        items={DUE_WINDOWS.map((due) => ({
          id: due,
          label: t(`filter.due.${due}`),
          checked: due === filter.due,
          onSelect: () => change({ due }),
        }))}
      />
      <Input
        size="sm"
        icon="search"
        aria-label={t('filter.search')}
        placeholder={t('filter.search')}
        fieldClassName="board-filter-search"
        value={filter.q}
        onChange={(event) => change({ q: event.target.value })}
      />
      {isFilterActive(filter) && (
        <Button size="sm" variant="ghost" onClick={() => onFilter(EMPTY_CARD_FILTER)}>
          {t('filter.clear')}
        </Button>
      )}
      <Button
        size="sm"
        icon="calendar"
        variant={calendar ? 'primary' : 'ghost'}
        aria-pressed={calendar}
        className="board-filter-view"
        onClick={onToggleCalendar}
      >
        {t('calendarView')}
      </Button>
    </div>
  )
})

interface FilterMenuProps {
  label: string
  icon: IconName
  /** The chosen value, if it narrows the board. */
  chosen: string | undefined
  unchosen?: string
  items: readonly { id: string; label: string; checked: boolean; onSelect: () => void }[]
}

function FilterMenu({ label, icon, chosen, unchosen = label, items }: FilterMenuProps) {
  return (
    <Menu items={items} label={label}>
      <Button size="sm" icon={icon} variant={chosen === undefined ? 'secondary' : 'primary'}>
        {chosen ?? unchosen}
      </Button>
    </Menu>
  )
}
