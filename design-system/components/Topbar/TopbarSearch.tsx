/*
 * A search field that works with or without a caller holding its text: `value` wins when given,
 * and local state serves otherwise. Typing and Escape both go through `change`, while Enter hands
 * over the current text and leaves it in place.
 */
import { type KeyboardEvent, useState } from 'react'
import { isComposing } from '../../composing'
import { joinClassNames } from '../../joinClassNames'
import { Icon } from '../Icon/Icon'
import '../Field/Field.css'
import './Topbar.css'

interface TopbarSearchProps {
  /** The text, when the caller holds it. */
  value?: string
  onChange?: (text: string) => void
  onSubmit?: (text: string) => void
  label: string
}

export function TopbarSearch({ value, onChange, onSubmit, label }: TopbarSearchProps) {
  const [own, setOwn] = useState('')
  const text = value ?? own

  function change(next: string) {
    // An empty string still counts as held by the caller; only undefined lets the field keep its
    // own text.
    if (value === undefined) setOwn(next)
    onChange?.(next)
  }

  function onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    // Enter and Escape during composition belong to the input method, so they must not submit or
    // clear.
    if (isComposing(event)) return
    if (event.key === 'Enter') onSubmit?.(text)
    else if (event.key === 'Escape') {
      change('')
      event.currentTarget.blur()
    }
  }

  return (
    <div className={joinClassNames('qv-input', 'qv-input--sm', 'qv-topbar-search', text && 'has-value')}>
      <Icon name="search" size={16} />
      <input
        type="text"
        role="searchbox"
        enterKeyHint="search"
        placeholder={label}
        aria-label={label}
        value={text}
        onChange={(event) => change(event.target.value)}
        onKeyDown={onKeyDown}
      />
    </div>
  )
}
