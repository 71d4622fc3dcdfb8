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

/** The props that every step uses to move on. */
export interface StepProps {
  onNext: () => void
  onBack: () => void
}
