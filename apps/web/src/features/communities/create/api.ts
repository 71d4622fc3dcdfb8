import type { z } from 'zod'
import type { Community } from '../../../core/records'
import { api } from '../../../core/server/api'
import type { CreateCommunityRequest } from '../requestShapes'

export const createCommunity = (request: z.input<typeof CreateCommunityRequest>): Promise<Community> =>
  api.post<Community>('/communities', request)
