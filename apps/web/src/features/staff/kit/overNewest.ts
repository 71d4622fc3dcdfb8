import { ApiError } from '../../../core/server/api'
import { edit, type Merge, type Merges, mergeLists, NO_EDITS, over } from '../../../shell/parts/edits'
import { fromLeaves, type Leaves, toLeaves } from './leaves'

const isTexts = (value: unknown) => Array.isArray(value) && value.every((entry) => typeof entry === 'string')

/** Of lists of texts single entries are added and taken out, whatever others do with the rest. */
export const listMerges = (leaves: Leaves): Merges<Leaves> =>
  Object.fromEntries(
    Object.keys(leaves)
      .filter((name) => isTexts(leaves[name]))
      .map((name) => [name, mergeLists as Merge<unknown>]),
  )

/**
 * The newest state of a record with what somebody has `changed` of its older `base` laid over it, and whether that takes back
 * what a colleague has changed meanwhile. Nobody shall do so unseen: reject with `changedToo`, and show the newest.
 */
export function overNewest<Value extends object>(changed: Value, base: Value, newest: Value) {
  const before = toLeaves(base)
  const merges = listMerges(before)
  const edits = edit(NO_EDITS, before, toLeaves(changed, base), merges)
  const { value, overtaken } = over(edits, toLeaves(newest, base), merges)
  return { value: { ...newest, ...fromLeaves(value, base) }, isContested: Object.keys(overtaken).length > 0 }
}

/** Whoever saves again after this has decided. */
export const changedToo = () => new ApiError(409, 'CONFLICT', '', { reason: 'CHANGED_TOO' })
