import { hasPermission, PERMISSION_FLAGS, type PermissionName } from '@kelva/contract/permissions'
import type { ChannelType, Thread } from '@kelva/contract/records'

/** The reader's rights in a conversation: buttons, menu entries and the composer follow them. */
export interface ChatPermissions {
  send: boolean
  react: boolean
  attach: boolean
  /** Deleting the messages of others. */
  manage: boolean
  pin: boolean
  mentionEveryone: boolean
  embed: boolean
  createThreads: boolean
  manageThreads: boolean
  createPolls: boolean
  voice: boolean
  /** Messages of this channel can be published to the channels that follow it. */
  announcement: boolean
}

const THREAD_PARENT_TYPES: readonly ChannelType[] = ['TEXT', 'ANNOUNCEMENT']

/** Between people everything is allowed except what needs a community; `locked` if the other side takes no messages. */
export function conversationPermissions(locked: boolean): ChatPermissions {
  return {
    send: !locked,
    react: true,
    attach: true,
    manage: false,
    pin: true,
    mentionEveryone: false,
    embed: true,
    createThreads: false,
    manageThreads: false,
    createPolls: true,
    voice: true,
    announcement: false,
  }
}

/** `mask` is the user's mask in the channel, or in the parent channel of a thread. */
export function channelPermissions(
  mask: bigint,
  type: ChannelType,
  thread: Pick<Thread, 'locked'> | null,
): ChatPermissions {
  const may = (...names: PermissionName[]) => names.every((name) => hasPermission(mask, PERMISSION_FLAGS[name]))
  const manageThreads = may('MANAGE_THREADS')
  const send = thread
    ? may('VIEW_CHANNEL', 'SEND_MESSAGES_IN_THREADS') && (!thread.locked || manageThreads)
    : may('VIEW_CHANNEL', 'SEND_MESSAGES')
  return {
    send,
    react: may('ADD_REACTIONS', 'READ_MESSAGE_HISTORY'),
    attach: may('ATTACH_FILES'),
    manage: may('MANAGE_MESSAGES'),
    pin: may('MANAGE_MESSAGES'),
    mentionEveryone: may('MENTION_EVERYONE'),
    embed: may('EMBED_LINKS'),
    createThreads:
      !thread && THREAD_PARENT_TYPES.includes(type) && may('CREATE_PUBLIC_THREADS', 'READ_MESSAGE_HISTORY'),
    manageThreads,
    createPolls: send && may('CREATE_POLLS'),
    voice: send && may('SEND_VOICE_MESSAGES', 'ATTACH_FILES'),
    announcement: type === 'ANNOUNCEMENT',
  }
}

/** Whether slow mode does not apply to the user. */
export function isSlowModeExempt(mask: bigint, inThread: boolean): boolean {
  const names: PermissionName[] = ['BYPASS_SLOWMODE', 'MANAGE_MESSAGES', 'MANAGE_CHANNELS']
  if (inThread) names.push('MANAGE_THREADS')
  return names.some((name) => hasPermission(mask, PERMISSION_FLAGS[name]))
}
