/*
 * Asks for confirmation and deletes a channel or category. The channel is read from the store
 * once, on mount, so that the texts and the redirect still work after the store has dropped it.
 */
import type { Snowflake } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { locallyDeletedChannels } from '../../../core/communities/communityChannels'
import { useGatewayStore } from '../../../core/realtime/store'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { deleteChannel } from './api'

export function DeleteChannelModal({ channelId, onClose }: { channelId: Snowflake; onClose: () => void }) {
  const { t } = useTranslation('community')
  const navigate = useNavigate()
  const { toast } = useToast()
  // The event removes the channel from the store, often before the answer to the request arrives.
  const [channel] = useState(() => useGatewayStore.getState().channels[channelId])
  // Closes the dialog if the channel was already gone on opening. This is an effect because the
  // parent's state must not be changed during rendering.
  useEffect(() => {
    if (!channel) onClose()
  }, [channel, onClose])
  if (!channel) return null

  const { name = '', communityId } = channel
  const text = (key: string) => t(`deleteChannel.${key}${channel.type === 'CATEGORY' ? 'Category' : ''}`, { name })

  async function confirm() {
    // Marked before the request, since the deletion event can arrive ahead of the answer. A
    // failure takes the mark back, and the rethrown error reaches the confirm dialog.
    locallyDeletedChannels.add(channelId)
    try {
      await deleteChannel(channelId)
    } catch (error) {
      locallyDeletedChannels.delete(channelId)
      throw error
    }
    toast({ tone: 'success', title: text('done') })
    // Compares whole path segments, so channel 12 doesn't match `/c/9/123`.
    const isOpen = window.location.pathname.split('/').includes(channelId)
    // Replaces the history entry, so that going back doesn't lead to the deleted channel.
    if (isOpen && communityId) navigate(`/c/${communityId}`, { replace: true })
  }

  return (
    <AsyncConfirmDialog
      title={text('title')}
      description={text('description')}
      confirmLabel={text('confirm')}
      destructive
      onConfirm={confirm}
      onClose={onClose}
    />
  )
}
