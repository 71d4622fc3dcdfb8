import type { NotificationCounts, UserNotification } from '@kelva/contract/records'
import type { NotificationListTab } from '@kelva/contract/tables'

export interface UnreadNotifications extends NotificationCounts {
  /** Whether the server has sent the count of each tab. A session begins with their sum alone. */
  isByTab: boolean
}

export const NO_UNREAD: UnreadNotifications = {
  all: 0,
  mentions: 0,
  replies: 0,
  events: 0,
  system: 0,
  isByTab: false,
}

/** Whether the server has really sent counts; without them, those that are known stay. */
export const hasCounts = (unread: Partial<NotificationCounts> | null | undefined): unread is NotificationCounts =>
  typeof unread?.all === 'number'

export function bumpUnreadCounts(counts: UnreadNotifications, notification: UserNotification): UnreadNotifications {
  if (notification.readAt) return counts
  return { ...counts, all: counts.all + 1, [notification.tab]: counts[notification.tab] + 1 }
}

export function dropUnreadCount(counts: UnreadNotifications, notification: UserNotification): UnreadNotifications {
  if (notification.readAt) return counts
  return {
    ...counts,
    all: Math.max(0, counts.all - 1),
    [notification.tab]: Math.max(0, counts[notification.tab] - 1),
  }
}

export function clearUnreadCounts(counts: UnreadNotifications, tab: NotificationListTab): UnreadNotifications {
  if (tab === 'all') return { ...NO_UNREAD, isByTab: counts.isByTab }
  return { ...counts, all: Math.max(0, counts.all - counts[tab]), [tab]: 0 }
}
