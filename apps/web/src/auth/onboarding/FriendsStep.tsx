/*
 * Frames the friend finder with the onboarding title and text and puts the navigation below it.
 * Neither button depends on whether a request was sent.
 */
import { useTranslation } from 'react-i18next'
import { FriendsStepPanel } from './FriendsStepPanel'
import { OnboardingNav, StepFrame } from './StepFrame'
import type { StepProps } from './steps'

export function FriendsStep({ onNext, onBack }: StepProps) {
  const { t } = useTranslation('onboarding')
  return (
    <StepFrame title={t('friends.title')} body={t('friends.body')}>
      <FriendsStepPanel />
      <OnboardingNav onBack={onBack} onNext={onNext} />
    </StepFrame>
  )
}
