/*
 * Starts the background work of notifications as effects of one component and renders nothing but
 * the settings host. The watchers that take the query cache restart only if the client changes,
 * delivery follows the user, and the page report follows the path. What an effect returns is its
 * cleanup, so startDelivery's returned function ends the announcements on sign-out or unmount.
 */
import { useQueryClient } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useSessionStore } from '../../core/account/session'
import { lookAtPage, watchAttention } from '../../core/notifications/attention'
import { watchMentionBadge } from '../../core/notifications/mentionBadge'
import { useNotificationPermissionSync } from '../../core/notifications/systemNotifications'
import { hasPage } from '../../core/routes/pages'
import { startDelivery } from './delivery'
import { NotificationSettingsHost } from './NotificationSettingsHost'
import { readAlong } from './readAlong'
import { watchNotificationEvents } from './realtime'

/** Everything about notifications that runs independently of the pages. */
export function NotificationsHost() {
  const cache = useQueryClient()
  const navigate = useNavigate()
  const { pathname } = useLocation()
  // Only the id is selected, so a changed name or status of the same user doesn't restart delivery
  // and empty its throttles.
  const userId = useSessionStore(({ me }) => me?.id)

  useNotificationPermissionSync()
  useEffect(watchMentionBadge, [])
  useEffect(() => watchNotificationEvents(cache), [cache])
  useEffect(() => readAlong(cache), [cache])
  useEffect(watchAttention, [])
  useEffect(() => lookAtPage(pathname), [pathname])
  useEffect(() => {
    // Restarted for each user: one user's recent notifications must not suppress those of the next.
    if (userId) return startDelivery((path) => void (hasPage(path) && navigate(path)))
  }, [userId, navigate])
  return <NotificationSettingsHost />
}
