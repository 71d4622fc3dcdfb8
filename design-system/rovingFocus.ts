/** Moves the focus from one item of a list control to another of its siblings. */
export function focusItem(item: Element, index: number): void {
  const target = item.parentElement?.children[index]
  if (target instanceof HTMLElement) target.focus()
}
