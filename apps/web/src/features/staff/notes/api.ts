import { useQuery } from '@tanstack/react-query'
import type { StaffNote } from '../../../core/domain/staff/accounts'
import type { StaffNoteTarget } from '../../../core/domain/staff/choices'
import type { Snowflake } from '../../../core/records'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const useStaffNotes = (targetType: StaffNoteTarget, targetId: Snowflake) =>
  useQuery({
    queryKey: staffQueryKeys.notes(targetType, targetId),
    queryFn: ({ signal }) =>
      api.get<{ items: StaffNote[] }>('/staff/notes', { signal, query: { targetType, targetId } }),
  })

export const addNote = (targetType: StaffNoteTarget, targetId: Snowflake, body: string) =>
  api.post('/staff/notes', { targetType, targetId, body })

export const deleteNote = (id: Snowflake) => api.delete(path`/staff/notes/${id}`)
