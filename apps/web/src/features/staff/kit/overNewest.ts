import { ApiError } from '../../../core/server/api'
import { edit, type Merge, type Merges, mergeLists, NO_EDITS, over } from '../../../shell/parts/edits'
import { fromLeaves, type Leaves, toLeaves } from './leaves'

const isTexts = (value: unknown) => Array.isArray(value) && value.every((entry) => typeof entry === 'string')

/** In lists of texts, single entries are added and removed, whatever others do with the rest. */
export const listMerges = (leaves: Leaves): Merges<Leaves> =>
  Object.fromEntries(
    Object.keys(leaves)
      .filter((name) => isTexts(leaves[name]))
      .map((name) => [name, mergeLists as Merge<unknown>]),
  )

/**
 * The `newest` state with the changes from `base` to `changed` applied to it, and whether they overwrite a colleague's
 * newer change. The user must see that first: reject with `changedToo`, and show the newest state.
 */
export function overNewest<Value extends object>(changed: Value, base: Value, newest: Value) {
  const before = toLeaves(base)
  const merges = listMerges(before)
  const edits = edit(NO_EDITS, before, toLeaves(changed, base), merges)
  const { value, overtaken } = over(edits, toLeaves(newest, base), merges)
  return { value: { ...newest, ...fromLeaves(value, base) }, isContested: Object.keys(overtaken).length > 0 }
}

/** A second save after this error is a decision, and goes ahead. */
export const changedToo = () => new ApiError(409, 'CONFLICT', '', { reason: 'CHANGED_TOO' })
