import type { UserNotification } from '@kelva/contract/records'
import type { NotificationListTab } from '@kelva/contract/tables'
import { useToast } from '@kelva/ui'
import { useQueryClient } from '@tanstack/react-query'
import { useMemo } from 'react'
import { notificationText } from '../../core/notifications/mutes'
import { markAllNotificationsRead, markNotificationRead } from '../../core/notifications/notifications'

/** Marks notifications as read. A failure is reported; the marks stay until the next load brings the server's state. */
export function useReadActions() {
  const queryClient = useQueryClient()
  const { toast } = useToast()
  return useMemo(() => {
    const tell = (error: unknown) => {
      // Somebody else has signed in meanwhile.
      if ((error as Error | null)?.name === 'AbortError') return
      toast({ id: 'notif-action', tone: 'error', title: notificationText('errors.action') })
    }
    return {
      markRead: (notification: UserNotification) => markNotificationRead(queryClient, notification).catch(tell),
      markAllRead: (tab: NotificationListTab) => markAllNotificationsRead(queryClient, tab).catch(tell),
    }
  }, [queryClient, toast])
}
