/**
 * Writes `changes` at once and returns the function that undoes them. Only fields that still have the written values
 * are reset, so that a failed request does not undo newer changes.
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
  // Where the record is cached, its lists and objects are copies of what was given.
  const written = read()
  return () => {
    const now = read()
    const ours = now && written ? names.filter((name) => Object.is(now[name], written[name])) : []
    if (ours.length > 0) write(Object.fromEntries(ours.map((name) => [name, old.get(name)])) as Partial<Fields>)
  }
}
