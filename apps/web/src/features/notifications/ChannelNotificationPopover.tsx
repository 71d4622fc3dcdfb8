import type { Snowflake } from '@kelva/contract/records'
import { IconButton, type IconButtonProps, ResponsivePopover, Skeleton } from '@kelva/ui'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { lazyComponent } from '../../core/frame/lazyCode'
import { useGatewayStore } from '../../core/realtime/store'
import { selectIsMuted } from '../../core/realtime/views'

const ChannelNotificationPanel = lazyComponent(() =>
  import('./ChannelNotificationPanel').then((module) => module.ChannelNotificationPanel),
)

interface ChannelNotificationPopoverProps {
  channelId: Snowflake
  /** Absent for a conversation. */
  communityId?: Snowflake
  size?: IconButtonProps['size']
}

/** The bell in the header of a channel: shows whether the channel itself is muted, and opens its quick settings. */
export function ChannelNotificationPopover({ channelId, communityId, size }: ChannelNotificationPopoverProps) {
  const { t } = useTranslation('notifications')
  const isMuted = useGatewayStore((state) => selectIsMuted(state, channelId))
  const [open, setOpen] = useState(false)
  return (
    <ResponsivePopover
      open={open}
      onOpenChange={setOpen}
      side="bottom"
      align="end"
      label={t('topbar.settings')}
      trigger={
        <IconButton
          icon={isMuted ? 'bell-off' : 'bell'}
          label={t(isMuted ? 'topbar.muted' : 'topbar.settings')}
          size={size}
          state={open ? 'pressed' : undefined}
          onPointerEnter={ChannelNotificationPanel.preload}
        />
      }
    >
      <ChannelNotificationPanel
        channelId={channelId}
        communityId={communityId}
        onClose={() => setOpen(false)}
        placeholder={<Skeleton w={340} h={420} r={0} />}
      />
    </ResponsivePopover>
  )
}
