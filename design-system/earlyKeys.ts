import { useEffect, useRef } from 'react'
import { isComposing } from './composing'

/**
 * Handles what is typed between the request for a dialog and its appearance. People type on right after a shortcut, but
 * until the dialog's code is loaded the focus is still in the page, where the text could be sent to everybody.
 */

type TextField = HTMLInputElement | HTMLTextAreaElement

/** After this time nobody expects the dialog any more. */
const PATIENCE_MS = 10_000

/** Cancels each dialog that is still being loaded. */
const waiting = new Set<() => void>()
let isHolding = false
let typed = ''
let focusBefore: Element | null = null
let patience: ReturnType<typeof setTimeout> | undefined

const asTextField = (target: unknown): TextField | null =>
  target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.selectionStart !== null)
    ? target
    : null

function takeBack(): void {
  typed = ''
  for (const dismiss of [...waiting]) dismiss()
}

function onKeyDown(event: KeyboardEvent): void {
  const isAltGraph = event.ctrlKey && event.altKey
  const isShortcut = (event.ctrlKey || event.metaKey) && !isAltGraph
  // Enter with any modifier may send a text of the page. Compositions keep their keys.
  if (isComposing(event) || (isShortcut && event.key !== 'Enter')) return
  if (event.key === 'Escape') takeBack()
  else if (event.key === 'Backspace') typed = typed.slice(0, -1)
  else if (event.key.length === 1) typed += event.key
  event.preventDefault()
  event.stopPropagation()
}

/** Text that reaches a field without a key press, such as pasted text. */
function onBeforeInput(event: InputEvent): void {
  if (!event.cancelable) return
  typed += event.data ?? event.dataTransfer?.getData('text/plain') ?? ''
  event.preventDefault()
}

/** Pressing a field of the page means that the person wants to write there. */
function onMouseDown(event: MouseEvent): void {
  if (asTextField(event.target)) takeBack()
}

function hold(dismiss: () => void): void {
  waiting.add(dismiss)
  if (isHolding) return
  isHolding = true
  typed = ''
  focusBefore = document.activeElement
  patience = setTimeout(takeBack, PATIENCE_MS)
  window.addEventListener('keydown', onKeyDown, true)
  window.addEventListener('beforeinput', onBeforeInput, true)
  window.addEventListener('mousedown', onMouseDown, true)
}

function release(dismiss: () => void): void {
  waiting.delete(dismiss)
  // The dialog may have to load more code, and takes the focus only once all of its effects have run.
  setTimeout(() => {
    if (waiting.size > 0 || !isHolding) return
    isHolding = false
    clearTimeout(patience)
    window.removeEventListener('keydown', onKeyDown, true)
    window.removeEventListener('beforeinput', onBeforeInput, true)
    window.removeEventListener('mousedown', onMouseDown, true)
    const field = asTextField(document.activeElement)
    if (!typed || !field || field === focusBefore) return
    field.setRangeText(typed, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end')
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  })
}

/**
 * While a dialog that the user has opened is loading, typed text is kept for its first field, or dropped if it has
 * none. Escape, or a click into a field of the page, cancels the dialog through `dismiss`.
 */
export function useEarlyKeys(isWaiting: boolean, dismiss: () => void): void {
  const latest = useRef(dismiss)
  latest.current = dismiss
  useEffect(() => {
    if (!isWaiting) return
    const takeThisBack = () => latest.current()
    hold(takeThisBack)
    return () => release(takeThisBack)
  }, [isWaiting])
}
