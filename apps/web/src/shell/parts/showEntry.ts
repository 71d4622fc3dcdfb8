import { zoomOf } from './zoomOf'

/** What is below an entry comes into sight with it. In low windows, the user's panel covers as much of the sidebar. */
const BELOW_PX = 72

/** Brings an entry of the sidebar into sight by moving only what scrolls it, not a closed drawer around it. */
export function showEntry(entry: Element | null | undefined): void {
  let list = entry?.parentElement
  while (list && !/auto|scroll/.test(getComputedStyle(list).overflowY)) list = list.parentElement
  if (!entry || !list) return
  const [own, room] = [entry.getBoundingClientRect(), list.getBoundingClientRect()]
  if (own.top >= room.top && own.bottom + BELOW_PX <= room.bottom) return
  list.scrollTop += (own.top - room.top - (room.height - own.height) / 2) / zoomOf(list)
}
