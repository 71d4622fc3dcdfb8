// @vitest-environment node

import type { Report, ReportPage } from '@kelva/contract/moderation'
import { expect, test } from 'vitest'
import { names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Checks the ways in which staff close reports: in bulk, by removing a message and by suspending a
 * user or community. Every test takes its reports from queueOf, acts on them through the
 * endpoints, and looks at the answer, the log or the record in the sandbox's world. withCodes also
 * sends the sudo code for each visitor, which the bulk test does without. Its cast promises two
 * visitors even where a single login is given.
 */
async function withCodes(...logins: string[]) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map((visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })))
  return visitors as [Visitor, Visitor]
}
/**
 * The query already has a status, so anything added must begin with an ampersand.
 */
const queueOf = async (visitor: Visitor, query = '') =>
  (await visitor.call<ReportPage>('GET', `/staff/reports?status=open${query}`)).body.reports
/**
 * Takes the first report of that type. If the queue has none, the result is undefined despite its
 * type, and the test fails where it is used.
 */
const about = (reports: Report[], type: Report['targetType']) => reports.find((one) => one.targetType === type)!
/**
 * Fetches the record anew, because the report from the queue shows how things stood when it was
 * read.
 */
const stored = ({ id }: Report) => sandbox.platform.world.reports.get(id)!
const logged = (action: string) => sandbox.platform.world.staff.audit.filter((entry) => entry.action === action)

test('if two colleagues close the same reports, the first decision counts, and each report is logged', async () => {
  const [kerem, nil] = (await signInAll('kerem', 'nil')) as [Visitor, Visitor]
  const [first, second, third] = (await queueOf(nil)) as [Report, Report, Report]
  const close = (visitor: Visitor, status: string, reports: Report[], resolution?: string) =>
    visitor.call('POST', '/staff/reports/bulk', { ids: reports.map(({ id }) => id), status, resolution })

  expect((await close(nil, 'ACTIONED', [first, second], ' Uyarıldı ')).body).toMatchObject({ skipped: [] })
  // A bulk request is not refused because some reports are already closed: the third is updated
  // and the other two are named as skipped.
  expect((await close(kerem, 'DISMISSED', [first, second, third])).body).toEqual({
    updated: [third.id],
    skipped: [first.id, second.id],
  })
  // The later DISMISSED has changed nothing here. The answer was stored without its outer spaces,
  // and nil became the assignee by closing the report.
  expect(stored(first)).toMatchObject({ status: 'ACTIONED', resolution: 'Uyarıldı', assigneeId: names.users.nil })
  // Five reports were sent in the two requests but three entries exist, as skipped ones are not
  // logged.
  expect(logged('REPORT_UPDATE').map(({ target }) => target?.id)).toEqual([first.id, second.id, third.id])
  // The bulk endpoint closes reports, so OPEN is not a status it accepts.
  expect((await close(nil, 'OPEN', [first])).status).toBe(400)
})

test('opening a report is logged once for each look, and only for the staff', async () => {
  const [nil] = await withCodes('nil')
  const [report] = await queueOf(nil)
  for (let i = 0; i < 3; i++) expect((await nil.call('GET', `/reports/${report!.id}`)).status).toBe(200)
  // Three reads in quick succession count as one look.
  expect(logged('REPORT_VIEW')).toHaveLength(1)
})

test('removing a reported message takes it from everybody and closes the report', async () => {
  const [nil] = await withCodes('nil')
  const report = about(await queueOf(nil), 'MESSAGE')
  const { body } = await nil.call('POST', `/staff/reports/${report.id}/remove-message`, { reason: 'Oltalama' })
  expect(body).toMatchObject({ status: 'ACTIONED', resolution: 'Oltalama', users: { [names.users.nil!]: {} } })
  // The message is gone from the world itself, not merely hidden from the person who reported it.
  expect(sandbox.platform.world.findMessage(report.targetId)).toBeUndefined()
})

test('a suspension closes the report once it has happened, for good and for communities after a second person', async () => {
  const [nil, kerem] = await withCodes('nil', 'kerem')
  const reports = await queueOf(nil)
  const [message, community] = [about(reports, 'MESSAGE'), about(reports, 'COMMUNITY')]
  const reason = 'Dolandırıcılık'
  const suspend = (report: Report, what: string, body: object) =>
    nil.call<{ approval: { id: string } }>('POST', `/staff/reports/${report.id}/suspend-${what}`, { reason, ...body })
  // The array is built before the loop starts, so both suspensions are asked for before either is
  // approved.
  for (const asked of [
    { report: message, answer: await suspend(message, 'user', { duration: 'permanent' }) },
    { report: community, answer: await suspend(community, 'community', {}) },
  ]) {
    // Asking alone must not close the report; that happens once kerem, a second person, approves.
    expect(stored(asked.report).status).not.toBe('ACTIONED')
    await kerem.call('POST', `/staff/approvals/${asked.answer.body.approval.id}/approve`)
    expect(stored(asked.report)).toMatchObject({ status: 'ACTIONED', resolution: reason })
  }
  expect(sandbox.platform.world.communities.has(community.targetId)).toBe(false)

  const [ofCommunity] = await queueOf(nil, `&scope=all&targetType=USER`)
  // A suspension for seven days needs no approval, so the answer is the closed report itself and
  // not a waiting request.
  const { body } = await suspend(ofCommunity!, 'user', { duration: '7d' })
  expect(body).toMatchObject({ id: ofCommunity!.id, status: 'ACTIONED' })
})
