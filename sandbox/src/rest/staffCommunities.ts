/** The staff find communities, and decide on their badge, their place on Discover and whether they stay open. */

import type { StaffCommunityRow } from '@kelva/contract/staff/accounts'
import type { StaffPage } from '@kelva/contract/staff/governance'
import { CommunitiesQuery, CommunityChangeRequest, ReasonRequest } from '@kelva/contract/staff/requests'
import type { StaffPermission } from '@kelva/contract/staff/roles'
import { foldForSearch } from '@kelva/shared/folding'
import type { Context } from 'hono'
import { body, type Env, type Family, pageOf, param, query } from '../http'
import { conflict, unknown } from '../refusals'
import { anyCommunity, communityDetail, communityRow, everyCommunity } from '../staff/communities'
import { communityTarget, liftCommunitySuspension, suspendCommunity } from '../staff/suspensions'

/**
 * Lets staff search communities, look at one, change its standing, and suspend or reopen it. The
 * search works on finished rows, while the other routes fetch the community itself and fail if the
 * id is unknown. Changes are made in place on the community and logged with their reason.
 * Suspension is tracked apart from the community, in platform.world.staff.suspendedCommunities.
 */
export const staffCommunities: Family = (app, platform) => {
  const { staff } = platform
  const requireAny = (id: string) => {
    const community = anyCommunity(platform.world, id)
    if (!community) throw unknown('COMMUNITY')
    return community
  }
  const isSuspended = (id: string) => platform.world.staff.suspendedCommunities.has(id)

  app.get('/staff/communities', (c) => {
    staff.enter(c, 'communities.view')
    const { q, filter, sort, cursor, limit } = query(c, CommunitiesQuery)
    // A slug may be typed as a path, so "/oyun" is searched for as "oyun".
    const folded = foldForSearch(q.replace(/^\//, ''))
    // The filter is itself the name of a field in the row, and the row passes if that field is
    // truthy. An id must equal the query exactly, while name and slug need only contain it; an
    // empty query therefore fits every row.
    const fits = ({ id, name, slug, ...row }: StaffCommunityRow) =>
      (filter === 'all' || row[filter]) &&
      (id === q || [name, slug].some((text) => foldForSearch(text).includes(folded)))
    // Rows are built before filtering because the filter and the search read fields of the row.
    const found = everyCommunity(platform.world)
      .map((community) => communityRow(platform, community))
      .filter(fits)
      .sort((a, b) =>
        sort === 'members' ? b.memberCount - a.memberCount : Date.parse(b.createdAt) - Date.parse(a.createdAt),
      )
    return c.json(pageOf(found, cursor, limit) satisfies StaffPage<StaffCommunityRow>)
  })

  app.get('/staff/communities/:id', (c) => {
    const viewer = staff.enter(c, 'communities.view')
    return c.json(communityDetail(platform, requireAny(param(c, 'id')), viewer))
  })

  app.patch('/staff/communities/:id', async (c) => {
    const actor = staff.change(c, 'communities.moderate')
    const community = requireAny(param(c, 'id'))
    const { reason, ...change } = await body(c, CommunityChangeRequest)
    // Collects the earlier values of just the fields that were sent, so old and new in the log
    // have the same keys. It must run before the assignment below.
    const old = Object.fromEntries(Object.keys(change).map((name) => [name, community[name as keyof typeof change]]))
    Object.assign(community, change)
    // A blocked community cannot remain discoverable. This looks at the community and not at the
    // request, so a block set by an earlier change counts too.
    if (community.discoveryBlocked) community.discoverable = false
    // For a suspended community the change is stored and logged, but not passed to
    // communityChanged.
    if (!isSuspended(community.id)) platform.communityChanged(community)
    staff.log(actor, 'COMMUNITY_UPDATE', communityTarget(community), { reason, old, new: change })
    return c.body(null, 204)
  })

  /** Who acts, on which, and why. */
  const enter = async (c: Context<Env>, permission: StaffPermission) => {
    // The permission is checked first and the community second; the body is read only when both
    // have passed.
    const actor = staff.change(c, permission)
    const community = requireAny(param(c, 'id'))
    return { actor, community, ...(await body(c, ReasonRequest)) }
  }

  app.post('/staff/communities/:id/suspend', async (c) => {
    const { actor, community, reason } = await enter(c, 'communities.suspend')
    return c.json(suspendCommunity(platform, actor, community, { reason }))
  })

  app.post('/staff/communities/:id/unsuspend', async (c) => {
    const { actor, community, reason } = await enter(c, 'communities.suspend')
    // Only a standing suspension can be lifted, so a repeated request gets a conflict and makes no
    // second lift.
    if (!isSuspended(community.id)) throw conflict('Bu topluluk askıda değil.')
    liftCommunitySuspension(platform, actor, community, reason)
    return c.body(null, 204)
  })
}
