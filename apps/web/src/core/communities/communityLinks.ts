import type { Snowflake } from '@kelva/contract/records'
import { linkOrigin } from '../host/config'

/** The address of a channel for other people. */
export function channelLink(communityId: Snowflake, channelId: Snowflake): string {
  return `${linkOrigin}/c/${communityId}/${channelId}`
}

export function channelSettingsPath(communityId: Snowflake, channelId: Snowflake): string {
  return `/c/${communityId}/channels/${channelId}/settings`
}

/** The community that a page belongs to. */
export const communityIdFromPath = (path: string): Snowflake | null => /^\/c\/([^/]+)/.exec(path)?.[1] ?? null

/** The community that a page works on, and the channel, where it is one channel's page. */
export function placeOfPath(path: string): { communityId?: Snowflake; channelId?: Snowflake } {
  const [, area, communityId, section, entry] = path.split('/')
  if (area !== 'c') return {}
  const channelId = section === 'channels' ? entry : section
  return { communityId, channelId: /^\d+$/.test(channelId ?? '') ? channelId : undefined }
}

/** The channel or conversation that a page shows. */
export function channelIdFromPath(path: string): Snowflake | null {
  const match = /^\/(?:c\/[^/]+|messages)\/(\d+)(?:\/|$)/.exec(path)
  return match?.[1] ?? null
}
