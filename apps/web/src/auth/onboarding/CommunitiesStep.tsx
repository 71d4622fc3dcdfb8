/*
 * Puts the onboarding buttons under the community suggestions by passing them to the panel as
 * children.
 */
import { CommunitiesStepPanel } from './CommunitiesStepPanel'
import { OnboardingNav } from './StepFrame'
import type { StepProps } from './steps'

export function CommunitiesStep({ onNext, onBack }: StepProps) {
  return (
    <CommunitiesStepPanel>
      <OnboardingNav onBack={onBack} onNext={onNext} />
    </CommunitiesStepPanel>
  )
}
