/*
 * Reads, adds and deletes staff notes over the same server path. The plain read function serves
 * both the cached query and the adding of a note, which needs a fresh list.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { StaffNote } from '@kelva/contract/staff/accounts'
import type { StaffNoteTarget } from '@kelva/contract/staff/choices'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { addOnce, staffQueryKeys } from '../kit'

const readNotes = (targetType: StaffNoteTarget, targetId: Snowflake, signal?: AbortSignal) =>
  api.get<{ items: StaffNote[] }>('/staff/notes', { signal, query: { targetType, targetId } })

export const useStaffNotes = (targetType: StaffNoteTarget, targetId: Snowflake) =>
  useQuery({
    queryKey: staffQueryKeys.notes(targetType, targetId),
    queryFn: ({ signal }) => readNotes(targetType, targetId, signal),
  })

export function addNote(targetType: StaffNoteTarget, targetId: Snowflake, body: string) {
  const note = { targetType, targetId, body }
  return addOnce({
    place: '/staff/notes',
    asked: note,
    // Read straight from the server, not from the cache. When the answer to a post is lost, this
    // list can show that the note was saved, so it isn't added twice.
    list: async () => (await readNotes(targetType, targetId)).items,
    add: () => api.post('/staff/notes', note),
  })
}

export const deleteNote = (id: Snowflake) => api.delete(path`/staff/notes/${id}`)
