/** Which rows of a list are selected. What is selected may leave the list, by a search or because somebody else acts. */
import type { Snowflake } from '@kelva/contract/records'

export type Selection = ReadonlySet<Snowflake>

/** The part of the selection that can be acted on now; the selection itself when that is all of it. */
export function pruneSelection(selection: Selection, selectable: Selection): Selection {
  const kept = [...selection].filter((id) => selectable.has(id))
  return kept.length === selection.size ? selection : new Set(kept)
}

export function toggleSelection(selection: Selection, id: Snowflake, checked = !selection.has(id)): Selection {
  const next = new Set(selection)
  if (checked) next.add(id)
  else next.delete(id)
  return next
}

export function selectionState(selectable: Selection, selection: Selection): 'none' | 'some' | 'all' {
  const count = [...selectable].filter((id) => selection.has(id)).length
  if (count === 0) return 'none'
  return count === selectable.size ? 'all' : 'some'
}

/** Selects all that can be, or none of them when all are selected. */
export function toggleSelectAll(selectable: Selection, selection: Selection): Selection {
  if (selectionState(selectable, selection) !== 'all') return new Set([...selection, ...selectable])
  return new Set([...selection].filter((id) => !selectable.has(id)))
}
