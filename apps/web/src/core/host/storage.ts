/** Small values that this browser keeps. */

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value)

/** The stored value, or the fallback when there is none, it cannot be read or it is of another kind than the fallback. */
export function readStoredJson<T>(key: string, fallback: T): T {
  try {
    const text = localStorage.getItem(key)
    if (!text) return fallback
    const value = JSON.parse(text) as T
    return fallback === null || kindOf(value) === kindOf(fallback) ? value : fallback
  } catch {
    return fallback
  }
}

/** Stores a value; without working storage it simply does not last. Gives whether it was stored. */
export function writeStoredJson(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value))
    return true
  } catch {
    // Full or disabled storage: nothing here is worth disturbing the user for.
    return false
  }
}
