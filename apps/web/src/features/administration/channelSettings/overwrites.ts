/** What a channel allows and denies single roles and members, while it is being edited. */
import { type ResolvedOverwrite, resolveOverwrite } from '../../../core/domain/permissions'
import type { Channel, PermissionOverwrite, Snowflake } from '../../../core/records'

export interface EditableOverwrite extends Pick<ResolvedOverwrite, 'allow' | 'deny'> {
  type: PermissionOverwrite['type']
}

export type Overwrites = ReadonlyMap<Snowflake, EditableOverwrite>

/** By target, in the order of the channel. What neither allows nor denies anything counts as absent. */
export function overwritesById({ overwrites }: Pick<Channel, 'overwrites'>): Overwrites {
  return new Map(
    overwrites
      .map(resolveOverwrite)
      .filter(({ allow, deny }) => allow !== 0n || deny !== 0n)
      .map(({ targetId, targetType, allow, deny }) => [targetId, { type: targetType, allow, deny }]),
  )
}

// ── Edits ───────────────────────────────────────────────────────────────────────────────────────────────────────────

/** An overwrite of which the user has set some flags. The others follow the channel, where others may change them. */
interface OverwriteEdit extends EditableOverwrite {
  touched: bigint
}

/** In the order in which targets were first edited; null takes the whole overwrite away. */
export type OverwriteEdits = ReadonlyMap<Snowflake, OverwriteEdit | null>

const NOTHING = { allow: 0n, deny: 0n }

export function editOverwrite(
  base: Overwrites,
  edits: OverwriteEdits,
  targetId: Snowflake,
  next: EditableOverwrite | null,
): OverwriteEdits {
  const { allow, deny } = base.get(targetId) ?? NOTHING
  const touched = next && (allow ^ next.allow) | (deny ^ next.deny)
  return new Map(edits).set(targetId, next && { ...next, touched: touched! })
}

/** The channel's overwrites with the edits laid over them. */
export function withEdits(base: Overwrites, edits: OverwriteEdits): Map<Snowflake, EditableOverwrite | null> {
  const all = new Map<Snowflake, EditableOverwrite | null>(base)
  for (const [targetId, edit] of edits) {
    const { allow, deny } = base.get(targetId) ?? NOTHING
    all.set(
      targetId,
      edit && {
        type: edit.type,
        allow: (allow & ~edit.touched) | (edit.allow & edit.touched),
        deny: (deny & ~edit.touched) | (edit.deny & edit.touched),
      },
    )
  }
  return all
}

/** After a save: leaves what was edited while it ran. */
export function withoutSaved(edits: OverwriteEdits, saved: OverwriteEdits): OverwriteEdits {
  return new Map([...edits].filter(([targetId, edit]) => !saved.has(targetId) || saved.get(targetId) !== edit))
}

// ── Saving ──────────────────────────────────────────────────────────────────────────────────────────────────────────

export type OverwriteRequest =
  | { targetId: Snowflake; method: 'PUT'; body: Omit<PermissionOverwrite, 'id'> }
  | { targetId: Snowflake; method: 'DELETE' }

/** One request for each target that would differ from the channel's; null stands for one that is taken away. */
export function overwriteRequests(
  base: Overwrites,
  targets: ReadonlyMap<Snowflake, EditableOverwrite | null>,
): OverwriteRequest[] {
  return [...targets].flatMap(([targetId, target]): OverwriteRequest[] => {
    const stored = base.get(targetId)
    if (!target || (target.allow === 0n && target.deny === 0n)) {
      return stored ? [{ targetId, method: 'DELETE' }] : []
    }
    const { type, allow, deny } = target
    if (stored?.allow === allow && stored.deny === deny) return []
    return [{ targetId, method: 'PUT', body: { type, allow: String(allow), deny: String(deny) } }]
  })
}

/**
 * The order for somebody whose own rights hang on the overwrites: a right that is gone after one request can't be given in
 * the next. So what only gives comes first, and what takes something from @everyone last.
 */
export function givingFirst(
  requests: readonly OverwriteRequest[],
  base: Overwrites,
  everyoneId: Snowflake,
): OverwriteRequest[] {
  const rank = (request: OverwriteRequest) => {
    const { allow, deny } = base.get(request.targetId) ?? NOTHING
    const next = request.method === 'PUT' ? request.body : { allow: 0, deny: 0 }
    const takes = (allow & ~BigInt(next.allow)) | (BigInt(next.deny) & ~deny)
    if (takes === 0n) return 0
    return request.targetId === everyoneId ? 2 : 1
  }
  return requests.toSorted((a, b) => rank(a) - rank(b))
}
