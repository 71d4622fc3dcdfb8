import type { DmChannel } from '@kelva/contract/records'
import { ConfirmDialog, useToast } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { useNavigate } from 'react-router'
import { closeDm, dmDisplayName, useSocialErrorText } from '../core/people/conversations'
import { useGatewayStore } from '../core/realtime/store'
import { useI18nNamespace } from '../core/texts/i18n'
import { useOnHistoryMove } from './useOnHistoryMove'

interface DmClosing {
  /** Closes a conversation with one person at once and asks before leaving a group. */
  requestClose: (dm: DmChannel) => void
  /** The question; the caller renders it once. */
  dialog: ReactNode
}

export function useCloseDm(): DmClosing {
  const { t } = useI18nNamespace('social')
  const { toast, dismiss } = useToast()
  const errorText = useSocialErrorText()
  const navigate = useNavigate()
  const [group, setGroup] = useState<DmChannel | null>(null)
  // Outlives `group`, so that the dialog keeps its words while it fades out.
  const [named, setNamed] = useState<DmChannel | null>(null)
  useOnHistoryMove(() => setGroup(null))

  async function close({ id }: DmChannel) {
    const toastId = `close-${id}`
    dismiss(toastId)
    try {
      await closeDm(id)
    } catch (error) {
      toast({ id: toastId, tone: 'error', title: errorText(error) })
      throw error
    }
    if (`${location.pathname}/`.startsWith(`/messages/${id}/`)) navigate('/messages')
  }

  const { users, me } = useGatewayStore.getState()
  return {
    requestClose(dm) {
      if (dm.type !== 'GROUP_DM') return void close(dm).catch(() => {})
      setNamed(dm)
      setGroup(dm)
    },
    dialog: named && (
      <ConfirmDialog
        open={group !== null}
        onOpenChange={(open) => !open && setGroup(null)}
        title={t('group.leaveTitle', { name: dmDisplayName(named, users, t('dm.unnamed')) })}
        description={t(named.ownerId === me?.id ? 'group.leaveOwner' : 'group.leaveBody')}
        confirmLabel={t('group.leave')}
        destructive
        // The toast has told of a failure; the rejection keeps the question open.
        onConfirm={() => close(named)}
      />
    ),
  }
}
