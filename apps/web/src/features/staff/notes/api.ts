import type { Snowflake } from '@kelva/contract/records'
import type { StaffNote } from '@kelva/contract/staff/accounts'
import type { StaffNoteTarget } from '@kelva/contract/staff/choices'
import { useQuery } from '@tanstack/react-query'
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
