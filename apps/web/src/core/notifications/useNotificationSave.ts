import { useToast } from '@kelva/ui'
import { useCallback } from 'react'
import { notificationErrorText, notificationText } from './mutes'

/** Returns a function that waits for a change of a notification setting and reports the result. It never rejects. */
export function useNotificationSave(): (change: Promise<unknown>) => Promise<void> {
  const { toast } = useToast()
  return useCallback(
    async (change) => {
      try {
        await change
        toast({ tone: 'success', title: notificationText('saved'), id: 'notif-saved' })
      } catch (error) {
        toast({ tone: 'error', title: notificationErrorText(error), id: 'notif-error' })
      }
    },
    [toast],
  )
}
