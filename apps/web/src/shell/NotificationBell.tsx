import { CountIconButton, type CountIconButtonProps, ResponsivePopover } from '@kelva/ui'
import { useCallback, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { NotificationCenter } from '../core/frame/shellModules'
import { useGatewayStore } from '../core/realtime/store'
import { NotificationSkeletons } from './NotificationSkeletons'
import './notificationBell.css'

/** The button of the notification centre, with the number of unread notifications. Used in the bars above pages. */
export function NotificationBell({ size }: Pick<CountIconButtonProps, 'size'>) {
  const { t } = useTranslation('notifications')
  const count = useGatewayStore((state) => state.unreadNotifications.all)
  const { pathname } = useLocation()
  const [open, setOpen] = useState(false)
  const close = useCallback(() => setOpen(false), [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: some pages share their bar with the next one.
  useEffect(close, [pathname])
  return (
    <ResponsivePopover
      open={open}
      onOpenChange={setOpen}
      side="bottom"
      align="end"
      label={t('title')}
      className="bell-popover"
      trigger={
        <CountIconButton
          icon="inbox"
          label={t('bell')}
          count={count}
          countLabel={(unread) => t('bellUnread', { count: unread })}
          size={size}
          active={open}
          onPointerEnter={NotificationCenter.preload}
        />
      }
    >
      <NotificationCenter onClose={close} placeholder={<NotificationSkeletons />} />
    </ResponsivePopover>
  )
}
