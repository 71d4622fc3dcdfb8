import { linkOrigin } from '../host/config'
import type { Snowflake } from '../records'

/** The address of a channel for other people. */
export function channelLink(communityId: Snowflake, channelId: Snowflake): string {
  return `${linkOrigin}/c/${communityId}/${channelId}`
}

export function channelSettingsPath(communityId: Snowflake, channelId: Snowflake): string {
  return `/c/${communityId}/channels/${channelId}/settings`
}

/** The community that a page belongs to. */
export const communityIdFromPath = (path: string): Snowflake | null => /^\/c\/([^/]+)/.exec(path)?.[1] ?? null

/** The channel or conversation that a page shows. */
export function channelIdFromPath(path: string): Snowflake | null {
  const match = /^\/(?:c\/[^/]+|messages)\/(\d+)(?:\/|$)/.exec(path)
  return match?.[1] ?? null
}
