/** What the staff have switched off for everybody is refused, whoever asks. It comes before all other families. */
import type { FeatureFlags } from '@kelva/contract/platformConfig'
import type { Family } from '../http'
import { requireFeature } from '../staff/settings'

/** Where a feature has addresses of its own. Calls, recordings and salons that run may go on, so they look for themselves. */
const ADDRESSES: readonly (readonly [address: string, feature: keyof FeatureFlags])[] = [
  ['/gifs/trending', 'gifs'],
  ['/gifs/search', 'gifs'],
  ['/boards/*', 'boards'],
  ['/communities/:id/boards', 'boards'],
  ['/arena/*', 'arena'],
]

export const switches: Family = (app, platform) => {
  for (const [address, feature] of ADDRESSES) {
    app.use(address, (_, next) => {
      requireFeature(platform.world, feature)
      return next()
    })
  }
}
