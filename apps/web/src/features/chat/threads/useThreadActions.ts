/*
 * Builds a thread's menu and the calls behind its entries. Changes go through the thread store
 * inside `run`, which hands them to useAction with the text for success. Renaming and deleting
 * only open a dialog from the menu; the deletion itself is the returned `remove`, which the caller
 * starts.
 */
import { type MenuEntry, useToast } from '@kelva/ui/index'
import { useTranslation } from 'react-i18next'
import { threadPath } from '../../../core/communities/threadPath'
import { copyText } from '../../../core/host/clipboard'
import { linkOrigin } from '../../../core/host/config'
import { selectHasChannelPermission } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { stillHere } from '../../../core/routes/stillHere'
import { useCloseTo } from '../../../core/routes/useAddress'
import { useAction } from '../../../shell/parts/useAction'
import type { ThreadPartProps } from './ThreadHeader'
import { useThreadStore } from './threadStore'

/** The actions in a thread's header, by the user's rights in the channel above it. */
export function useThreadActions(
  { communityId, parent, thread, mode }: ThreadPartProps,
  openDialog: (dialog: 'rename' | 'delete') => void,
) {
  const { t } = useTranslation('threads')
  const { toast } = useToast()
  const closeTo = useCloseTo()
  const { isBusy, run: send } = useAction(t('actions.failed'))
  const { id, ownerId, locked, archived } = thread
  const { update, remove } = useThreadStore.getState()
  const run = (action: () => Promise<unknown>, doneText?: string) => send(action, { done: doneText })

  async function copyLink() {
    // Both outcomes use the same toast id, and a failed copy is told by the result, not by an
    // exception.
    const isCopied = await copyText(linkOrigin + threadPath(communityId, parent.id, id))
    if (isCopied) toast({ id: 'thread-link', tone: 'success', title: t('actions.copied') })
    else toast({ id: 'thread-link', tone: 'error', title: t('actions.failed') })
  }

  function menu(): MenuEntry[] {
    // Rights are read each time the menu is built, without subscribing the header to the gateway
    // store. An entry whose condition fails stays in the list as false.
    const state = useGatewayStore.getState()
    const isManager = selectHasChannelPermission(state, parent.id, 'MANAGE_THREADS')
    const isOwner = ownerId === state.me?.id
    // A lock takes renaming, closing and reopening from the owner, but not deletion. A manager
    // keeps them all.
    const mayEdit = isManager || (isOwner && !locked)
    /** The words for a thread, or for a forum post. */
    const text = (key: string) => t(`actions.${key}${mode === 'post' ? 'Post' : ''}`)
    // In post mode `text('close')` looks up `actions.closePost`, otherwise `actions.close`.
    return [
      mayEdit && { id: 'rename', icon: 'edit', label: t('actions.rename'), onSelect: () => openDialog('rename') },
      mayEdit &&
        (archived
          ? {
              id: 'reopen',
              icon: 'refresh',
              label: text('reopen'),
              onSelect: () => run(() => update(id, { archived: false }), t('actions.reopened')),
            }
          : {
              id: 'close',
              icon: 'save',
              label: text('close'),
              onSelect: () => run(() => update(id, { archived: true }), t('actions.closed')),
            }),
      isManager && {
        id: locked ? 'unlock' : 'lock',
        icon: 'lock',
        label: t(locked ? 'actions.unlock' : 'actions.lock'),
        onSelect: () => run(() => update(id, { locked: !locked }), t(locked ? 'actions.unlocked' : 'actions.locked')),
      },
      (mayEdit || isManager) && '-',
      { id: 'link', icon: 'link', label: t('actions.copyLink'), onSelect: () => void copyLink() },
      (isOwner || isManager) && '-',
      (isOwner || isManager) && {
        id: 'delete',
        icon: 'delete',
        label: text('delete'),
        danger: true,
        onSelect: () => openDialog('delete'),
      },
    ]
  }

  return {
    isBusy,
    run,
    menu,
    /** Deletes the thread and leaves its page. */
    async remove() {
      // Taken before the wait, so that a user who has moved on meanwhile is not pulled away from
      // the new page. If the deletion fails, the error goes to the caller and the page stays.
      const isHere = stillHere()
      await remove(id)
      if (isHere()) closeTo(`/c/${communityId}/${parent.id}`)
    },
  }
}
