const STOPS = ':is(button, input, textarea, a[href], [tabindex="0"]):not(:disabled, [hidden])'

/** A choice is entered where it stands: whoever presses on there changes nothing. */
const entryOf = (stop: HTMLElement | undefined) =>
  stop?.closest('[role="radiogroup"]')?.querySelector<HTMLElement>('[tabindex="0"]') ?? stop

/**
 * The `ref` of a group whose buttons go with their work, as one that takes away what it stands on. Whoever pressed it by
 * keyboard goes on with what has taken its place, instead of at the top of the page.
 */
export function handOnFocus(group: HTMLElement | null): (() => void) | undefined {
  if (!group) return
  const stops = () => [...group.querySelectorAll<HTMLElement>(STOPS)]
  let focused: HTMLElement | null = null
  let place = 0

  function onFocusIn({ target }: FocusEvent) {
    focused = target as HTMLElement
    place = stops().indexOf(focused)
  }
  function onFocusOut({ target }: FocusEvent) {
    // Some browsers report it for an element that is being removed too, and most for a button that waits for its answer.
    queueMicrotask(() => {
      if (focused === target && focused?.isConnected && !focused.matches(':disabled')) focused = null
    })
  }
  const observer = new MutationObserver(() => {
    if (!focused || focused.isConnected) return
    focused = null
    const next = stops()
      .slice(0, place + 1)
      .at(-1)
    if (document.activeElement === document.body) entryOf(next)?.focus({ preventScroll: true })
  })
  observer.observe(group, { childList: true, subtree: true })
  group.addEventListener('focusin', onFocusIn)
  group.addEventListener('focusout', onFocusOut)
  return () => {
    observer.disconnect()
    group.removeEventListener('focusin', onFocusIn)
    group.removeEventListener('focusout', onFocusOut)
  }
}
