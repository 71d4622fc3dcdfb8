import type { Channel, Snowflake } from '@kelva/contract/records'
import { useCallback, useMemo } from 'react'
import { useGatewayStore } from '../../../core/realtime/store'
import { useDraft } from '../../../shell/parts/draft'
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
} from './overwrites'

const MERGES = { overwrites: mergeOverwrites }

/** A channel's overwrites with the user's edits over them, whatever others change there meanwhile. */
export function useOverwriteEdits({ id: channelId, overwrites }: Channel) {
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
      const all = new Map(current)
      if (next) all.set(targetId, next)
      else all.delete(targetId)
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
