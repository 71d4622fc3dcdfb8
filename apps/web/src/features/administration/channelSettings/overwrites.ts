/** The overwrites of a channel for single roles and members, while they are being edited. */
import { type ResolvedOverwrite, resolveOverwrite } from '@kelva/contract/permissions'
import type { Channel, PermissionOverwrite, Snowflake } from '@kelva/contract/records'
import type { Merge } from '../../../shell/parts/edits'

export interface EditableOverwrite extends Pick<ResolvedOverwrite, 'allow' | 'deny'> {
  type: PermissionOverwrite['type']
}

export type Overwrites = ReadonlyMap<Snowflake, EditableOverwrite>

/** By target, in the order of the channel. */
export const byTarget = (overwrites: readonly PermissionOverwrite[]): Map<Snowflake, EditableOverwrite> =>
  new Map(
    overwrites
      .map(resolveOverwrite)
      .map(({ targetId, targetType, allow, deny }) => [targetId, { type: targetType, allow, deny }]),
  )

const changesSomething = ({ allow, deny }: Pick<EditableOverwrite, 'allow' | 'deny'>) => allow !== 0n || deny !== 0n

/** An overwrite that neither allows nor denies anything counts as absent. */
export const overwritesById = ({ overwrites }: Pick<Channel, 'overwrites'>): Overwrites =>
  new Map([...byTarget(overwrites)].filter(([, overwrite]) => changesSomething(overwrite)))

/** The stored form of overwrites, and the edited one. */
export const toRecords = (overwrites: Overwrites): PermissionOverwrite[] =>
  [...overwrites].map(([id, { type, allow, deny }]) => ({ id, type, allow: String(allow), deny: String(deny) }))

// ── Edits ───────────────────────────────────────────────────────────────────────────────────────────────────────────

const NOTHING = { allow: 0n, deny: 0n }

/**
 * The overwrites after one was set, or with null taken away. People are added to a closed channel so that they come in:
 * who is new in the list is allowed what @everyone lacks of `entry`, also if @everyone is kept out only afterwards.
 */
export function withEdit(
  stored: Overwrites,
  current: Overwrites,
  [targetId, next]: readonly [Snowflake, EditableOverwrite | null],
  everyone: { id: Snowflake; permissions: bigint },
  entry: bigint,
): Overwrites {
  const all = new Map(current)
  if (next) all.set(targetId, next)
  else all.delete(targetId)
  const closedIn = (overwrites: Overwrites) => {
    const { allow, deny } = overwrites.get(everyone.id) ?? NOTHING
    return entry & ~((everyone.permissions & ~deny) | allow)
  }
  const closed = closedIn(all)
  const newlyClosed = closed & ~closedIn(current)
  for (const [id, { type, allow, deny }] of all) {
    if (id === everyone.id || changesSomething({ allow, deny })) continue
    if (!current.has(id)) all.set(id, { type, allow: closed, deny })
    else if (!stored.has(id)) all.set(id, { type, allow: newlyClosed, deny })
  }
  return all
}

/** Flags that I have changed stay as I set them; all others are as the others have them, also of the same target. */
export const mergeOverwrites: Merge<PermissionOverwrite[]> = (beforeList, mineList, theirList) => {
  const [before, mine, theirs] = [byTarget(beforeList), byTarget(mineList), byTarget(theirList)]
  const merged = new Map(theirs)
  for (const id of before.keys()) if (!mine.has(id)) merged.delete(id)
  for (const [id, { type, allow, deny }] of mine) {
    const was = before.get(id)
    const touched = (allow ^ (was ?? NOTHING).allow) | (deny ^ (was ?? NOTHING).deny)
    if (was && touched === 0n) continue
    const now = theirs.get(id) ?? NOTHING
    merged.set(id, {
      type,
      allow: (now.allow & ~touched) | (allow & touched),
      deny: (now.deny & ~touched) | (deny & touched),
    })
  }
  return toRecords(merged)
}

// ── Saving ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type OverwriteRequest =
  | { targetId: Snowflake; method: 'PUT'; body: Omit<PermissionOverwrite, 'id'> }
  | { targetId: Snowflake; method: 'DELETE' }

/** One request for each target whose overwrite differs from the wanted one. */
export function overwriteRequests(stored: Overwrites, wanted: Overwrites): OverwriteRequest[] {
  return [...new Map([...stored, ...wanted]).keys()].flatMap((targetId): OverwriteRequest[] => {
    const is = stored.get(targetId)
    const next = wanted.get(targetId)
    if (!next || !changesSomething(next)) return is ? [{ targetId, method: 'DELETE' }] : []
    const { type, allow, deny } = next
    if (is?.allow === allow && is.deny === deny) return []
    return [{ targetId, method: 'PUT', body: { type, allow: String(allow), deny: String(deny) } }]
  })
}

/**
 * Orders the requests so that nobody loses for a moment what they are to keep, since people who lose access to the
 * channel are led out of it: granting comes before denying. If the user's own rights depend on the overwrites, denying
 * @everyone comes last, since a lost right cannot be granted any more.
 */
export function givingFirst(
  requests: readonly OverwriteRequest[],
  base: Overwrites,
  everyoneId: Snowflake,
  isAdmin: boolean,
): OverwriteRequest[] {
  const rank = (request: OverwriteRequest) => {
    if (request.method === 'DELETE') return 1
    const { allow, deny } = base.get(request.targetId) ?? NOTHING
    const [nextAllow, nextDeny] = [BigInt(request.body.allow), BigInt(request.body.deny)]
    if (request.targetId !== everyoneId) return (nextAllow & ~allow) | (deny & ~nextDeny) ? 0 : 1
    const takes = (allow & ~nextAllow) | (nextDeny & ~deny)
    return !takes ? 0 : isAdmin ? 1 : 2
  }
  return requests.toSorted((a, b) => rank(a) - rank(b))
}
