/*
 * Shows one of four banners, chosen by the notification permission in a shared store. The value is
 * read through the store's hook, so an answer that updates the store also swaps the banner. A test
 * notification is offered once permission is granted, and a button that asks for it while the user
 * has not decided.
 */
import { Banner, Button } from '@kelva/ui'
import { useTranslation } from 'react-i18next'
import {
  requestNotificationPermission,
  showSystemNotification,
  useNotifyPromptStore,
} from '../../../core/notifications/systemNotifications'

/** Whether the system allows notifications, and how the user can allow them. */
export function PermissionBanner() {
  const { t } = useTranslation('notifications')
  const permission = useNotifyPromptStore((state) => state.permission)

  const test = () =>
    showSystemNotification({ title: t('settings.testTitle'), body: t('settings.testBody'), tag: 'kelva-test' })

  switch (permission) {
    case 'unsupported':
      return (
        <Banner tone="warning" icon="warning">
          {t('settings.permUnsupported')}
        </Banner>
      )
    case 'denied':
      return (
        <Banner tone="warning" icon="bell-off">
          {t('settings.permDenied')}
        </Banner>
      )
    case 'granted':
      return (
        <Banner
          tone="accent"
          icon="check"
          action={
            <Button variant="secondary" size="sm" onClick={test}>
              {t('settings.test')}
            </Button>
          }
        >
          {t('settings.permGranted')}
        </Banner>
      )
    // Covers the state in which the user has not answered yet. The denied case has no such button,
    // because browsers do not prompt again after a refusal; the user has to change it in the
    // system or browser settings.
    default:
      return (
        <Banner
          tone="accent"
          icon="bell"
          action={
            <Button size="sm" onClick={() => void requestNotificationPermission()}>
              {t('settings.permAsk')}
            </Button>
          }
        >
          {t('settings.permDefault')}
        </Banner>
      )
  }
}
