import { type PermissionName, parsePermissions, permissionMask } from '@kelva/contract/permissions'
import type { Channel, Snowflake } from '@kelva/contract/records'
import { useCallback, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useDraft } from '../../../shell/parts/draft'
import { overwritableFlags } from '../permissions/overwritableFlags'
import { saveOverwrites } from './api'
import {
  byTarget,
  type EditableOverwrite,
  givingFirst,
  mergeOverwrites,
  type Overwrites,
  overwriteRequests,
  overwritesById,
  toRecords,
  withEdit,
} from './overwrites'

const MERGES = { overwrites: mergeOverwrites }
/** What people need to come into a channel, a room included. */
const ENTRY: readonly PermissionName[] = ['VIEW_CHANNEL', 'CONNECT']

/**
 * A channel's overwrites with the user's edits over them, whatever others change there meanwhile. `canSet` tells which
 * permissions the user may give.
 */
export function useOverwriteEdits(
  { id: channelId, communityId, type, overwrites }: Channel,
  canSet: (name: PermissionName) => boolean,
) {
  const roles = useGatewayStore((state) => state.roles)
  // Overwrites for a deleted role no longer count, nor do edits of them.
  const known = useCallback(
    (all: Overwrites) => new Map([...all].filter(([id, { type }]) => type !== 'ROLE' || roles[id])),
    [roles],
  )
  const stored = useMemo(() => known(overwritesById({ overwrites })), [overwrites, known])
  const record = useMemo(() => ({ overwrites: toRecords(stored) }), [stored])
  const draft = useDraft(record, channelId, MERGES)
  const { overwrites: edited } = draft.value ?? record
  /** The channel's overwrites after a save. */
  const current: Overwrites = useMemo(() => known(byTarget(edited)), [edited, known])

  return {
    current,
    isDirty: useMemo(() => overwriteRequests(stored, current).length > 0, [stored, current]),
    /** Null takes the overwrite away. */
    edit(targetId: Snowflake, next: EditableOverwrite | null) {
      const entry = overwritableFlags(type).filter((name) => ENTRY.includes(name) && canSet(name))
      const everyone = { id: communityId!, permissions: parsePermissions(roles[communityId!]?.permissions) }
      const all = withEdit(stored, current, [targetId, next], everyone, permissionMask(...entry))
      draft.update({ overwrites: toRecords(all) })
    },
    reset: draft.reset,
    save: (everyoneId: Snowflake, isAdmin: boolean) =>
      draft.save(() =>
        saveOverwrites(channelId, (channel) => {
          const now = overwritesById(channel)
          const wanted = byTarget(mergeOverwrites(record.overwrites, toRecords(current), toRecords(now)))
          return givingFirst(overwriteRequests(now, wanted), now, everyoneId, isAdmin)
        }),
      ),
  }
}
