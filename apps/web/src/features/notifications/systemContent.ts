/** The texts of system notifications, and the pages that they open. */

import type { DmChannel, MessageAuthor, PrivateCall, ServerMessage, UserNotification } from '@kelva/contract/records'
import { knownPlainText } from '../../core/markup/knownText'
import { notificationText } from '../../core/notifications/mutes'
import { dmDisplayName } from '../../core/people/conversations'
import { useGatewayStore } from '../../core/realtime/store'

const BODY_LENGTH = 200
/** The default for a reminder without a time. */
export const DEFAULT_MINUTES_TO_EVENT = 15

/**
 * `path` is a route inside the app, and `icon` may be missing when the person or community has no
 * picture or is not known.
 */
export interface SystemContent {
  title: string
  body: string
  icon: string | null | undefined
  path: string
}

/** A text that ends with a place, or without its last mark when the place has no name. */
const placedText = (key: string, values: Record<string, unknown>) => notificationText(key, values).replace(/ · $/, '')

/**
 * With both names the result is "#genel · Pixel". A channel outside a community has no # sign, and
 * without any name the result is empty, which placedText then tidies up.
 */
function placeName({ channel, community }: UserNotification): string {
  if (!channel?.name) return community?.name ?? ''
  return community ? `#${channel.name} · ${community.name}` : channel.name
}

/**
 * Falls back step by step: the inbox without a channel, the conversation without a community, the
 * channel without a message. Only community paths lead to the single message.
 */
function messagePlace({ channel, community, message }: UserNotification): string {
  if (!channel) return '/inbox'
  if (!community) return `/messages/${channel.id}`
  return `/c/${community.id}/${channel.id}${message ? `/${message.id}` : ''}`
}

export function mentionContent(notification: UserNotification): SystemContent {
  const { type, actor, message } = notification
  const values = { name: actor?.displayName || notificationText('item.someone'), where: placeName(notification) }
  return {
    title: placedText(type === 'REPLY' ? 'desktop.reply' : 'desktop.mention', values),
    body: message?.preview ?? '',
    icon: actor?.avatarUrl,
    path: messagePlace(notification),
  }
}

export function eventContent({ event, community, extra }: UserNotification): SystemContent {
  const { phase, minutes } = extra ?? {}
  // Only a real number counts; minutes sent as text give the default.
  const count = typeof minutes === 'number' ? minutes : DEFAULT_MINUTES_TO_EVENT
  return {
    title: event?.name ?? '',
    body: placedText(phase === 'start' ? 'desktop.eventStarted' : 'desktop.eventSoon', {
      count,
      community: community?.name ?? '',
    }),
    icon: community?.iconUrl,
    path: community && event ? `/c/${community.id}/events/${event.id}` : '/events',
  }
}

/**
 * Tries text, then attachments, then a poll, and returns the first that applies. Text of nothing
 * but spaces counts as none, so a picture sent with it is still described.
 */
function messageText({ content, attachments, poll }: ServerMessage): string {
  const text = knownPlainText(content).trim()
  // Spreading splits by code points, so the cut at 200 cannot halve a surrogate pair, as slicing
  // the string itself could.
  if (text) return [...text].slice(0, BODY_LENGTH).join('')
  if (attachments.length > 0) return notificationText('desktop.attachment', { count: attachments.length })
  return poll ? notificationText('desktop.poll') : ''
}

/**
 * Reads the store at the moment of the call and does not subscribe, so this works outside
 * components, but a later change of names does not update the text.
 */
const groupName = (group: DmChannel) => dmDisplayName(group, useGatewayStore.getState().users, '')

export function messageContent(message: ServerMessage, author: MessageAuthor, conversation: DmChannel): SystemContent {
  const { displayName } = author
  return {
    title: conversation.type === 'GROUP_DM' ? `${displayName} · ${groupName(conversation)}` : displayName,
    body: messageText(message),
    icon: author.avatarUrl,
    path: `/messages/${conversation.id}`,
  }
}

/**
 * The caller and the conversation are looked up by id and either may be absent from the store. The
 * call is still announced, with the general word for a person and the general body.
 */
export function callContent({ channelId, startedBy }: PrivateCall): SystemContent {
  const { users, privateChannels } = useGatewayStore.getState()
  const caller = users[startedBy]
  const conversation = privateChannels[channelId]
  return {
    title: notificationText('desktop.call', { name: caller?.displayName || notificationText('item.someone') }),
    body: conversation?.type === 'GROUP_DM' ? groupName(conversation) : notificationText('desktop.callBody'),
    icon: caller?.avatarUrl,
    path: `/messages/${channelId}`,
  }
}
