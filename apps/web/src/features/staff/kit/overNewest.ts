type Texts = readonly string[]

const isTexts = (value: unknown): value is Texts =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'string')

/** Single entries were added and taken out: what a colleague has done with others stays. */
function listOverNewest(changed: Texts, base: Texts, newest: Texts): Texts {
  // Without news the list holds as it stands, for its order may have been changed too.
  if (base.length === newest.length && base.every((entry, index) => entry === newest[index])) return changed
  const kept = newest.filter((entry) => changed.includes(entry) || !base.includes(entry))
  return [...kept, ...changed.filter((entry) => !base.includes(entry) && !newest.includes(entry))]
}

type Fields = Record<string, unknown>

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Records within a record, as a text in both languages, are changed field by field too. */
function partOverNewest(changed: unknown, base: unknown, newest: unknown): unknown {
  if (isTexts(changed) && isTexts(base) && isTexts(newest)) return listOverNewest(changed, base, newest)
  if (!isRecord(changed) || !isRecord(base) || !isRecord(newest)) return changed
  const changes = Object.entries(changed).filter(([name, value]) => value !== base[name])
  return { ...newest, ...Object.fromEntries(changes) }
}

/** The changed fields of a record, over what a colleague has made of it since `base` was read. */
export function fieldsOverNewest<Value extends object>(
  changes: Partial<Value>,
  base: Value,
  newest: Value,
): Partial<Value> {
  const names = Object.keys(changes) as (keyof Value)[]
  return Object.fromEntries(
    names.map((name) => [name, partOverNewest(changes[name], base[name], newest[name])]),
  ) as Partial<Value>
}
