import { roleColorVar } from '@kelva/tokens/roleColors'
import { type CSSProperties, type KeyboardEvent, type ReactNode, useEffect, useRef } from 'react'
import { isComposing } from '../../composing'
import type { IconName } from '../../icons'
import { joinClassNames } from '../../joinClassNames'
import { showInList } from '../../showInList'
import type { PersonView } from '../../views'
import { Avatar } from '../Avatar/Avatar'
import { Icon } from '../Icon/Icon'
import { Keycap } from '../Keycap/Keycap'
import './Autocomplete.css'

export interface AutocompleteItem {
  id: string
  title: ReactNode
  description?: ReactNode
  person?: PersonView
  /** Short content in a fixed box, such as an emoji. */
  leading?: ReactNode
  icon?: IconName
  /** A role colour. */
  color?: string | null
  disabled?: boolean
}

/** The element id of an option; the input names the active one as its active descendant. */
export const autocompleteOptionId = (listId: string, index: number): string => `${listId}-opt-${index}`

export interface AutocompleteKeyState {
  count: number
  activeIndex: number
  setActiveIndex: (index: number) => void
  onPick: () => void
  onClose?: () => void
}

/** Called from the input's key handler; true when the list took the key. */
export function handleAutocompleteKeys(
  event: KeyboardEvent,
  { count, activeIndex, setActiveIndex, onPick, onClose }: AutocompleteKeyState,
): boolean {
  // Keys that belong to a text composition choose among its own suggestions; with Alt they are shortcuts.
  if (!count || isComposing(event) || event.altKey) return false
  if (event.key === 'ArrowDown') setActiveIndex((activeIndex + 1) % count)
  else if (event.key === 'ArrowUp') setActiveIndex((activeIndex - 1 + count) % count)
  else if ((event.key === 'Tab' || event.key === 'Enter') && !event.shiftKey) onPick()
  else if (event.key === 'Escape' && onClose) onClose()
  else return false
  event.preventDefault()
  return true
}

export interface AutocompleteProps<T extends AutocompleteItem = AutocompleteItem> {
  id: string
  items: readonly T[]
  activeIndex: number
  onActiveIndexChange?: (index: number) => void
  onSelect?: (item: T, index: number) => void
  /** The accessible name. */
  label?: string
  /** Shown on the active option. */
  hintKeys?: readonly string[]
  /** `command` sets titles in the monospace face; any other value is plain text. */
  variant?: string
  className?: string
}

const TAB = ['Tab']

function leadOf({ person, leading, icon }: AutocompleteItem) {
  if (person) return <Avatar person={person} size={24} status={person.status} decorative />
  if (leading) {
    return (
      <span className="qv-cmd-lead" aria-hidden="true">
        {leading}
      </span>
    )
  }
  return icon && <Icon name={icon} size={18} />
}

/** Suggestions under a text input, which keeps the focus. */
export function Autocomplete<T extends AutocompleteItem>({
  id,
  items,
  activeIndex,
  onActiveIndexChange,
  onSelect,
  label,
  hintKeys = TAB,
  variant = 'command',
  className,
}: AutocompleteProps<T>) {
  const list = useRef<HTMLDivElement>(null)
  useEffect(() => {
    showInList(list.current, list.current?.querySelector(`#${CSS.escape(autocompleteOptionId(id, activeIndex))}`))
  }, [id, activeIndex])

  return (
    <div
      ref={list}
      id={id}
      role="listbox"
      aria-label={label}
      className={joinClassNames('qv-cmds', variant !== 'command' && 'qv-cmds--sans', className)}
    >
      {items.map((item, index) => {
        const isOn = index === activeIndex
        const color = roleColorVar(item.color)
        return (
          // biome-ignore lint/a11y/useFocusableInteractive: the input keeps the focus and names the active option
          <div
            key={item.id}
            id={autocompleteOptionId(id, index)}
            role="option"
            aria-selected={isOn}
            aria-disabled={item.disabled || undefined}
            className={joinClassNames('qv-cmd', isOn && 'is-on', item.disabled && 'is-disabled')}
            style={color ? ({ '--qv-role': color } as CSSProperties) : undefined}
            onMouseDown={(event) => event.preventDefault()}
            onMouseMove={() => !isOn && onActiveIndexChange?.(index)}
            onClick={() => !item.disabled && onSelect?.(item, index)}
          >
            {leadOf(item)}
            <span className="qv-cmd-title qv-truncate">{item.title}</span>
            {item.description && <span className="qv-t-sm qv-c-3 qv-truncate">{item.description}</span>}
            {isOn && <Keycap keys={hintKeys} />}
          </div>
        )
      })}
    </div>
  )
}
