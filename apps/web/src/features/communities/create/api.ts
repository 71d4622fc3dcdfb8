import type { CreateCommunityRequest } from '@kelva/contract/communityRequests'
import type { Community } from '@kelva/contract/records'
import type { z } from 'zod'
import { useGatewayStore } from '../../../core/realtime/store'
import { api } from '../../../core/server/api'
import { attemptsAt, madeSince } from '../../../core/server/attempts'

const ownCommunities = () => {
  const { me, snapshot } = useGatewayStore.getState()
  return snapshot()?.communities.filter(({ ownerId }) => ownerId === me?.id) ?? []
}

export const createCommunity = (request: z.input<typeof CreateCommunityRequest>): Promise<Community> =>
  attemptsAt('communities')(
    request,
    () => api.post<Community>('/communities', request),
    madeSince(
      ownCommunities(),
      async () => ownCommunities(),
      ({ name }) => name === request.name,
    ),
  )
