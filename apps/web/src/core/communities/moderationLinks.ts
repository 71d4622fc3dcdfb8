/** Links to a community's moderation pages, for menus outside of the router. */
import type { Snowflake } from '@kelva/contract/records'

type Navigate = (path: string, options: { state: { backTo: string } }) => unknown

let navigate: Navigate | null = null

/** The router registers how it navigates, or null when it goes away. */
export function setModerationNavigator(navigator: Navigate | null): void {
  navigate = navigator
}

export function moderationPath(
  communityId: Snowflake,
  { report, user, focus }: { report?: string | null; user?: string | null; focus?: string | null } = {},
): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries({ report, user, focus })) {
    if (value) query.set(name, value)
  }
  return `/c/${communityId}/settings/moderation${query.size > 0 ? `?${query}` : ''}`
}

/** Opens the moderation page on one member; its back button leads to the page that is open now. */
export function openModerationHistory(communityId: Snowflake, userId: Snowflake): void {
  const path = moderationPath(communityId, { user: userId })
  if (navigate) navigate(path, { state: { backTo: location.pathname } })
  else location.assign(path)
}
