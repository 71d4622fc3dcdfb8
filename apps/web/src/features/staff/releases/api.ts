import type { MaybeHeld } from '@kelva/contract/staff/governance'
import type { StaffReleases } from '@kelva/contract/staff/releases'
import { useQuery } from '@tanstack/react-query'
import { api } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const useStaffReleases = () =>
  useQuery({
    queryKey: staffQueryKeys.releases,
    queryFn: ({ signal }) => api.get<StaffReleases>('/staff/releases', { signal }),
  })

/** Null requests the minimum version from the server's configuration. */
export const requestMinVersion = (version: string | null, reason: string) =>
  api.post<MaybeHeld>('/staff/releases/min-version', { version, reason })
