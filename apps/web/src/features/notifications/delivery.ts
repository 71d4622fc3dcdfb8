/** Announces events with a sound and a system notification. Only one tab of a browser does it. */

import type { PresenceStatus, PrivateCall, ServerMessage, Snowflake, UserNotification } from '@kelva/contract/records'
import { MessageFlags } from '@kelva/contract/tables'
import { DEFAULT_NOTIFICATION_PREFS } from '@kelva/contract/userSettings'
import { useSessionStore } from '../../core/account/session'
import { gateway, onNews } from '../../core/gateway/gateway'
import { currentAttention } from '../../core/notifications/attention'
import { playNotificationSound } from '../../core/notifications/chimes'
import { decideNotification, mayChime, NotificationThrottle, type Occasion } from '../../core/notifications/decision'
import { resolveNotificationLevel } from '../../core/notifications/levels'
import { isPersonalMention } from '../../core/notifications/notifications'
import { inQuietHours } from '../../core/notifications/quietHours'
import {
  getNotificationPermission,
  showSystemNotification,
  useNotifyPromptStore,
} from '../../core/notifications/systemNotifications'
import { isUserMuted } from '../../core/realtime/mutedUsers'
import { type GatewayState, useGatewayStore } from '../../core/realtime/store'
import { findConversation } from '../../shell/unknownConversations'
import { isMessageRead, isRead } from './readAlong'
import { callContent, eventContent, mentionContent, messageContent, type SystemContent } from './systemContent'

const CHIME_PAUSE_MS = 3000

interface News extends Pick<Occasion, 'kind'> {
  /** The place of the event; several events from one place are announced once. */
  key: string | null
  /** The parent channel of a thread. */
  parentId?: Snowflake | null
  communityId?: Snowflake | null
  direct?: boolean
  /** The person who caused it. */
  actorId?: Snowflake
  content: () => SystemContent
}

/** The status may have been set in another tab or on another device; only the presence contains that. */
function ownStatus({ presences }: GatewayState): PresenceStatus {
  const { me } = useSessionStore.getState()
  const seen = me && presences[me.id]?.status
  return (seen && seen !== 'offline' ? seen : me?.status) ?? 'online'
}

function isQuietFor(state: GatewayState, { kind, actorId = '' }: News, now: number): boolean {
  const quietHours = state.settings?.notifications.quietHours
  if (!inQuietHours(quietHours, state.settings?.timezone, now)) return false
  const mayBreak = kind === 'dm' || kind === 'call'
  return !(quietHours?.friendsBypass && mayBreak && state.relationships[actorId]?.type === 'FRIEND')
}

function loudness(
  state: GatewayState,
  { kind, key, parentId, communityId }: News,
  now: number,
): Pick<Occasion, 'level' | 'muted'> {
  if (!key || kind === 'event' || kind === 'call') return { level: 'ALL', muted: false }
  const { level, muted } = resolveNotificationLevel(state, key, communityId, now, parentId)
  const conversation = state.privateChannels[key]
  // A person muted on this device makes no sound in a direct conversation.
  const isPartnerMuted = conversation?.type === 'DM' && isUserMuted(conversation.recipients[0]?.id ?? '')
  return { level, muted: muted || isPartnerMuted }
}

/** Starts the announcements; `open` opens an in-app path. Returns the function that ends them. */
export function startDelivery(open: (path: string) => void): () => void {
  const shown = new NotificationThrottle()
  const chimed = new NotificationThrottle(CHIME_PAUSE_MS)

  function deliver(news: News): void {
    const state = useGatewayStore.getState()
    const { kind, key, direct = false, actorId = '', content } = news
    if (!gateway.isLeader || state.relationships[actorId]?.type === 'BLOCKED') return
    const now = Date.now()
    const occasion: Occasion = {
      kind,
      channelId: key,
      direct,
      status: ownStatus(state),
      quiet: isQuietFor(state, news, now),
      ...currentAttention(),
      ...loudness(state, news, now),
      now,
    }

    const prefs = state.settings?.notifications
    const chime = kind === 'dm' ? 'message' : kind === 'mention' || kind === 'reply' ? 'mention' : null
    if (chime && prefs?.sounds[chime] && mayChime(occasion, chimed)) {
      chimed.record(key, now)
      playNotificationSound(chime, prefs.sounds.volume)
    }

    const { desktop, eventReminders, dndAllowCalls } = prefs ?? DEFAULT_NOTIFICATION_PREFS
    const permission = getNotificationPermission()
    const isUndecided = permission === 'default'
    const { show } = decideNotification({
      ...occasion,
      permission: isUndecided ? 'granted' : permission,
      desktopEnabled: desktop,
      eventReminders,
      dndAllowCalls,
      lastShown: shown.times,
    })
    if (!show) return
    if (isUndecided) {
      // Only the missing permission prevents this notification, so now it makes sense to ask for it.
      useNotifyPromptStore.getState().want()
      return
    }
    shown.record(key, now)
    const { title, body, icon, path } = content()
    showSystemNotification({
      title,
      body,
      icon: icon ?? undefined,
      tag: key ?? undefined,
      onClick: () => open(path),
    })
  }

  function tellNotification(notification: UserNotification): void {
    const { type, readAt, channel, community, event, actor } = notification
    if (readAt || isMessageRead(notification)) return
    if (type === 'MENTION' || type === 'REPLY') {
      deliver({
        kind: type === 'REPLY' ? 'reply' : 'mention',
        key: channel?.id ?? null,
        parentId: channel?.parentId,
        communityId: community?.id,
        direct: isPersonalMention(notification),
        actorId: actor?.id,
        content: () => mentionContent(notification),
      })
    } else if (type === 'EVENT_STARTING' && event) {
      deliver({ kind: 'event', key: `event:${event.id}`, content: () => eventContent(notification) })
    }
  }

  async function tellMessage(message: ServerMessage): Promise<void> {
    const { id, channelId, communityId, author, type, flags } = message
    const { me } = useGatewayStore.getState()
    if (communityId || !me) return
    // The first message of a new contact is announced once the conversation is loaded, which shows the user's own, too.
    if (!useGatewayStore.getState().privateChannels[channelId]) await findConversation(channelId, id)
    if (!author || author.id === me.id) return
    if (type.startsWith('SYSTEM_') || (flags & MessageFlags.SUPPRESS_NOTIFICATIONS) !== 0) return
    const { me: now, privateChannels } = useGatewayStore.getState()
    const conversation = privateChannels[channelId]
    if (!conversation || now?.id !== me.id || isRead(channelId, id)) return
    deliver({
      kind: 'dm',
      key: channelId,
      actorId: author.id,
      content: () => messageContent(message, author, conversation),
    })
  }

  function tellCall(call: PrivateCall): void {
    const { me, calls } = useGatewayStore.getState()
    // It may have ended before this code was loaded.
    if (!me || call.startedBy === me.id || !calls[call.channelId]?.ringing.includes(me.id)) return
    // A key of its own: a recent message from there must neither suppress the call nor be replaced by it.
    const key = `call:${call.channelId}`
    deliver({ kind: 'call', key, actorId: call.startedBy, content: () => callContent(call) })
  }

  return onNews({
    MESSAGE_CREATE: (message) => void tellMessage(message),
    NOTIFICATION_CREATE: tellNotification,
    CALL_CREATE: tellCall,
  })
}
