// @vitest-environment node

import type { CinemaOverview } from '@kelva/contract/staff/cinema'
import { expect, test } from 'vitest'
import { controls, names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Checks the salon figures and the suspension of a community's salons through the same calls a
 * client would make. The first test compares the overview before and after a salon opens, then
 * empties the world to see how missing data is reported. The second upholds reports one at a time
 * and watches the suspended list, so its steps depend on their order.
 */
const overview = async (visitor: Visitor, days = 30) =>
  (await visitor.call<CinemaOverview>('GET', `/staff/cinema/overview?days=${days}`)).body

test('a salon counts from the moment it opens, with what its players say of themselves', async () => {
  const [bora] = (await signInAll('bora')) as [Visitor]
  const before = await overview(bora, 7)
  await controls.openSalon('ece', { channelId: names.conversations[0]!.id, type: 'duo', sourceType: 'screen' })
  const after = await overview(bora, 7)
  expect(after.salons).toEqual({
    total: before.salons.total + 1,
    open: before.salons.open + 1,
    byType: { ...before.salons.byType, duo: before.salons.byType.duo! + 1 },
  })
  // A longer window has to bring in salons that opened more than 7 days ago.
  expect((await overview(bora, 90)).salons.total).toBeGreaterThan(after.salons.total)

  sandbox.platform.world.salons.clear()
  sandbox.platform.world.reports.clear()
  // With nothing to measure, averages and shares are null instead of 0, while plain counts stay 0.
  expect(await overview(bora)).toMatchObject({
    salons: { total: 0, open: 0, byType: { duo: 0 } },
    durationMin: { average: null, byType: {} },
    drift: { averageMs: null, p95Ms: null, sessions: 0, over1sShare: null },
    bufferPausesPerHour: null,
    duoReturnShare: null,
    showings: { count: 0, averageViewers: null, afterBreakRetention: null },
  })
})

test('the third upheld report closes a community’s salons until the staff allow them again, and counting starts over', async () => {
  const [ece, can, nil] = (await signInAll('ece', 'can', 'nil')) as [Visitor, Visitor, Visitor]
  const { id: communityId, channels } = names.communities['Sinema Kulübü']!
  const open = () =>
    ece.call<{ id: string }>('POST', '/cinema/salons', {
      ...{ channelId: channels['Büyük Salon'], type: 'friends', sourceType: 'screen', waitForAll: false },
      ...{ remotePolicy: 'all', remoteUserIds: [], duckEnabled: true, intermissionEveryMin: null },
    })
  // One full round: open a salon, report it, uphold the report, end the salon. A Map keeps
  // insertion order, so the last report is the one just made, which the check on targetId
  // confirms.
  const uphold = async () => {
    const { id: salonId } = (await open()).body
    await can.call('POST', `/cinema/salons/${salonId}/report`, { reason: 'copyright' })
    const report = [...sandbox.platform.world.reports.values()].at(-1)!
    expect(report.targetId).toBe(salonId)
    expect((await nil.call('PATCH', `/reports/${report.id}`, { status: 'ACTIONED' })).status).toBe(200)
    await ece.call('POST', `/cinema/salons/${salonId}/end`)
  }
  const isSuspended = async () => (await overview(nil)).suspended.some(({ id }) => id === communityId)

  const { platform } = sandbox
  // Ends the salons that already exist, so that the rounds below start without one running.
  for (const salon of platform.world.salons.values()) platform.cinema.end(salon, 'owner')
  await uphold()
  await uphold()
  expect(await isSuspended()).toBe(false)
  // Two upheld reports are still below the limit of three, and this one reaches it.
  await uphold()
  expect(await isSuspended()).toBe(true)
  expect((await open()).status).toBe(403)

  await nil.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
  const back = { reason: 'Yönetici değişti' }
  expect((await nil.call('POST', `/staff/communities/${communityId}/cinema-reinstate`, back)).status).toBe(204)
  expect(await isSuspended()).toBe(false)
  // Only reports resolved since the reinstatement count, so this is the first of three again and
  // not the fourth.
  await uphold()
  expect(await isSuspended()).toBe(false)
})
