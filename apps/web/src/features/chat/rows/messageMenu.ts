/*
 * Decides what the reader may do with a message and builds the menu that offers it. The caller
 * computes the rights first and passes them in, so the menu and the row's own buttons rest on the
 * same answer. Local and deleted messages leave early with short menus; others get the full list,
 * in which an entry whose condition fails leaves a falsy value that goes through cleanMenuEntries.
 * The actions themselves run through the given ChatActions, apart from saving and reporting.
 */
import type { MessageRecord } from '@kelva/contract/records'
import { MessageFlags } from '@kelva/contract/tables'
import { cleanMenuEntries, type MenuEntry } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { canShow } from '../../../core/frame/shellModules'
import { openReport } from '../../../core/frame/shellStores'
import { saveMenuEntry } from '../saved/saveMenuEntry'
import type { ChatActions } from '../view/chatActions'
import type { ChatPermissions } from '../view/permissions'
import { isShiftHeld } from './shiftKey'

const THREADABLE_MESSAGE_TYPES: readonly string[] = ['DEFAULT', 'REPLY', 'POLL', 'VOICE_NOTE', 'ANNOUNCEMENT']
/**
 * Even the author cannot edit these, though deleting them stays possible.
 */
const UNEDITABLE_TYPES: readonly string[] = ['POLL', 'VOICE_NOTE']

export interface MessageRights {
  mine: boolean
  /** A thread can be started from the message. */
  threadable: boolean
  /** The announcement can be sent to the channels that follow. */
  publishable: boolean
  /**
   * For the author alone: the right to manage adds deletion, not editing.
   */
  editable: boolean
  deletable: boolean
}

/** The reader's rights for one message. */
export function messageRights(message: MessageRecord, meId: string | null, perms: ChatPermissions): MessageRights {
  const mine = meId !== null && message.author?.id === meId
  // Every right except mine depends on this, so a message that is still local or already deleted
  // can be neither edited, removed, published nor given a thread.
  const settled = !message.local && !message.deleted
  const isPublished = (message.flags & MessageFlags.CROSSPOSTED) !== 0
  // Publishing one's own announcement needs the right to send, while managing is enough for
  // anybody's. A reader with manage but not send may publish another's; an author with neither may
  // not publish even their own.
  return {
    mine,
    threadable: settled && perms.createThreads && !message.thread && THREADABLE_MESSAGE_TYPES.includes(message.type),
    publishable: settled && perms.announcement && !isPublished && ((mine && perms.send) || perms.manage),
    editable: settled && mine && !UNEDITABLE_TYPES.includes(message.type),
    deletable: settled && (mine || perms.manage),
  }
}

interface MessageMenuInput {
  t: TFunction
  message: MessageRecord
  rights: MessageRights
  perms: ChatPermissions
  quick: readonly string[]
  developerMode: boolean
  actions: ChatActions
  /** The message's element, beside which the emoji picker opens. */
  element: () => HTMLElement | null
}

/** The entries of a message's menu. */
export function messageMenu(input: MessageMenuInput): MenuEntry[] {
  const { t, message, rights, perms, quick, developerMode, actions, element } = input
  // Made ahead of the branches because a deleted message offers it too. Outside developer mode it
  // is false.
  const copyId: MenuEntry = developerMode && {
    id: 'copy-id',
    icon: 'copy',
    label: t('menu.copyId'),
    onSelect: () => actions.copyId(message),
  }
  // Retrying is for a failed message; discarding is offered in any local state.
  if (message.local) {
    return cleanMenuEntries([
      message.local === 'failed' && {
        id: 'retry',
        icon: 'refresh',
        label: t('menu.retry'),
        onSelect: () => actions.retry(message),
      },
      {
        id: 'discard',
        icon: 'delete',
        label: t('menu.discard'),
        danger: true,
        onSelect: () => actions.discard(message),
      },
    ])
  }
  if (message.deleted) return cleanMenuEntries([copyId])

  // The element is looked up on selection, not when the menu is built. If the row has no element
  // by then, no picker opens.
  const pickReaction = () => {
    const anchor = element()
    if (anchor) actions.openReactionPicker(message, anchor)
  }
  // A message with a thread is not threadable, so opening and starting do not appear together.
  const { thread } = message
  return cleanMenuEntries([
    perms.react && {
      id: 'react',
      icon: 'reaction',
      label: t('menu.react'),
      sheetLayout: 'row',
      items: [
        ...quick.map((emoji) => ({ id: emoji, label: emoji, onSelect: () => actions.react(message, emoji) })),
        '-',
        { id: 'more-reactions', icon: 'reaction', label: t('menu.moreReactions'), onSelect: pickReaction },
      ],
    },
    perms.send && { id: 'reply', icon: 'reply', label: t('menu.reply'), onSelect: () => actions.reply(message) },
    thread && {
      id: 'open-thread',
      icon: 'thread',
      label: t('menu.openThread'),
      onSelect: () => actions.openThread(thread.id),
    },
    rights.threadable && {
      id: 'thread',
      icon: 'thread',
      label: t('menu.thread'),
      onSelect: () => actions.startThread(message),
    },
    rights.publishable && {
      id: 'publish',
      icon: 'announcement',
      label: t('announce.publish'),
      onSelect: () => actions.crosspost(message),
    },
    rights.editable && {
      id: 'edit',
      icon: 'edit',
      label: t('menu.edit'),
      onSelect: () => actions.edit(message.id),
    },
    perms.pin && {
      id: 'pin',
      icon: message.pinned ? 'unpin' : 'pin',
      label: t(message.pinned ? 'menu.unpin' : 'menu.pin'),
      onSelect: () => actions.togglePin(message),
    },
    {
      id: 'mark-unread',
      icon: 'eye',
      label: t('menu.markUnread'),
      onSelect: () => actions.markUnread(message),
    },
    saveMenuEntry(t, message),
    '-',
    message.content !== '' && {
      id: 'copy-text',
      icon: 'copy',
      label: t('menu.copyText'),
      onSelect: () => actions.copyText(message),
    },
    { id: 'copy-link', icon: 'link', label: t('menu.copyLink'), onSelect: () => actions.copyLink(message) },
    !rights.mine &&
      canShow('report') &&
      (message.author !== null || !!message.webhookId) && {
        id: 'report',
        icon: 'report',
        label: t('menu.report'),
        onSelect: () => openReport({ kind: 'message', message }),
      },
    '-',
    rights.deletable && {
      id: 'delete',
      icon: 'delete',
      label: t('menu.delete'),
      danger: true,
      // Shift is read when the entry runs, so it may be pressed after the menu has opened. The
      // result of remove is not awaited here.
      onSelect: () => void actions.remove(message, isShiftHeld()),
    },
    '-',
    copyId,
  ])
}
