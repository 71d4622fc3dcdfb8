/** How a community guards itself against strangers. */
import { safetySettingsPatchSchema } from '@kelva/contract/moderationRequests'
import { body, type Family, me, param } from '../http'
import { safetyChanged, safetyView } from '../moderation/safety'
import { requireCommunity } from '../rights'

/**
 * Lets an account with MANAGE_COMMUNITY read and change a community's safety settings. Both routes
 * pass through requireCommunity before they touch anything. A change is merged into the community
 * in place, logged, passed to safetyChanged, and answered with the new view.
 */
export const safety: Family = (app, platform) => {
  app.get('/communities/:id/safety', (c) => {
    const { community } = requireCommunity(platform.world, param(c, 'id'), me(c).user.id, 'MANAGE_COMMUNITY')
    return c.json(safetyView(community, platform.now()))
  })

  app.patch('/communities/:id/safety', async (c) => {
    const { id: userId } = me(c).user
    const { community } = requireCommunity(platform.world, param(c, 'id'), userId, 'MANAGE_COMMUNITY')
    const change = await body(c, safetySettingsPatchSchema)
    const before = safetyView(community, platform.now())
    const { verificationLevel, explicitContentFilter, ...guards } = change
    // These two levels lie on the community itself, the other guards in community.safety. The
    // fallback keeps the present level when the request omits it, since Object.assign would copy
    // an undefined over it.
    Object.assign(community, {
      verificationLevel: verificationLevel ?? community.verificationLevel,
      explicitContentFilter: explicitContentFilter ?? community.explicitContentFilter,
    })
    Object.assign(community.safety, guards)
    platform.log(community, userId, 'COMMUNITY_UPDATE', community.id, { before, after: change })
    safetyChanged(platform, community)
    return c.json(safetyView(community, platform.now()))
  })
}
