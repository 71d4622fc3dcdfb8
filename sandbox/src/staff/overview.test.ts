// @vitest-environment node

import type { StaffOverview } from '@kelva/contract/staff/overview'
import type { StaffReleases } from '@kelva/contract/staff/releases'
import { expect, test } from 'vitest'
import { controls, signIn, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Checks the staff's first page and the minimum app version. The first test reads the overview
 * before and after a member does something and compares the two, so it does not depend on the
 * sample data's own numbers. The second compares what three people get from the same route. The
 * third follows a new minimum version from the request through the approval to the public
 * configuration.
 */
const overviewOf = async (visitor: Visitor, days = 30) =>
  (await visitor.call('GET', `/staff/overview?days=${days}`)).body as unknown as StaffOverview
/**
 * Stops the test with an error if the metric is not in the list.
 */
const headline = ({ kpis }: StaffOverview, metric: string) => kpis.find((kpi) => kpi.metric === metric)!.value!

test('what happens on the platform shows in its numbers, day by day and in sum', async () => {
  const asli = await signIn('asli')
  // Read after asli has signed in but before deniz does, so the one more person online is deniz.
  const before = await overviewOf(asli, 7)
  const deniz = await signIn('deniz')
  await deniz.call('POST', '/feedback', { kind: 'IDEA', message: 'Takvim de olsa' })
  const after = await overviewOf(asli, 7)

  expect(after.live).toMatchObject({ online: before.live.online + 1, newFeedback: before.live.newFeedback + 1 })
  expect(headline(after, 'feedback.new')).toBe(headline(before, 'feedback.new') + 1)
  expect(after.series).toHaveLength(7)
  // Days are counted in UTC, and today is the last one.
  expect(after.series.at(-1)!.day).toBe(new Date().toISOString().slice(0, 10))
  for (const metric of ['feedback.new', 'messages.new']) {
    const days = after.series.map(({ values }) => values[metric]!)
    // The daily values have to add up to the headline number. `reduce` can do without a start
    // value because there are seven days.
    expect(days.reduce((sum, value) => sum + value)).toBe(headline(after, metric))
  }
})

test('the overview leaves out lists of sections that a role may not open', async () => {
  const [asli, sude, bora] = await signInAll('asli', 'sude', 'bora')
  const listsOf = async (visitor: Visitor) => {
    const { health, topCommunities, newestUsers, recentAudit } = await overviewOf(visitor)
    // Null becomes false, but an empty list stays true, so this tells left out from empty.
    return [health, topCommunities, newestUsers, recentAudit].map(Boolean)
  }
  expect(await listsOf(asli!)).toEqual([true, true, true, true])
  expect(await listsOf(sude!)).toEqual([false, true, true, false])
  // The request itself still succeeds for bora; just the lists are null. The route of the section
  // has to refuse on its own, as the next check shows.
  expect(await listsOf(bora!)).toEqual([false, false, false, false])
  expect((await bora!.call('GET', '/staff/system')).status).toBe(403)
})

test('a minimum version shuts older apps out once a second person agrees, and not before', async () => {
  // Sets the minimum that holds without any override; it comes back as `envMinVersion` at the end.
  await controls.supportDesktopFrom('0.0.5')
  const [asli, kerem] = (await signInAll('asli', 'kerem')) as [Visitor, Visitor]
  for (const visitor of [asli, kerem]) await visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
  const ask = (version: string | null) =>
    asli.call('POST', '/staff/releases/min-version', { version, reason: 'Güvenlik açığı' })
  const minimum = async () => (await asli.call('GET', '/config/public')).body as { desktopMinVersion: string }
  const releases = async () => (await kerem.call('GET', '/staff/releases')).body as unknown as StaffReleases

  // Both are refused at once and leave nothing waiting, or the valid request below would meet a
  // conflict.
  expect((await ask('99.0.0')).status).toBe(400)
  expect((await ask('0.1')).status).toBe(400)
  await ask('0.0.9')
  expect(await minimum()).toMatchObject({ desktopMinVersion: '0.0.5' })
  // A different version is refused too: one waiting request blocks the next, whatever it asks for.
  expect((await ask('0.0.8')).status).toBe(409)

  const { pendingApproval } = await releases()
  // `releases` reads as kerem, who did not ask and so can approve.
  expect(pendingApproval).toMatchObject({ payload: { version: '0.0.9' }, canApprove: true })
  await kerem.call('POST', `/staff/approvals/${pendingApproval!.id}/approve`)
  expect(await minimum()).toMatchObject({ desktopMinVersion: '0.0.9' })
  // The override decides what is in effect, while the minimum from the environment stays as it
  // was.
  expect(await releases()).toMatchObject({
    effectiveMinVersion: '0.0.9',
    envMinVersion: '0.0.5',
    minVersionOverride: '0.0.9',
    pendingApproval: null,
  })
})
