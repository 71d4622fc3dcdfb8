import type { Channel, Snowflake } from '@kelva/contract/records'
import { useMemo, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import {
  type EditableOverwrite,
  editOverwrite,
  type OverwriteEdits,
  type Overwrites,
  overwriteRequests,
  overwritesById,
  withEdits,
  withoutSaved,
} from './overwrites'

const NO_EDITS: OverwriteEdits = new Map()

/** A channel's overwrites with the user's edits over them, whatever others change there meanwhile. */
export function useOverwriteEdits({ overwrites }: Channel) {
  const roles = useGatewayStore((state) => state.roles)
  const [pending, setPending] = useState(NO_EDITS)
  const base = useMemo(() => overwritesById({ overwrites }), [overwrites])
  // What was to be set for a role that has been deleted since is void.
  const edits = useMemo(
    () => new Map([...pending].filter(([id, edit]) => (edit ?? base.get(id))?.type !== 'ROLE' || roles[id])),
    [pending, base, roles],
  )
  const targets = useMemo(() => withEdits(base, edits), [base, edits])
  return {
    edits,
    /** What the channel would have after a save. */
    current: useMemo(() => new Map([...targets].filter(([, target]) => target !== null)) as Overwrites, [targets]),
    isDirty: useMemo(() => overwriteRequests(base, targets).length > 0, [base, targets]),
    /** Null takes the overwrite away. */
    edit: (targetId: Snowflake, next: EditableOverwrite | null) =>
      setPending((before) => editOverwrite(base, before, targetId, next)),
    reset: () => setPending(NO_EDITS),
    /** Drops what was saved. */
    settle: (saved: OverwriteEdits) => setPending((before) => withoutSaved(before, saved)),
  }
}
