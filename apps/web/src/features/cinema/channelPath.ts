import type { Salon } from '@kelva/contract/cinema'

/** The path of the conversation or channel that the salon belongs to. */
export function channelPath({ communityId, channelId }: Pick<Salon, 'communityId' | 'channelId'>): string {
  return communityId ? `/c/${communityId}/${channelId}` : `/messages/${channelId}`
}
