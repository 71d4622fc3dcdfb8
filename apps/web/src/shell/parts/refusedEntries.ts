import { useEffect } from 'react'
import { create } from 'zustand'

/** An entry that its field has refused and still shows, marked red. */
interface RefusedEntry {
  field: () => HTMLElement | null | undefined
  /** Empties the field. */
  drop: () => void
}

const useRefusedStore = create<{ entries: readonly RefusedEntry[] }>()(() => ({ entries: [] }))

/** Reports such an entry to the form on the screen. The arguments must stay the same while the entry is there. */
export function useRefusedEntry(isRefused: boolean, field: RefusedEntry['field'], drop: RefusedEntry['drop']): void {
  useEffect(() => {
    if (!isRefused) return
    const entry = { field, drop }
    useRefusedStore.setState(({ entries }) => ({ entries: [...entries, entry] }))
    return () => useRefusedStore.setState(({ entries }) => ({ entries: entries.filter((one) => one !== entry) }))
  }, [isRefused, field, drop])
}

/** Whether there is such an entry. It counts as an unsaved edit, but the form's data does not contain it. */
export const useHasRefusedEntry = (): boolean => useRefusedStore(({ entries }) => entries.length > 0)

/** Moves the focus to such an entry. True if there is one; the caller must then not save. */
export function leadToRefusedEntry(): boolean {
  const [first] = useRefusedStore.getState().entries
  first?.field()?.focus()
  return first !== undefined
}

export function dropRefusedEntries(): void {
  for (const { drop } of useRefusedStore.getState().entries) drop()
}
