import { focusItem } from '@kelva/ui/rovingFocus'
import type { ComponentPropsWithRef, KeyboardEvent } from 'react'

const STEPS: Partial<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/**
 * What makes a button one of several choices: one stop for the Tab key, and the arrows choose. The buttons have to be
 * the only children of their group.
 */
export function radioItemProps<Value>(
  values: readonly Value[],
  value: Value,
  chosen: Value | undefined,
  onChoose: (value: Value) => void,
): ComponentPropsWithRef<'button'> {
  const isOn = value === chosen
  const index = values.indexOf(value)
  const takesTab = chosen !== undefined && values.includes(chosen) ? isOn : index === 0
  return {
    type: 'button',
    role: 'radio',
    'aria-checked': isOn,
    tabIndex: takesTab ? 0 : -1,
    onClick: () => onChoose(value),
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      const step = STEPS[event.key]
      if (!step) return
      event.preventDefault()
      const next = (index + step + values.length) % values.length
      onChoose(values[next] as Value)
      focusItem(event.currentTarget, next)
    },
  }
}
