import { useEffect } from 'react'
import { create } from 'zustand'

/** An entry that its field could not take and that still stands there, red. */
interface RefusedEntry {
  field: () => HTMLElement | null | undefined
  /** Empties the field. */
  drop: () => void
}

const useRefusedStore = create<{ entries: readonly RefusedEntry[] }>()(() => ({ entries: [] }))

/** Tells the form on the screen of such an entry. What it is given must stay the same while the entry stands. */
export function useRefusedEntry(isRefused: boolean, field: RefusedEntry['field'], drop: RefusedEntry['drop']): void {
  useEffect(() => {
    if (!isRefused) return
    const entry = { field, drop }
    useRefusedStore.setState(({ entries }) => ({ entries: [...entries, entry] }))
    return () => useRefusedStore.setState(({ entries }) => ({ entries: entries.filter((one) => one !== entry) }))
  }, [isRefused, field, drop])
}

/** Such an entry is an edit that nothing else tells of. */
export const useHasRefusedEntry = (): boolean => useRefusedStore(({ entries }) => entries.length > 0)

/** True when there is one, to which the focus goes; the caller must then not save, as if all were well. */
export function leadToRefusedEntry(): boolean {
  const [first] = useRefusedStore.getState().entries
  first?.field()?.focus()
  return first !== undefined
}

export function dropRefusedEntries(): void {
  for (const { drop } of useRefusedStore.getState().entries) drop()
}
