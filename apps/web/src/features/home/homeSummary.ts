import type { HomeSummary } from '@kelva/contract/home'
import type { TFunction } from 'i18next'

const SHOWN_LINES = 2

/** The first two new things for the person, as texts. `t` translates the `home` texts. */
export function homeSummaryLines(summary: HomeSummary, t: TFunction): string[] {
  const { mentions, eventsToday, unreadDms, pendingFriendRequests } = summary
  return [
    mentions && t('home:summary.mentions', { count: mentions }),
    eventsToday && t('home:summary.events', { count: eventsToday }),
    unreadDms && t('home:summary.dms', { count: unreadDms }),
    pendingFriendRequests && t('home:summary.requests', { count: pendingFriendRequests }),
  ]
    .filter((line) => line !== 0)
    .slice(0, SHOWN_LINES)
}
