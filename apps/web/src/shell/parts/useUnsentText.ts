import { useCallback } from 'react'
import { create } from 'zustand'
import { onAccountChange } from '../../core/account/accountReset'

/** Unsent texts of fields that were left, by place. They last as long as the page. */
const useUnsentTexts = create<Readonly<Record<string, string>>>()(() => ({}))
onAccountChange(() => useUnsentTexts.setState({}, true))

/**
 * The text of a field, as `useState('')` would hold it, except that it waits while its writer looks something up on
 * another page. Each place has a text of its own.
 */
export function useUnsentText(place: string) {
  const text = useUnsentTexts((texts) => texts[place] ?? '')
  const setText = useCallback(
    (next: string | ((current: string) => string)) =>
      useUnsentTexts.setState((texts) => {
        const { [place]: current = '', ...others } = texts
        const changed = typeof next === 'string' ? next : next(current)
        return changed ? { ...others, [place]: changed } : others
      }, true),
    [place],
  )
  return [text, setText] as const
}
