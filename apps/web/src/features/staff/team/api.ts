/*
 * Reads the team and changes who belongs to it and in which role. Both writes carry a reason, and
 * their answer may be a request that waits for approval instead of a finished change.
 */
import type { Snowflake } from '@kelva/contract/records'
import type { MaybeHeld, StaffTeam } from '@kelva/contract/staff/governance'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { useQuery } from '@tanstack/react-query'
import { api, path } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const useStaffTeam = (enabled = true) =>
  useQuery({
    queryKey: staffQueryKeys.team,
    // TanStack Query aborts this signal when the result is no longer needed.
    queryFn: ({ signal }) => api.get<StaffTeam>('/staff/team', { signal }),
    enabled,
  })

export const addToTeam = (body: { username: string; role: StaffRole; reason: string }) =>
  api.post<MaybeHeld>('/staff/team', body)

/** Null removes the person from the team. */
export const changeTeamRole = (userId: Snowflake, body: { role: StaffRole | null; reason: string }) =>
  api.put<MaybeHeld>(path`/staff/team/${userId}`, body)
