/** Refuses everything that the staff have switched off. It runs before all other families. */
import type { FeatureFlags } from '@kelva/contract/platformConfig'
import type { Family } from '../http'
import { requireFeature } from '../staff/settings'

/** Features with addresses of their own. Running calls, recordings and salons may continue: their routes check it. */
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
