import { useQuery } from '@tanstack/react-query'
import type { GlobalAutomodAnswer } from '../../../core/domain/staff/settings'
import { api } from '../../../core/server/api'
import { staffQueryKeys } from '../kit'

export const useStaffAutoMod = () =>
  useQuery({
    queryKey: staffQueryKeys.automod,
    queryFn: ({ signal }) => api.get<GlobalAutomodAnswer>('/staff/automod', { signal }),
  })
