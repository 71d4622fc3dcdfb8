export const ONBOARDING_STEPS = [
  'welcome',
  'profile',
  'interests',
  'friends',
  'communities',
  'voice',
  'notifications',
  'done',
] as const

export type OnboardingStep = (typeof ONBOARDING_STEPS)[number]

/** What every step is given to move on. */
export interface StepProps {
  onNext: () => void
  onBack: () => void
}
