import { useCallback, useMemo, useState } from 'react'

const sameValue = (a: unknown, b: unknown): boolean =>
  a === b || (isObject(a) && isObject(b) && JSON.stringify(a) === JSON.stringify(b))

const isObject = (value: unknown) => typeof value === 'object' && value !== null

/** The fields of an edit that differ from the record. */
export function changedFields<T extends object>(base: T, edits: Partial<T>): Partial<T> {
  const changed = (Object.keys(edits) as (keyof T)[]).filter((key) => !sameValue(edits[key], base[key]))
  return Object.fromEntries(changed.map((key) => [key, edits[key]])) as Partial<T>
}

/** What remains of the edits once some values have been saved: whatever was changed again in the meantime. */
export function editsAfterSave<T extends object>(edits: Partial<T>, saved: Partial<T>): Partial<T> {
  const left = (Object.keys(edits) as (keyof T)[]).filter(
    (key) => !(Object.hasOwn(saved, key) && sameValue(edits[key], saved[key])),
  )
  return Object.fromEntries(left.map((key) => [key, edits[key]])) as Partial<T>
}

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

/**
 * An edit buffer over a record of the server. With `recordId`, edits of one record never reach another that takes its
 * place on the screen.
 */
export function useDraft<T extends object>(base: T | null | undefined, recordId?: string): Draft<T> {
  const [pending, setPending] = useState<{ of?: string; edits: Partial<T> }>({ of: recordId, edits: {} })
  const edits = useMemo(() => (pending.of === recordId ? pending.edits : {}), [pending, recordId])

  const change = useCallback(
    (next: (edits: Partial<T>) => Partial<T>) =>
      setPending((current) => ({ of: recordId, edits: next(current.of === recordId ? current.edits : {}) })),
    [recordId],
  )
  const update = useCallback((more: Partial<T>) => change((current) => ({ ...current, ...more })), [change])
  const reset = useCallback(() => change(() => ({})), [change])
  const settle = useCallback(
    (saved: Partial<T>) =>
      // A save that ends after the screen has moved on to another record leaves that one's edits alone.
      setPending((current) =>
        current.of === recordId ? { of: recordId, edits: editsAfterSave(current.edits, saved) } : current,
      ),
    [recordId],
  )

  const changes = useMemo(() => (base ? changedFields(base, edits) : {}), [base, edits])
  const value = useMemo(() => (base ? { ...base, ...edits } : undefined), [base, edits])
  return { value, changes, dirty: Object.keys(changes).length > 0, update, reset, settle }
}
