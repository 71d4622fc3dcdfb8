/*
 * Builds the message menu's entry for saving and carries out its choice. The state read while
 * building decides the label, the check mark and the direction of the change, and toggleSaved
 * reports the outcome as a toast.
 */
import type { MessageRecord } from '@kelva/contract/records'
import type { MenuItem } from '@kelva/ui'
import type { TFunction } from 'i18next'
import { notificationText, toastActionError } from '../../../core/notifications/mutes'
import { setSaved, useSavedMessagesStore } from './savedMessages'

async function toggleSaved({ id, channelId }: MessageRecord, wasSaved: boolean): Promise<void> {
  try {
    await setSaved(id, channelId, !wasSaved)
    const title = notificationText(wasSaved ? 'savedMsg.removed' : 'savedMsg.added')
    window.dispatchEvent(new CustomEvent('kelva:notif-toast', { detail: { tone: 'success', title } }))
  } catch (error) {
    toastActionError(error)
  }
}

/** The menu entry that keeps a message for later, or gives it up. */
export function saveMenuEntry(t: TFunction, message: MessageRecord): MenuItem {
  // A one-time read, not a subscription. What the store has learned wins over the mark the message
  // was loaded with.
  const isSaved = useSavedMessagesStore.getState().isSaved(message.id, message.saved)
  return {
    id: 'save',
    icon: 'save',
    label: isSaved ? notificationText('savedMsg.unsave') : t('menu.save'),
    checked: isSaved || undefined,
    // Passes on the state the label was built from, so the click does what the entry said.
    onSelect: () => void toggleSaved(message, isSaved),
  }
}
