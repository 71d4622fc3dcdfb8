/**
 * Records within records, as a text in both languages, are edited field by field, so that of two people who write one
 * language each nobody takes the other's away. For that a record is laid out flat, its fields under their paths.
 */
export type Leaves = Record<string, unknown>

const isRecord = (value: unknown): value is Leaves =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** `shape` says which records are laid out: two states of one record need the same paths. */
export function toLeaves(record: object, shape: object = record, path = ''): Leaves {
  const entries = Object.entries(record).map(([name, value]) => {
    const inner = shape[name as never]
    return isRecord(value) && isRecord(inner) ? toLeaves(value, inner, `${path}${name}.`) : { [path + name]: value }
  })
  return Object.assign({}, ...entries)
}

export function fromLeaves<Value extends object>(leaves: Leaves, shape: Value, path = ''): Value {
  const entries = Object.entries(shape).map(([name, inner]) => [
    name,
    isRecord(inner) ? fromLeaves(leaves, inner, `${path}${name}.`) : leaves[path + name],
  ])
  return Object.fromEntries(entries) as Value
}
