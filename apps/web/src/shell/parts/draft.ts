import { useCallback, useMemo, useState } from 'react'

const sameValue = (a: unknown, b: unknown): boolean =>
  a === b || (isObject(a) && isObject(b) && JSON.stringify(a) === JSON.stringify(b))

const isObject = (value: unknown) => typeof value === 'object' && value !== null

/** The fields of an edit that differ from the record. */
export function changedFields<T extends object>(base: T, edits: Partial<T>): Partial<T> {
  const changed = (Object.keys(edits) as (keyof T)[]).filter((key) => !sameValue(edits[key], base[key]))
  return Object.fromEntries(changed.map((key) => [key, edits[key]])) as Partial<T>
}

// ── Fields that several people change at once ─────────────────────────────────────────────────────────────────────────

/** Brings together what two people made of the same value. */
export type Merge<Value> = (before: Value, mine: Value, theirs: Value) => Value

/** For fields that are saved whole but changed in parts; of all others the later save wins. */
export type Merges<T> = { [Key in keyof T]?: Merge<T[Key]> }

/** My list in my order, without what they have taken out and with what they have added. */
export function mergeLists<Item>(before: Item[], mine: Item[], theirs: Item[]): Item[] {
  const isIn = (list: Item[], item: Item) => list.some((other) => sameValue(other, item))
  return [
    ...mine.filter((item) => isIn(theirs, item) || !isIn(before, item)),
    ...theirs.filter((item) => !isIn(before, item) && !isIn(mine, item)),
  ]
}

/** Their bits, except for those that I have changed: they are as I set them. */
export const mergeBits: Merge<number> = (before, mine, theirs) => {
  const changed = before ^ mine
  return (theirs & ~changed) | (mine & changed)
}

/** The same for masks of permissions, which no number can hold. */
export const mergeMasks: Merge<bigint> = (before, mine, theirs) => {
  const changed = before ^ mine
  return (theirs & ~changed) | (mine & changed)
}

interface Pending<T> {
  of?: string
  edits: Partial<T>
  /** The edited fields as the record had them at the time. */
  before: Partial<T>
}

/** The edits as they look on the record of now. */
function mergedEdits<T extends object>({ edits, before }: Pending<T>, base: T, merges: Merges<T>): Partial<T> {
  const merged = { ...edits }
  for (const key of Object.keys(merges) as (keyof T)[]) {
    if (!Object.hasOwn(edits, key) || sameValue(before[key], base[key])) continue
    merged[key] = merges[key]!(before[key] as T[keyof T], edits[key] as T[keyof T], base[key])
  }
  return merged
}

// ── The draft ───────────────────────────────────────────────────────────────────────────────────────────────────────

export interface Draft<T extends object> {
  /** The record with the edits laid over it; absent while the record is. */
  value: T | undefined
  changes: Partial<T>
  dirty: boolean
  update: (edits: Partial<T>) => void
  reset: () => void
  /** After a save: drops the edits that still hold what was sent. */
  settle: (saved: Partial<T>) => void
}

const NO_MERGES = {}

/**
 * An edit buffer over a record of the server. With `recordId`, edits of one record never reach another that takes its
 * place on the screen. `merges` must be the same object at every call.
 */
export function useDraft<T extends object>(
  base: T | null | undefined,
  recordId?: string,
  merges: Merges<T> = NO_MERGES,
): Draft<T> {
  const [pending, setPending] = useState<Pending<T>>({ of: recordId, edits: {}, before: {} })
  const edits = useMemo(
    () => (pending.of !== recordId ? {} : base ? mergedEdits(pending, base, merges) : pending.edits),
    [pending, recordId, base, merges],
  )

  const update = useCallback(
    (more: Partial<T>) =>
      setPending((current) => {
        const known = current.of === recordId ? current : { edits: {}, before: {} }
        const before = Object.fromEntries(Object.keys(more).map((key) => [key, base?.[key as keyof T]]))
        return { of: recordId, edits: { ...known.edits, ...more }, before: { ...known.before, ...before } }
      }),
    [recordId, base],
  )
  const reset = useCallback(() => setPending({ of: recordId, edits: {}, before: {} }), [recordId])
  const settle = useCallback(
    (saved: Partial<T>) =>
      setPending((current) => {
        // A save that ends after the screen has moved on to another record leaves that one's edits alone.
        if (current.of !== recordId) return current
        const now = base ? mergedEdits(current, base, merges) : current.edits
        const isSaved = (key: string) =>
          Object.hasOwn(saved, key) && sameValue(now[key as keyof T], saved[key as keyof T])
        const left = Object.entries(current.edits).filter(([key]) => !isSaved(key))
        return { ...current, edits: Object.fromEntries(left) as Partial<T> }
      }),
    [recordId, base, merges],
  )

  const changes = useMemo(() => (base ? changedFields(base, edits) : {}), [base, edits])
  const value = useMemo(() => (base ? { ...base, ...edits } : undefined), [base, edits])
  return { value, changes, dirty: Object.keys(changes).length > 0, update, reset, settle }
}
