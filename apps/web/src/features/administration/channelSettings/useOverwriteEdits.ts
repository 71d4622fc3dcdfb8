import { useMemo, useState } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import type { Channel, Snowflake } from '../../../core/records'
import {
  type EditableOverwrite,
  editOverwrite,
  type OverwriteEdits,
  overwriteRequests,
  overwritesById,
  withEdits,
  withoutSaved,
} from './overwrites'

const NO_EDITS: OverwriteEdits = new Map()

/** A channel's overwrites with the user's edits over them, whatever others change there meanwhile. */
export function useOverwriteEdits(channel: Channel) {
  const roles = useGatewayStore((state) => state.roles)
  const [edits, setEdits] = useState(NO_EDITS)
  const base = useMemo(() => overwritesById(channel), [channel])
  const { current, requests } = useMemo(() => {
    const targets = [...withEdits(base, edits)].filter(([id, target]) => {
      const { type } = target ?? base.get(id) ?? {}
      // Nobody can see or change what is left of a role that has been deleted.
      return type !== 'ROLE' || roles[id]
    })
    return {
      current: new Map(targets.filter((entry): entry is [Snowflake, EditableOverwrite] => entry[1] !== null)),
      requests: overwriteRequests(base, new Map(targets)),
    }
  }, [base, edits, roles])
  return {
    base,
    current,
    requests,
    edits,
    /** Null takes the overwrite away. */
    edit: (targetId: Snowflake, next: EditableOverwrite | null) =>
      setEdits((before) => editOverwrite(base, before, targetId, next)),
    reset: () => setEdits(NO_EDITS),
    /** Drops what was saved. */
    settle: (saved: OverwriteEdits) => setEdits((before) => withoutSaved(before, saved)),
  }
}
