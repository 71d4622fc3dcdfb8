import type { z } from 'zod'
import { api } from '../../../core/api'
import type { Community } from '../../../core/records'
import type { CreateCommunityRequest } from '../requestShapes'

export const createCommunity = (request: z.input<typeof CreateCommunityRequest>): Promise<Community> =>
  api.post<Community>('/communities', request)
