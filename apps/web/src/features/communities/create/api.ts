import type { z } from 'zod'
import type { CreateCommunityRequest } from '../../../core/domain/communityRequests'
import type { Community } from '../../../core/records'
import { api } from '../../../core/server/api'

export const createCommunity = (request: z.input<typeof CreateCommunityRequest>): Promise<Community> =>
  api.post<Community>('/communities', request)
