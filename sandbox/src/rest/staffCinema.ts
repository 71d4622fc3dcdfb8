/** How the cinema is doing, and the salons of communities that have lost them. */
import { RangeQuery, ReasonRequest } from '@kelva/contract/staff/requests'
import { body, type Family, param, query } from '../http'
import { unknown } from '../refusals'
import { cinemaOverview, giveSalonsBack } from '../staff/cinema'
import { anyCommunity } from '../staff/communities'

/**
 * Gives staff the cinema figures for a range of days, and gives a community its salons back for a
 * stated reason. The figures and the return itself are worked out in the staff cinema module.
 */
export const staffCinema: Family = (app, platform) => {
  app.get('/staff/cinema/overview', (c) => {
    platform.staff.enter(c, 'overview.view')
    return c.json(cinemaOverview(platform.world, query(c, RangeQuery).days))
  })

  app.post('/staff/communities/:id/cinema-reinstate', async (c) => {
    const actor = platform.staff.change(c, 'communities.suspend')
    const { reason } = await body(c, ReasonRequest)
    const communityId = param(c, 'id')
    // Stops an unknown id with an error before giveSalonsBack is called.
    if (!anyCommunity(platform.world, communityId)) throw unknown('COMMUNITY')
    giveSalonsBack(platform, actor, communityId, reason)
    return c.body(null, 204)
  })
}
