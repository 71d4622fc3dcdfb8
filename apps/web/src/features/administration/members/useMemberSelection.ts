import type { Member, Snowflake } from '@kelva/contract/records'
import { useCallback, useMemo, useState } from 'react'
import { pruneSelection, type Selection, selectionState, toggleSelectAll, toggleSelection } from './selection'
import type { MemberRights } from './useMemberRights'

const NOBODY: Selection = new Set()

export interface MemberSelection {
  selectable: Selection
  selected: Selection
  state: ReturnType<typeof selectionState>
  toggle: (id: Snowflake, checked: boolean) => void
  toggleAll: () => void
  clear: () => void
}

/**
 * The selected members. Members that disappear because of a search are selected again when they come back, unless the
 * selection was changed in between.
 */
export function useMemberSelection(members: readonly Member[], { mayAct, outranks }: MemberRights): MemberSelection {
  const [stored, setStored] = useState(NOBODY)
  const ids = mayAct ? members.filter(outranks).map(({ user }) => user.id) : []
  const key = ids.join()
  // Kept as it is while the same members can be selected, so that an event about one of them redraws one row.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key represents the list
  const selectable = useMemo<Selection>(() => new Set(ids), [key])
  const selected = useMemo(() => pruneSelection(stored, selectable), [stored, selectable])
  return {
    selectable,
    selected,
    state: selectionState(selectable, selected),
    toggle: useCallback(
      (id, checked) => setStored((latest) => toggleSelection(pruneSelection(latest, selectable), id, checked)),
      [selectable],
    ),
    toggleAll: () => setStored(toggleSelectAll(selectable, selected)),
    clear: () => setStored(NOBODY),
  }
}
