/*
 * Renders nothing; while mounted, it sends the in-app paths of clicked push messages to the router
 * and has the push registration renewed for the user in the session store.
 */
import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import { useSessionStore } from '../../core/account/session'
import { whenIdle } from '../../core/host/idle'
import { followPushLinks } from '../../core/host/serviceWorker'
import { isInAppPath } from '../../core/routes/inAppPath'
import { syncPushSubscription } from './push'

const SYNC_TIMEOUT_MS = 8000

/** Opens what clicked push messages lead to, and keeps this device's registration current. */
export function PushHost() {
  const navigate = useNavigate()
  const userId = useSessionStore((state) => state.me?.id)

  useEffect(
    () =>
      followPushLinks((path) => {
        if (isInAppPath(path)) void navigate(path)
      }),
    [navigate],
  )
  useEffect(() => {
    // Without a user nothing is scheduled. The result of `whenIdle` is the effect's cleanup, run
    // when the user changes.
    if (userId) return whenIdle(() => void syncPushSubscription(userId), SYNC_TIMEOUT_MS)
  }, [userId])
  return null
}
