/**
 * Nested records, such as a text in two languages, are edited field by field, so that two people who edit one language
 * each do not overwrite each other. For that, a record is flattened, with the paths of its fields as keys.
 */
export type Leaves = Record<string, unknown>

const isRecord = (value: unknown): value is Leaves =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** `shape` decides which records are flattened: two states of one record need the same paths. */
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
