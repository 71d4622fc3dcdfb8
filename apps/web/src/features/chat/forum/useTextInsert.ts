import { type RefObject, useLayoutEffect, useRef } from 'react'

/** Replaces a text area's selection by a text, and moves the caret behind it. The caller holds the value. */
export function useTextInsert(
  area: RefObject<HTMLTextAreaElement | null>,
  value: string,
  maxLength: number,
  change: (value: string) => void,
): (text: string) => void {
  const caret = useRef<number | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caret belongs to the value that is shown now
  useLayoutEffect(() => {
    if (caret.current !== null) area.current?.setSelectionRange(caret.current, caret.current)
    caret.current = null
  }, [area, value])

  return (text) => {
    const { selectionStart: start, selectionEnd: end } = area.current ?? {
      selectionStart: value.length,
      selectionEnd: value.length,
    }
    const next = value.slice(0, start) + text + value.slice(end)
    if (next.length > maxLength) return
    caret.current = start + text.length
    change(next)
  }
}
