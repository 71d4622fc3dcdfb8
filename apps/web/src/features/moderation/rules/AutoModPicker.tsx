/*
 * Draws a group of checkboxes in which up to `max` items can be selected. The selection belongs to
 * the parent: a click builds a new array of ids for `onChange`, and the marks change once
 * `selected` comes back. Local state holds just the search text and the row that last had the
 * focus. Items pass through `useEntries` and then the search filter, and the arrow keys count
 * positions in that filtered list.
 */
import { foldText } from '@kelva/contract/automodMatcher'
import type { Snowflake } from '@kelva/contract/records'
import { roleColorVar } from '@kelva/tokens/roleColors'
import { Checkbox, Icon, type IconName, Input, joinClassNames } from '@kelva/ui'
import { focusItem } from '@kelva/ui/rovingFocus'
import { type KeyboardEvent, memo, useMemo, useState } from 'react'
import { useSafetyI18n } from '../safety/texts'

/** Shorter lists need no search field. */
const SEARCH_FROM = 7

/**
 * Leaving `color` out draws no dot at all, whereas null draws one in the neutral colour.
 */
export interface PickerItem {
  id: Snowflake
  label: string
  /** The colour of a role; without one it has the neutral colour. */
  color?: string | null
  icon?: IconName
  isIndented?: boolean
  note?: string
}

interface AutoModPickerProps {
  id: string
  legend: string
  help?: string
  items: readonly PickerItem[]
  selected: readonly Snowflake[]
  onChange: (selected: Snowflake[]) => void
  /**
   * Once this many are selected, the other rows are locked, while selected ones can still be
   * removed.
   */
  max: number
  searchLabel: string
  emptyText: string
  /** For selected items that do not exist any more. */
  unknownLabel: string
  error?: string
}

/**
 * Gives the next index for a key from the present and the last one. Moves stop at the ends: with 4
 * as the last index, ArrowDown on 4 stays on 4. Keys not listed here keep their normal effect, so
 * Space and Enter still press the button.
 */
const STEPS: Record<string, (index: number, last: number) => number> = {
  ArrowDown: (index, last) => Math.min(index + 1, last),
  ArrowUp: (index) => Math.max(index - 1, 0),
  Home: () => 0,
  End: (_, last) => last,
}

