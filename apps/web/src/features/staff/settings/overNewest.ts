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

/** The changed fields of a record, over what a colleague has made of it since `base` was read. */
export function fieldsOverNewest<Value extends object>(
  changes: Partial<Value>,
  base: Value,
  newest: Value,
): Partial<Value> {
  const fields = (Object.keys(changes) as (keyof Value)[]).map((name) => {
    const [changed, known, stored]: unknown[] = [changes[name], base[name], newest[name]]
    const areLists = isTexts(changed) && isTexts(known) && isTexts(stored)
    return [name, areLists ? listOverNewest(changed, known, stored) : changed]
  })
  return Object.fromEntries(fields)
}
