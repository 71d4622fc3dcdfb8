import type { KeyboardEvent, ReactNode } from 'react'
import { useChosenInSight } from '../../chosenInSight'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { focusItem } from '../../rovingFocus'
import { Count } from '../Count/Count'
import { Icon } from '../Icon/Icon'
import './Tabs.css'

export interface TabItem<T extends string = string> {
  value: T
  label: ReactNode
  icon?: IconName
  count?: number
  /** Whether the count has the neutral look. By default it has, until its tab is chosen. */
  quietCount?: boolean
}

export interface TabsProps<T extends string = string> {
  /** A plain string is both value and label. */
  items: readonly (T | TabItem<T>)[]
  value: T
  onValueChange?: (value: T) => void
  variant?: 'default' | 'underline'
  /** The accessible name of the list. */
  label?: string
  /** Names the tabs `<prefix>-tab-<value>` and the caller's panels `<prefix>-panel-<value>`. */
  idPrefix?: string
}

export function Tabs<T extends string>({ items, value, onValueChange, variant, label, idPrefix }: TabsProps<T>) {
  const tabs = items.map((item): TabItem<T> => (typeof item === 'string' ? { value: item, label: item } : item))
  const row = useChosenInSight(value)

  function onKeyDown(event: KeyboardEvent<HTMLElement>, index: number) {
    if (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft') return
    event.preventDefault()
    const next = (index + (event.key === 'ArrowRight' ? 1 : -1) + tabs.length) % tabs.length
    onValueChange?.(tabs[next]!.value)
    focusItem(event.currentTarget, next)
  }

  return (
    <div
      ref={row}
      role="tablist"
      aria-label={label}
      className={joinClassNames('qv-tabs', variant === 'underline' && 'qv-tabs--underline')}
    >
      {tabs.map((tab, index) => {
        const isOn = tab.value === value
        return (
          <button
            key={tab.value}
            type="button"
            role="tab"
            aria-selected={isOn}
            {...(idPrefix && { id: `${idPrefix}-tab-${tab.value}`, 'aria-controls': `${idPrefix}-panel-${tab.value}` })}
            tabIndex={isOn ? 0 : -1}
            className={joinClassNames('qv-tab', isOn && 'is-on')}
            onClick={(event) => {
              onValueChange?.(tab.value)
              // In a list that scrolls, the chosen tab may be partly hidden. Test browsers have no such function.
              event.currentTarget.scrollIntoView?.({ block: 'nearest', inline: 'center' })
            }}
            onKeyDown={(event) => onKeyDown(event, index)}
          >
            {tab.icon && <Icon name={tab.icon} size={16} />}
            {tab.label} {Boolean(tab.count) && <Count quiet={tab.quietCount ?? !isOn}>{tab.count}</Count>}
          </button>
        )
      })}
    </div>
  )
}
