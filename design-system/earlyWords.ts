import { useEffect, useLayoutEffect } from 'react'
import { isComposing } from './composing'

/**
 * People write as soon as they have opened a conversation, even while its code is loading. What they type while no
 * field has the focus goes into the field that the page focuses first.
 */
let waitingPages = 0
let typed = ''

const isText = (target: EventTarget | null) =>
  target instanceof HTMLInputElement ||
  target instanceof HTMLTextAreaElement ||
  (target as HTMLElement).isContentEditable

function onKeyDown(event: KeyboardEvent): void {
  const { key, target, ctrlKey, altKey, metaKey } = event
  const isShortcut = metaKey || ctrlKey !== altKey
  if (event.defaultPrevented || isShortcut || isComposing(event) || isText(target)) return
  // Menus are searched by typing.
  if (target instanceof Element && target.closest('[role="menu"], [role="dialog"], [role="listbox"]')) return
  if (key === 'Backspace' && typed) typed = typed.slice(0, -1)
  // A space at the beginning presses the focused button instead.
  else if (key.length === 1 && (key !== ' ' || typed)) typed += key
  else return
  event.preventDefault()
}

function handOver(): void {
  if (waitingPages > 0) return
  window.removeEventListener('keydown', onKeyDown)
  const field = document.activeElement
  if (typed && (field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) {
    field.setRangeText(typed, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end')
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  }
  typed = ''
}

/** For the placeholder of a page that is loading. */
export function useEarlyWords(): void {
  // Effects run a moment after the placeholder shows, and the first letter may come in between.
  useLayoutEffect(() => window.addEventListener('keydown', onKeyDown), [])
  useEffect(() => {
    waitingPages += 1
    window.addEventListener('keydown', onKeyDown)
    return () => {
      waitingPages -= 1
      // The page may have to load more code, and takes the focus only once all of its effects have run.
      setTimeout(handOver)
    }
  }, [])
}
