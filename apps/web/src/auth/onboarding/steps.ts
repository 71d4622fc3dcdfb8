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

/** Stored and compared as they stand, in both languages. */
export const INTEREST_TAGS = [
  'Oyun',
  'Müzik',
  'Film',
  'Yazılım',
  'Tasarım',
  'Fotoğraf',
  'Sanat',
  'Teknoloji',
  'Espor',
  'Kitap',
  'Spor',
  'Çalışma',
  'Anime',
  'Bilim',
  'Seyahat',
] as const

/** What every step is given to move on. */
export interface StepProps {
  onNext: () => void
  onBack: () => void
}
