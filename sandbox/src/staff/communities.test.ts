// @vitest-environment node

import type { StaffCommunityDetail, StaffCommunityRow } from '@kelva/contract/staff/accounts'
import type { ApprovalRequest, StaffPage } from '@kelva/contract/staff/governance'
import { expect, test } from 'vitest'
import { controls, names, north, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Follows two staff decisions on a community from the staff's side and from its owner's. One test
 * blocks a community from Discover and lists it again, the other suspends it with a second
 * person's approval and reopens it. Both sign in the same three people first, and each step builds
 * on the state the previous one left.
 */
const reason = 'Şikayet 815'

/**
 * Only nil and kerem enter a code for sudo. Deniz takes the side of the community's owner.
 */
async function meet() {
  const visitors = (await signInAll('nil', 'kerem', 'deniz')) as [Visitor, Visitor, Visitor]
  for (const visitor of visitors.slice(0, 2)) await visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
  return visitors
}
const pathOf = (id: string, action = '') => `/staff/communities/${id}${action}`

test('a community taken off Discover leaves the showcase, and its owner cannot list it again', async () => {
  const [nil, , deniz] = await meet()
  const { 'Uzay Günlüğü': space, 'Gitar Atölyesi': guitars } = names.communities
  const communityIds = [space!.id, north().id, guitars!.id]
  await nil.call('PUT', '/staff/settings/discoveryShowcase', { value: { communityIds } })
  const featured = async () => {
    const { body } = await deniz.call<{ featured: { id: string }[] }>('GET', '/discovery')
    return body.featured.map(({ id }) => id)
  }
  // The showcase has to come first and in the order it was set; what follows is left open.
  expect((await featured()).slice(0, 3)).toEqual(communityIds)
  // A community from the showcase must not appear again further down.
  expect(new Set(await featured()).size).toBe((await featured()).length)

  // A reason alone changes nothing and is answered with a message to that effect.
  expect((await nil.call('PATCH', pathOf(north().id), { reason })).body).toMatchObject({ message: 'Değişiklik yok.' })
  await nil.call('PATCH', pathOf(north().id), { discoveryBlocked: true, reason })
  expect(await featured()).not.toContain(north().id)
  const list = () => deniz.call('PATCH', `/communities/${north().id}`, { discoverable: true })
  expect(await list()).toMatchObject({ status: 403, body: { details: { reason: 'DISCOVERY_BLOCKED' } } })
  await controls.setClock(new Date())
  const { body } = await nil.call<{ settings: { key: string; value: unknown }[] }>('GET', '/staff/settings')
  // The blocked community has gone from the stored setting itself, not just from what visitors are
  // shown, and the other two keep their order.
  expect(body.settings.find(({ key }) => key === 'discoveryShowcase')?.value).toEqual({
    communityIds: [space!.id, guitars!.id],
  })
  // Lifting the block gives the owner the right to list the community, and the owner then does so.
  await nil.call('PATCH', pathOf(north().id), { discoveryBlocked: false, reason })
  expect((await list()).status).toBe(200)
})

test('the staff can still find a suspended community, read the reason and open it again', async () => {
  const [nil, kerem, deniz] = await meet()
  const detail = async () => (await nil.call<StaffCommunityDetail>('GET', pathOf(north().id))).body
  // Asking does not suspend anything yet. It creates a request, which the detail shows as pending.
  const ask = () => nil.call<{ approval: ApprovalRequest }>('POST', pathOf(north().id, '/suspend'), { reason })
  const { approval } = (await ask()).body
  expect(await detail()).toMatchObject({ suspended: false, pendingApproval: { id: approval.id } })
  // A second request for the same community conflicts while the first one is waiting.
  expect((await ask()).status).toBe(409)

  // The approval comes from somebody other than the person who asked.
  await kerem.call('POST', `/staff/approvals/${approval.id}/approve`)
  expect(await detail()).toMatchObject({ suspended: true, suspendedReason: reason, owner: { username: 'deniz' } })
  // The search is typed without the Turkish letters of the name and still has to find the
  // community.
  const { body: found } = await nil.call<StaffPage<StaffCommunityRow>>(
    'GET',
    `/staff/communities?filter=suspended&q=${encodeURIComponent('kuzey isigi')}`,
  )
  expect(found.items.map(({ id }) => id)).toEqual([north().id])
  // To its own owner a suspended community looks as if it did not exist.
  expect((await deniz.call('GET', `/communities/${north().id}`)).status).toBe(404)

  // Reopening takes effect at once, with no approval step in between.
  expect((await nil.call('POST', pathOf(north().id, '/unsuspend'), { reason })).status).toBe(204)
  expect((await deniz.call('GET', `/communities/${north().id}`)).status).toBe(200)
})
