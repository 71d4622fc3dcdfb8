/** The platform itself, as its staff see it: the overview, what it runs on, and its desktop apps. */
import type { StaffRangeDays } from '@kelva/contract/staff/choices'
import { MinVersionRequest, RangeQuery } from '@kelva/contract/staff/requests'
import { body, type Family, query } from '../http'
import { staffOverview, systemHealth } from '../staff/overview'
import { releasesView, requestMinVersion } from '../staff/releases'

/**
 * Connects the staff pages about the platform with the functions that build them. Each route first
 * passes the staff check for its own permission and hands the resulting account on, so that the
 * view or the change is made for that person. The one route that changes something uses
 * staff.change and takes a reason.
 */
export const staffPlatform: Family = (app, platform) => {
  app.get('/staff/overview', (c) => {
    const viewer = platform.staff.enter(c, 'overview.view')
    const { days } = query(c, RangeQuery)
    return c.json(staffOverview(platform, viewer, days as StaffRangeDays))
  })

  // Arguments are evaluated first, so the permission check has passed before systemHealth starts.
  app.get('/staff/system', (c) => c.json(systemHealth(platform, platform.staff.enter(c, 'system.view'))))

  app.get('/staff/releases', (c) => c.json(releasesView(platform, platform.staff.enter(c, 'settings.view'))))

  app.post('/staff/releases/min-version', async (c) => {
    const actor = platform.staff.change(c, 'settings.manage')
    const { version, reason } = await body(c, MinVersionRequest)
    return c.json(requestMinVersion(platform, actor, version, reason))
  })
}
