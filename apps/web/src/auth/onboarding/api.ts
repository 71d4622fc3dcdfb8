import type { Snowflake, User } from '@kelva/contract/records'
import type { OnboardingState, ProfilePatch, UserSettingsPatch } from '@kelva/contract/userSettings'
import { takeMe } from '../../core/account/takeMe'
import { api } from '../../core/server/api'
import type { OnboardingStep } from './steps'

/** Somebody the user may know. */
export interface PeopleSuggestion {
  user: Pick<User, 'id' | 'username' | 'displayName' | 'avatarUrl' | 'avatarArt'>
  friend: boolean
  mutualCommunityIds: Snowflake[]
  mutualFriendCount: number
}

export const ONBOARDING_SUGGESTION_LIMIT = 8
const PEOPLE_SEARCH_LIMIT = 8

/** Notes how far the person is. Never rejects, since nothing depends on it. */
export async function saveOnboardingStep(
  step: OnboardingStep,
  more?: Partial<Omit<OnboardingState, 'step'>>,
): Promise<void> {
  const patch: UserSettingsPatch = { onboarding: { step, ...more } }
  await api.patch('/users/@me/settings', patch).catch(() => {})
}

export const saveProfile = (patch: ProfilePatch) => takeMe(() => api.patch<User>('/users/@me', patch))

export const fetchSuggestions = (signal: AbortSignal) =>
  api.get<PeopleSuggestion[]>('/users/@me/suggestions', { signal, query: { limit: ONBOARDING_SUGGESTION_LIMIT } })

export const searchPeople = (q: string, signal: AbortSignal) =>
  api.get<PeopleSuggestion[]>('/search/people', { signal, query: { q, limit: PEOPLE_SEARCH_LIMIT } })
