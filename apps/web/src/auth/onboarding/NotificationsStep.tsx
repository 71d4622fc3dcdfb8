/*
 * Offers to turn on system notifications and shows what the permission currently is. The button
 * only asks; the answer comes back through the permission store, which renders the step again. The
 * person can go on whatever they decide.
 */
import { Banner, Button } from '@kelva/ui'
import { useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import {
  getNotificationPermission,
  requestNotificationPermission,
  subscribeNotificationPermission,
} from '../../core/notifications/systemNotifications'
import { OnboardingNav, StepFrame } from './StepFrame'
import type { StepProps } from './steps'

export function NotificationsStep({ onNext, onBack }: StepProps) {
  const { t } = useTranslation('onboarding')
  // Granted and denied each show a banner, default shows the button. For any other value none of
  // the three appears and only the navigation is left.
  const permission = useSyncExternalStore(subscribeNotificationPermission, getNotificationPermission)
  return (
    <StepFrame title={t('notifications.title')} body={t('notifications.body')}>
      {permission === 'granted' && (
        <Banner tone="accent" icon="check">
          {t('notifications.enabled')}
        </Banner>
      )}
      {permission === 'denied' && (
        <Banner tone="warning" icon="bell-off">
          {t('notifications.denied')}
        </Banner>
      )}
      {permission === 'default' && (
        <Button size="lg" icon="inbox" className="onb-ask" onClick={() => void requestNotificationPermission()}>
          {t('notifications.enable')}
        </Button>
      )}
      <OnboardingNav onBack={onBack} onNext={onNext} />
    </StepFrame>
  )
}
