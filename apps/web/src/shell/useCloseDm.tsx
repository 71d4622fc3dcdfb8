import type { DmChannel } from '@kelva/contract/records'
import { useToast } from '@kelva/ui'
import { type ReactNode, useState } from 'react'
import { closeDm, dmDisplayName, useSocialErrorText } from '../core/people/conversations'
import { useGatewayStore } from '../core/realtime/store'
import { useCloseTo } from '../core/routes/useAddress'
import { useI18nNamespace } from '../core/texts/i18n'
import { AsyncConfirmDialog } from './parts/AsyncConfirmDialog'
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
  const closeTo = useCloseTo()
  const [group, setGroup] = useState<DmChannel | null>(null)
  useOnHistoryMove(() => setGroup(null))

  async function close({ id }: DmChannel) {
    await closeDm(id)
    if (`${location.pathname}/`.startsWith(`/messages/${id}/`)) closeTo('/messages')
  }

  const { users, me } = useGatewayStore.getState()
  return {
    requestClose(dm) {
      if (dm.type === 'GROUP_DM') return setGroup(dm)
      const toastId = `close-${dm.id}`
      dismiss(toastId)
      close(dm).catch((error) => toast({ id: toastId, tone: 'error', title: errorText(error) }))
    },
    dialog: group && (
      <AsyncConfirmDialog
        title={t('group.leaveTitle', { name: dmDisplayName(group, users, t('dm.unnamed')) })}
        description={t(group.ownerId === me?.id ? 'group.leaveOwner' : 'group.leaveBody')}
        confirmLabel={t('group.leave')}
        destructive
        errorText={errorText}
        onConfirm={() => close(group)}
        onClose={() => setGroup(null)}
      />
    ),
  }
}
