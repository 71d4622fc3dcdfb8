/*
 * Shows a button for following a channel and, after a click, the dialog that picks the target. The
 * dialog is a lazy component and is mounted only while isOpen holds, so its request for followers
 * starts with the click and each opening begins with fresh state.
 */
import type { Snowflake } from '@kelva/contract/records'
import { Button, IconButton, useTopbarContext } from '@kelva/ui'
import { useState } from 'react'
import { lazyComponent } from '../../../core/frame/lazyCode'
import { useI18nNamespace } from '../../../core/texts/i18n'

const FollowChannelDialog = lazyComponent(
  () => import('./FollowChannelDialog').then((module) => module.FollowChannelDialog),
  ['chat'],
)

/** In the header of an announcement channel: lets its announcements arrive in another channel. */
export function FollowChannelButton({ channelId, channelName }: { channelId: Snowflake; channelName: string }) {
  const { t } = useI18nNamespace('chat')
  const { compact } = useTopbarContext()
  const [isOpen, setIsOpen] = useState(false)
  // Shared by both forms, so the compact icon and the full button open the same dialog and
  // announce it alike.
  const button = { 'aria-haspopup': 'dialog', onClick: () => setIsOpen(true) } as const
  return (
    <>
      {compact ? (
        <IconButton icon="announcement" label={t('announce.follow')} {...button} />
      ) : (
        <Button size="sm" variant="secondary" icon="announcement" {...button}>
          {t('announce.follow')}
        </Button>
      )}
      {isOpen && <FollowChannelDialog sourceId={channelId} sourceName={channelName} onClose={() => setIsOpen(false)} />}
    </>
  )
}
