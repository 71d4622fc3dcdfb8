import { Banner, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import { requestNotificationPermission, useNotifyPromptStore } from '../core/notifications/systemNotifications'

interface NotificationPermissionBannerProps {
  /** Also asks before a notification was suppressed. */
  always?: boolean
  className?: string
}

/** Asks for system notifications, until the person has decided or put it off. */
export function NotificationPermissionBanner({ always = false, className }: NotificationPermissionBannerProps) {
  const { t } = useTranslation('notifications')
  const { permission, dismissed, wanted, dismiss } = useNotifyPromptStore()
  if (permission !== 'default' || dismissed || !(always || wanted)) return null
  return (
    <Banner
      tone="accent"
      icon="bell"
      className={className}
      action={
        <>
          <Button size="sm" onClick={() => void requestNotificationPermission()}>
            {t('desktop.enable')}
          </Button>
          <Button size="sm" variant="ghost" onClick={dismiss}>
            {t('desktop.later')}
          </Button>
        </>
      }
    >
      <b>{t('desktop.title')}</b> {t('desktop.body')}
    </Banner>
  )
}