/** Selects several items of a long list. The list is one stop for the Tab key; the arrow keys move among its rows. */
export const AutoModPicker = memo(function AutoModPicker({
  id,
  legend,
  help,
  items,
  selected,
  onChange,
  max,
  searchLabel,
  emptyText,
  unknownLabel,
  error,
}: AutoModPickerProps) {
  const { t } = useSafetyI18n()
  const [search, setSearch] = useState('')
  const [focusedId, setFocusedId] = useState<Snowflake>()
  const entries = useEntries(items, selected, unknownLabel)
  // Folded like the labels, or `includes` would compare unlike forms. A search of blanks becomes
  // empty and filters nothing.
  const wanted = foldText(search).trim()
  // Counts the entries before filtering; otherwise the field would vanish as soon as a search left
  // fewer than seven rows.
  const hasSearch = entries.length >= SEARCH_FROM
  // The search text outlives its field. When the list shrinks from 7 entries to 6, the field goes
  // away, and without the test of `hasSearch` the old text would go on hiding rows with no means
  // to clear it.
  const shown = hasSearch && wanted ? entries.filter(({ folded }) => folded.includes(wanted)) : entries
  const chosen = new Set(selected)
  const isFull = selected.length >= max
  // One shown row can be reached with Tab. If a search hides the row that last had the focus, the
  // first shown row takes over, since otherwise every row would have -1 and Tab would pass the
  // list by.
  const tabStop = shown.some((entry) => entry.id === focusedId) ? focusedId : shown[0]?.id

  // Locked rows still receive clicks, so the limit is enforced here. Removal is tried first: with
  // `max` 2 and two items chosen, a click on a third does nothing, while a click on a chosen one
  // leaves one.
  function toggle(entryId: Snowflake) {
    if (chosen.has(entryId)) onChange(selected.filter((other) => other !== entryId))
    else if (!isFull) onChange([...selected, entryId])
  }

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    const step = STEPS[event.key]
    if (!step) return
    // Keeps the arrow keys, Home and End from scrolling as well. It comes after the early return,
    // so that other keys are not swallowed.
    event.preventDefault()
    // When the target row receives the focus, its `onFocus` stores the id, and the tab stop
    // follows.
    focusItem(event.currentTarget, step(index, shown.length - 1))
  }

  return (
    <fieldset id={id} className="mod-picker" aria-describedby={`${id}-count`}>
      <legend className="qv-field-label">{legend}</legend>
      {help && <p className="qv-t-caption qv-c-3">{help}</p>}
      {hasSearch && (
        <Input
          type="search"
          size="sm"
          icon="search"
          aria-label={searchLabel}
          placeholder={searchLabel}
          autoComplete="off"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
          // In this field Enter must not save the rule.
          onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
        />
      )}
      {shown.length > 0 ? (
        <div className="mod-picker-list">
          {shown.map((entry, index) => {
            const isOn = chosen.has(entry.id)
            // A locked row is marked with `aria-disabled` and not `disabled`, so it can still be
            // focused and passed with the arrow keys, and it refers to the count as the reason.
            const isLocked = !isOn && isFull
            return (
              <button
                key={entry.id}
                type="button"
                role="checkbox"
                aria-checked={isOn}
                aria-disabled={isLocked || undefined}
                aria-describedby={isLocked ? `${id}-count` : undefined}
                tabIndex={entry.id === tabStop ? 0 : -1}
                className={joinClassNames('mod-picker-item', entry.isIndented && 'is-indented')}
                onClick={() => toggle(entry.id)}
                onFocus={() => setFocusedId(entry.id)}
                onKeyDown={(event) => onKeyDown(event, index)}
              >
                <span className="mod-picker-mark" aria-hidden="true">
                  <Checkbox checked={isOn} disabled={isLocked} />
                </span>
                {entry.icon && <Icon name={entry.icon} size={16} />}
                {entry.color !== undefined && (
                  <span className="mod-dot" style={{ background: roleColorVar(entry.color, 'var(--text-muted)') }} />
                )}
                <span className="mod-picker-label">{entry.label}</span>
                {entry.note && <span className="qv-t-caption qv-c-3">{entry.note}</span>}
              </button>
            )
          })}
        </div>
      ) : (
        <p className="qv-t-sm qv-c-3 mod-picker-empty">{entries.length > 0 ? t('editor.noMatches') : emptyText}</p>
      )}
      <p id={`${id}-count`} className="qv-t-caption qv-c-3">
        {t('editor.selected', { count: selected.length, max })}
      </p>
      {error && (
        <p role="alert" className="mod-error">
          {error}
        </p>
      )}
    </fieldset>
  )
})

/** Deleted items that are still selected come first, to be removed. Labels are folded once, not at each key. */
function useEntries(items: readonly PickerItem[], selected: readonly Snowflake[], unknownLabel: string) {
  // Depends on `items` alone: ticking a row rebuilds the list below without folding the labels
  // again, provided the parent passes the same array.
  const known = useMemo(() => items.map((item) => ({ ...item, folded: foldText(item.label) })), [items])
  return useMemo(() => {
    const ids = new Set(known.map(({ id }) => id))
    // With items 1 and 2 and a selection of 2 and 9, only 9 is gone, and the list becomes 9, 1, 2.
    // Such ids still count towards `max`, so they have to be visible to be taken out.
    const gone = selected.filter((id) => !ids.has(id))
    const icon: IconName = 'warning'
    return [
      ...gone.map((id) => ({ id, label: unknownLabel, icon, folded: foldText(unknownLabel) })),
      ...known,
    ] as (PickerItem & { folded: string })[]
  }, [known, selected, unknownLabel])
}
