import { useEffect, useRef } from 'react'
import { useLocation } from 'react-router'
import { lazyComponent } from '../../core/frame/lazyCode'
import { useNotificationSettingsTargetStore } from '../../core/frame/shellStores'
import { notificationTarget } from '../../core/notifications/mutes'

const NotificationSettingsModal = lazyComponent(() =>
  import('./NotificationSettingsModal').then((module) => module.NotificationSettingsModal),
)

/** Shows the notification settings that any screen can open. They close when the page changes. */
export function NotificationSettingsHost() {
  const { target, close } = useNotificationSettingsTargetStore()
  const { pathname } = useLocation()
  const openedOn = useRef(pathname)
  useEffect(() => {
    // A request from the time before this code was loaded is kept.
    if (openedOn.current !== pathname) close()
    openedOn.current = pathname
  }, [pathname, close])
  return (
    target && <NotificationSettingsModal key={notificationTarget(target).targetId} target={target} onClose={close} />
  )
}
