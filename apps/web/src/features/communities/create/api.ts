import type { CreateCommunityRequest } from '@kelva/contract/communityRequests'
import type { Community } from '@kelva/contract/records'
import type { z } from 'zod'
import { api } from '../../../core/server/api'

export const createCommunity = (request: z.input<typeof CreateCommunityRequest>): Promise<Community> =>
  api.post<Community>('/communities', request)
