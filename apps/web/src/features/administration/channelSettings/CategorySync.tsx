/*
 * Compares a channel's permission overwrites with those of its parent category and offers to bring
 * them back in line. CategorySync decides which banner to show, and SyncButton runs the request.
 * Depending on what the change would do, the button either sends it at once or first opens one of
 * two dialogs, both of which confirm with the same function.
 */
import { resolveOverwrite, sameOverwrites } from '@kelva/contract/permissions'
import type { Channel } from '@kelva/contract/records'
import { Banner, Button, useToast } from '@kelva/ui'
import { useState } from 'react'
import { isPrivateChannel } from '../../../core/realtime/permissions'
import { useGatewayStore } from '../../../core/realtime/store'
import { useI18nNamespace } from '../../../core/texts/i18n'
import { AsyncConfirmDialog } from '../../../shell/parts/AsyncConfirmDialog'
import { useAction } from '../../../shell/parts/useAction'
import { syncWithCategory } from './api'
import { LockOutDialog, locksUserOut } from './lockOut'
import { overwritesById } from './overwrites'

interface CategorySyncProps {
  channel: Channel
  /** Unsaved edits would afterwards be applied to other permissions. */
  isDirty: boolean
}

/** Shows whether a channel still has the permissions of its category, with a button that restores them. */
export function CategorySync({ channel, isDirty }: CategorySyncProps) {
  const { t } = useI18nNamespace('community')
  // Undefined both for a channel without a category and for one whose category is not in the
  // store. Either way nothing is rendered further down.
  const parent = useGatewayStore((state) => (channel.parentId ? state.channels[channel.parentId] : undefined))
  if (channel.type === 'CATEGORY') return <Banner icon="info">{t('channelSettings.categoryNote')}</Banner>
  if (!parent) return null
  // Both lists go through the same conversion before they are compared, because sameOverwrites is
  // given resolved overwrites and not the records as stored.
  const [own, inherited] = [channel, parent].map(({ overwrites }) => overwrites.map(resolveOverwrite))
  if (sameOverwrites(own!, inherited!)) {
    return (
      <Banner tone="accent" icon="check">
        {t('channelSettings.syncedWith', { name: parent.name })}
      </Banner>
    )
  }
  return (
    <Banner tone="warning" icon="warning" action={<SyncButton channel={channel} parent={parent} disabled={isDirty} />}>
      {t('channelSettings.notSynced', { name: parent.name })}
    </Banner>
  )
}

function SyncButton({ channel, parent, disabled }: { channel: Channel; parent: Channel; disabled: boolean }) {
  const { t } = useI18nNamespace('community')
  const { toast } = useToast()
  const { isBusy, run } = useAction()
  // Which question is open, if any. One value for both dialogs means that they can never be open
  // together.
  const [asking, setAsking] = useState<'lockOut' | 'opening' | null>(null)
  const stopAsking = () => setAsking(null)

  // Shared by the direct path and both dialogs. The toast comes after the await, so a rejected
  // request shows no success.
  async function sync() {
    await syncWithCategory(channel.id)
    toast({ id: 'cs-saved', tone: 'success', title: t('channelSettings.synced') })
  }

  // The opening question comes first, so a sync that would both open a private channel and lock
  // the user out asks only about the opening. The lock-out test reads the parent's overwrites, as
  // those are what the channel is to be synced with. For example, a private channel in a public
  // category asks about opening, while a public one goes on to the lock-out test and, if that is
  // false, is synced immediately.
  function begin() {
    // Asks first, since what people get to see or lose by this cannot be undone.
    if (isPrivateChannel(channel) && !isPrivateChannel(parent)) setAsking('opening')
    else if (locksUserOut(parent.communityId!, overwritesById(parent))) setAsking('lockOut')
    else void run(sync)
  }
  return (
    <>
      <Button size="sm" variant="secondary" loading={isBusy} disabled={disabled} onClick={begin}>
        {t('channelSettings.syncNow')}
      </Button>
      {asking === 'lockOut' && <LockOutDialog onConfirm={sync} onClose={stopAsking} />}
      {asking === 'opening' && (
        <AsyncConfirmDialog
          title={t('channelSettings.openingTitle')}
          description={t('channelSettings.openingBody', { name: parent.name })}
          confirmLabel={t('channelSettings.syncNow')}
          destructive
          onConfirm={sync}
          onClose={stopAsking}
        />
      )}
    </>
  )
}
