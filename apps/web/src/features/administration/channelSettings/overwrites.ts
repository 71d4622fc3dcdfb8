/** What a channel allows and denies single roles and members, while it is being edited. */
import { type ResolvedOverwrite, resolveOverwrite } from '@kelva/contract/permissions'
import type { Channel, PermissionOverwrite, Snowflake } from '@kelva/contract/records'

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
 * The order in which nobody loses for a moment what they are to keep: whoever lost sight of the channel would be led out of
 * it. So what gives comes before what takes. Where the user's own rights hang on the overwrites, what takes from @everyone is
 * last of all: a right that is gone can't be given any more.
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
