/** What the rest of the application may use of the arena. */
import { lazyComponent } from '../../core/frame/lazyCode'

/** The user's own trust card, for their profile. */
export const ProfileTrustCard = lazyComponent(
  () => import('./trust').then((module) => module.ProfileTrustCard),
  ['arena'],
)
