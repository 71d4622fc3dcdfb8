/**
 * Writes `changes` at once and returns the function that takes them back. Only fields that still hold the written value
 * are put back, so that a failed request does not undo what came later.
 */
export function writeOptimistically<Fields extends object>(
  read: () => Fields | undefined,
  write: (changes: Partial<Fields>) => void,
  changes: Partial<Fields>,
): () => void {
  const before = read()
  if (!before) return () => {}
  const names = Object.keys(changes) as (keyof Fields)[]
  const old = new Map(names.map((name) => [name, before[name]]))
  write(changes)
  return () => {
    const now = read()
    const ours = now ? names.filter((name) => Object.is(now[name], changes[name])) : []
    if (ours.length > 0) write(Object.fromEntries(ours.map((name) => [name, old.get(name)])) as Partial<Fields>)
  }
}
