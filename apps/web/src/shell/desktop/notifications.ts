/** Notifications of the system, shown by the host. It owns their permission, so nobody has to be asked. */

import type { Snowflake } from '@kelva/contract/records'
import { onAccountChange } from '../../core/account/accountReset'
import { useSessionStore } from '../../core/account/session'
import { loadFeatureService } from '../../core/frame/featureServices'
import { desktopBridge } from '../../core/host/config'
import { makeNonce } from '../../core/messages/window'
import { formatWindowTitle, type NotificationBackend } from '../../core/notifications/systemNotifications'
import { useGatewayStore } from '../../core/realtime/store'
import { drawOverlay } from './badgeImage'
import { notificationsMuted } from './notificationMute'

/** How many notifications can still be clicked or answered. */
const MAX_REMEMBERED = 50

const clicks = new Map<string, () => void>()
const replyChannels = new Map<string, Snowflake>()
/** Runs on over a reload: notifications stay on the screen, and an old one must not lead to where a new one does. */
let shownCount = Date.now()

function remember<Value>(map: Map<string, Value>, id: string, value: Value): void {
  map.set(id, value)
  const [oldest] = map.keys()
  if (map.size > MAX_REMEMBERED && oldest) map.delete(oldest)
}

function take<Value>(map: Map<string, Value>, id: string): Value | undefined {
  const value = map.get(id)
  map.delete(id)
  return value
}

// Nobody can answer in the name of the next person.
onAccountChange(() => {
  clicks.clear()
  replyChannels.clear()
})

/** Notifications are tagged with the conversation they come from; reminders and the like carry other tags. */
function conversationOf(tag: string | undefined): Snowflake | undefined {
  const { channels, privateChannels } = useGatewayStore.getState()
  return tag && (channels[tag] || privateChannels[tag]) ? tag : undefined
}

export const desktopNotifyBackend: NotificationBackend = {
  permission: () => 'granted',
  requestPermission: async () => 'granted',

  show({ title, body, icon = null, tag, silent, onClick }) {
    if (!desktopBridge || notificationsMuted()) return
    shownCount += 1
    const id = `n${shownCount}`
    const replyTo = conversationOf(tag)
    if (onClick) remember(clicks, id, onClick)
    if (replyTo) remember(replyChannels, id, replyTo)
    desktopBridge.notifications.show({ id, title, body, icon, tag, silent, replyTo })
  },

  setBadge(count) {
    document.title = formatWindowTitle(count)
    desktopBridge?.notifications.setBadge(count, drawOverlay(count))
  },

  flash() {
    const wants = useGatewayStore.getState().settings?.notifications?.taskbarFlash !== false
    if (wants && !notificationsMuted()) desktopBridge?.notifications.flash()
  },
}

export function openClickedNotification(id: string): void {
  take(clicks, id)?.()
}

/** Sends what was typed into a notification as a message of its conversation. */
export async function sendNotificationReply({ id, text }: { id: string; text: string }): Promise<void> {
  const channelId = take(replyChannels, id)
  const { me: author } = useSessionStore.getState()
  if (!channelId || !author || !text.trim()) return
  const communityId = useGatewayStore.getState().channels[channelId]?.communityId ?? null
  const body = { content: text, nonce: makeNonce(), attachmentIds: [] }
  try {
    const { useMessageStore } = await loadFeatureService('messages')
    await useMessageStore.getState().send({ channelId, communityId, author, body })
  } catch {
    // The conversation shows the message as failed and offers to send it again.
  }
}
