/** Requests about personal data, and legal holds. */
import type { LegalHolds, PrivacyRequestPage } from '@kelva/contract/staff/privacy'
import {
  LegalHoldRequest,
  PrivacyQuery,
  PrivacyRequestCreate,
  PrivacyRequestUpdate,
  ReasonRequest,
} from '@kelva/contract/staff/requests'
import { body, type Family, newestPage, param, query } from '../http'
import {
  addPrivacyRequest,
  askForRelease,
  changePrivacyRequest,
  holdView,
  placeHold,
  privacyRequests,
  privacyRequestView,
} from '../staff/privacy'

/**
 * Handles requests about personal data and the legal holds on record. Each route checks the
 * permission, reads its input and leaves the work to the privacy functions, which receive the
 * acting account. Requests and the list of holds need 'privacy.manage', while placing or releasing
 * a hold goes through staff.change with 'legal.holds'.
 */
export const staffPrivacy: Family = (app, platform) => {
  const { staff } = platform

  app.get('/staff/privacy/requests', (c) => {
    staff.enter(c, 'privacy.manage')
    const { filter, ...page } = query(c, PrivacyQuery)
    const { world } = platform
    // The list follows the chosen filter, but the two counts below are taken afresh from all
    // requests, so they do not change when another filter is picked.
    const found = privacyRequests(world, filter)
    return c.json({
      ...newestPage(found, page, (request) => privacyRequestView(platform, request)),
      counts: { open: privacyRequests(world, 'open').length, overdue: privacyRequests(world, 'overdue').length },
    } satisfies PrivacyRequestPage)
  })

  app.post('/staff/privacy/requests', async (c) => {
    const actor = staff.enter(c, 'privacy.manage')
    // The body is awaited before addPrivacyRequest is called, so input that fails its schema
    // creates nothing.
    return c.json(privacyRequestView(platform, addPrivacyRequest(platform, actor, await body(c, PrivacyRequestCreate))))
  })

  app.patch('/staff/privacy/requests/:id', async (c) => {
    const actor = staff.enter(c, 'privacy.manage')
    changePrivacyRequest(platform, actor, param(c, 'id'), await body(c, PrivacyRequestUpdate))
    return c.body(null, 204)
  })

  app.get('/staff/privacy/holds', (c) => {
    const viewer = staff.enter(c, 'privacy.manage')
    // A map keeps the order of insertion, so reversing a copy puts the holds added last at the top
    // of both lists.
    const holds = [...platform.world.staff.holds.values()].reverse()
    // releasedAt alone decides the list: null means active, anything else released. Each hold
    // therefore appears in exactly one of the two.
    const views = (isReleased: boolean) =>
      holds
        .filter(({ releasedAt }) => (releasedAt !== null) === isReleased)
        .map((hold) => holdView(platform, hold, viewer))
    return c.json({ active: views(false), released: views(true) } satisfies LegalHolds)
  })

  app.post('/staff/privacy/holds', async (c) => {
    const actor = staff.change(c, 'legal.holds')
    placeHold(platform, actor, await body(c, LegalHoldRequest))
    return c.body(null, 204)
  })

  app.post('/staff/privacy/holds/:id/release', async (c) => {
    const actor = staff.change(c, 'legal.holds')
    const { reason } = await body(c, ReasonRequest)
    // What askForRelease returns is passed on to the caller, where placing a hold answers with an
    // empty 204.
    return c.json(askForRelease(platform, actor, param(c, 'id'), reason))
  })
}
