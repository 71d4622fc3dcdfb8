/** Scrolls an entry into view by moving only its list: the page around the list keeps its place. */
export function showInList(list: HTMLElement | null, entry: Element | null | undefined): void {
  if (!list || !entry) return
  const frame = list.getBoundingClientRect()
  const place = entry.getBoundingClientRect()
  const zoom = frame.height / list.offsetHeight || 1
  const over = Math.min(0, place.top - frame.top) + Math.max(0, place.bottom - frame.bottom)
  if (over !== 0) list.scrollTop += over / zoom
}
