// @vitest-environment node

import type {
  ModerationCase,
  ModerationSummary,
  ModerationUserRecord,
  Report,
  ReportContext,
  ReportPage,
  ReportReceipt,
} from '@kelva/contract/moderation'
import type { ServerMessage } from '@kelva/contract/records'
import { beforeEach, expect, test } from 'vitest'
import { controls, names, north, sandbox, signIn, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'

// Only reports and cases are emptied before a test, which lets the tests compare whole queues and
// exact counts. This hook resets nothing else in the shared world: the ban set in the last test,
// for instance, is not lifted here.
beforeEach(async () => {
  sandbox.platform.world.reports.clear()
  sandbox.platform.world.cases.clear()
})

const userId = (name: string) => names.users[name]!

/**
 * The status is not checked, so a refused message returns the body of the refusal and shows up
 * only later, where a test uses its `id`.
 */
async function say(who: Visitor, content: string): Promise<ServerMessage> {
  const { body } = await who.call<ServerMessage>('POST', `/channels/${north().channels.genel}/messages`, { content })
  return body
}

/**
 * `more` is spread last, so it can replace the default SPAM reason as well as add details or a
 * community.
 */
const report = async (who: Visitor, targetType: string, targetId: string, more: object = {}) =>
  (await who.call<ReportReceipt>('POST', '/reports', { targetType, targetId, reason: 'SPAM', ...more })).body

const queueOf = async (who: Visitor) =>
  (await who.call<ReportPage>('GET', `/communities/${north().id}/reports?status=open`)).body.reports

test('a report reaches the moderators with what was said at that moment, whatever becomes of the message', async () => {
  const [deniz, zeynep, ece, emre] = await signInAll('deniz', 'zeynep', 'ece', 'emre')
  const message = await say(emre!, 'bedava zel')
  // The blanks around the details must be gone by the time the moderators receive them below.
  const receipt = await report(ece!, 'MESSAGE', message.id, { details: ' dolandırıcı ' })
  expect(receipt).toMatchObject({ existing: false, queue: 'community' })
  // The first report is still open, so the second one returns the same id and queue, with only
  // `existing` turned to true.
  expect(await report(ece!, 'MESSAGE', message.id)).toEqual({ ...receipt, existing: true })

  const path = `/channels/${north().channels.genel}/messages/${message.id}`
  // Both the edit and the deletion come after the report, so 'bedava zel' can appear below only if
  // the text was copied at filing.
  await emre!.call('PATCH', path, { content: 'günaydın' })
  await emre!.call('DELETE', path)
  await Promise.all([deniz!.settle(), ece!.settle()])
  // `toMatchObject` compares the length of arrays too, so a single event also proves that the
  // repeated report told nobody again. The severity is low because the reason is SPAM, and `users`
  // names just two people because nobody is assigned yet.
  expect(deniz!.events('REPORT_CREATE')).toMatchObject([
    {
      details: 'dolandırıcı',
      severity: 'low',
      snapshot: { message: { content: 'bedava zel', channelName: 'genel' }, author: { username: 'emre' } },
      users: { [userId('ece')]: { username: 'ece' }, [userId('emre')]: { username: 'emre' } },
    },
  ])
  // Filing a report does not make its author one of its readers.
  expect(ece!.events('REPORT_CREATE')).toEqual([])

  const { body } = await zeynep!.call<ReportContext>('GET', `/communities/${north().id}/reports/${receipt.id}/context`)
  // The context shows the channel as it is now: the deleted message keeps its place with an empty
  // text and the id of whoever deleted it, while the old words live on in the snapshot alone.
  expect(body.messages.find(({ id }) => id === message.id)).toMatchObject({
    content: '',
    deleted: { by: userId('emre') },
  })
  // Two calls were made, but the repeated one was not stored, so one open report is counted.
  expect(body.user).toMatchObject({ user: { username: 'emre' }, openReports: 1 })
})

// The last column is the expected queue. A report stays with the community only if it names one
// and its reason is not reserved for the platform: the first row passes both conditions, the third
// fails on CHILD_SAFETY although it names north.
test.each([
  ['a person met in a community', 'USER', 'emre', { communityId: 'north' }, 'community'],
  ['a person met anywhere', 'USER', 'emre', {}, 'platform'],
  ['what endangers a child', 'USER', 'emre', { communityId: 'north', reason: 'CHILD_SAFETY' }, 'platform'],
  ['a community', 'COMMUNITY', 'north', {}, 'platform'],
])('%s is reviewed by the right people', async (_, targetType, target, more, queue) => {
  const [deniz, ece] = await signInAll('deniz', 'ece')
  // The table holds names, and they become ids only here, inside the running test.
  const idOf = (name: string) => (name === 'north' ? north().id : userId(name))
  const given = 'communityId' in more ? { ...more, communityId: idOf('north') } : more
  const receipt = await report(ece!, targetType, idOf(target), given)
  expect(receipt.queue).toBe(queue)
  // The queue is exclusive: what goes to the platform must not show up among the reports of north.
  expect((await queueOf(deniz!)).map(({ id }) => id)).toEqual(queue === 'community' ? [receipt.id] : [])

  expect((await ece!.call('GET', '/staff/reports')).status).toBe(403)
  const nil = await signIn('nil')
  const { body } = await nil.call<ReportPage>('GET', '/staff/reports')
  // The staff list, asked for without a filter, leaves out what a community reviews itself, so the
  // first row expects false.
  expect(body.reports.some(({ id }) => id === receipt.id)).toBe(queue === 'platform')
})

test('a reported salon reaches the platform as it was, and outlives its end there', async () => {
  const channelId = north().channels.Lobi!
  const salonId = await controls.openSalon('deniz', {
    channelId,
    type: 'friends',
    sourceType: 'screen',
    name: 'Gece seansı',
  })
  const [deniz, ece] = await signInAll('deniz', 'ece')
  const details = { reason: 'copyright', details: 'Vizyondaki film.' }
  expect((await ece!.call('POST', `/cinema/salons/${salonId}/report`, details)).status).toBe(204)
  // The salon ends before any staff member reads the report, so its channel and owner below must
  // come from the snapshot.
  await deniz!.call('POST', `/cinema/salons/${salonId}/end`)
  const nil = await signIn('nil')
  const { body } = await nil.call<ReportPage>('GET', '/staff/reports?targetType=CINEMA_SALON')
  expect(body.reports).toMatchObject([
    {
      targetId: salonId,
      reason: 'COPYRIGHT',
      details: 'Vizyondaki film.',
      snapshot: { cinema: { channelName: 'Lobi', owner: { displayName: 'Deniz Aydın' } } },
    },
  ])
})

test('nobody learns who reported them, and a moderator does not decide about themselves', async () => {
  const [zeynep, ece] = await signInAll('zeynep', 'ece')
  // zeynep moderates north but is the target here, so `mayRead` turns her down before her rights
  // are looked at.
  const { id } = await report(ece!, 'USER', userId('zeynep'), { communityId: north().id })
  await zeynep!.settle()
  expect(zeynep!.events('REPORT_CREATE')).toEqual([])
  expect(await queueOf(zeynep!)).toEqual([])
  // The answer is 404 and not 403, since a 403 would tell her that the report exists.
  expect((await zeynep!.call('PATCH', `/reports/${id}`, { status: 'DISMISSED' })).status).toBe(404)
  const own = await zeynep!.call('GET', `/communities/${north().id}/moderation/users/${userId('zeynep')}`)
  // Even the count must leave the report out, or the number alone would give it away.
  expect(own.body).toMatchObject({ openReports: 0 })
})

test('of two moderators the first one gets the report, and a decision is not undone by a late click', async () => {
  const [deniz, zeynep, ece] = await signInAll('deniz', 'zeynep', 'ece')
  const { id } = await report(ece!, 'USER', userId('emre'), { communityId: north().id })
  const change = async (who: Visitor, patch: object) =>
    (await who.call<Report & { code?: string }>('PATCH', `/reports/${id}`, patch)).body
  const claim = (who: Visitor, name: string) => change(who, { status: 'REVIEWING', assigneeId: userId(name) })

  await claim(zeynep!, 'zeynep')
  // A late claim is no error: deniz gets the report back as it stands, still assigned to zeynep.
  expect(await claim(deniz!, 'deniz')).toMatchObject({ status: 'REVIEWING', assigneeId: userId('zeynep') })
  expect(await change(zeynep!, { status: 'DISMISSED', resolution: 'şaka' })).toMatchObject({ resolution: 'şaka' })
  expect(await claim(deniz!, 'deniz')).toMatchObject({ status: 'DISMISSED' })
  // Claiming a decided report changes nothing, but a different decision is refused with a code.
  // Only an explicit return to OPEN, as in the next step, undoes it and clears the resolution.
  expect(await change(deniz!, { status: 'ACTIONED' })).toMatchObject({ code: 'ALREADY_DECIDED' })
  expect(await change(deniz!, { status: 'OPEN' })).toMatchObject({ status: 'OPEN', resolution: null, resolvedAt: null })
  await ece!.settle()
  // One dismissal gives one notification; claims and the reopening give none.
  expect(ece!.events('NOTIFICATION_CREATE').map(({ type }) => type)).toEqual(['REPORT_RESOLVED'])
})

test('an action closes its report and a note does not, and actions from menus are recorded as cases too', async () => {
  const [deniz, ece, ada] = await signInAll('deniz', 'ece', 'ada')
  const target = userId('ada')
  const { id: reportId } = await report(ece!, 'USER', target, { communityId: north().id })
  const path = `/communities/${north().id}`
  const act = (body: object) =>
    deniz!.call<ModerationCase>('POST', `${path}/cases`, { userId: target, reportId, ...body })
  const status = () => sandbox.platform.world.reports.get(reportId)?.status

  await act({ action: 'NOTE', reason: 'ilk kez', resolveReport: false })
  expect(status()).toBe('OPEN')
  // Unlike the note, the warning does not mention `resolveReport`, and the report is closed by
  // default.
  expect((await act({ action: 'WARN', reason: 'bir daha olmasın' })).body).toMatchObject({ reportIds: [reportId] })
  expect(status()).toBe('ACTIONED')
  await ada!.settle()
  expect(ada!.events('NOTIFICATION_CREATE')).toMatchObject([{ extra: { body: 'bir daha olmasın' } }])

  // The time comes from the platform's clock, against which the duration is measured. Should 40 ms
  // pass before the request is handled, 3599.96 seconds still round to 3600.
  const timeoutUntil = new Date(sandbox.platform.now() + 3_600_000).toISOString()
  await deniz!.call('PATCH', `${path}/members/${target}`, { timeoutUntil })
  await deniz!.call('PUT', `${path}/bans/${target}`, { reason: 'yeter' })
  const { body: record } = await deniz!.call<ModerationUserRecord>('GET', `${path}/moderation/users/${target}`)
  // The timeout and the ban came through the member and ban routes, yet they stand beside the
  // warning and the note, newest first. `member` is null because the ban also removed ada.
  expect(record).toMatchObject({
    member: null,
    ban: { reason: 'yeter' },
    counts: { warnings: 1, timeouts: 1, bans: 1, notes: 1 },
    cases: [{ type: 'BAN' }, { type: 'TIMEOUT', durationSec: 3600 }, { type: 'WARN' }, { type: 'NOTE' }],
  })
  const { body: summary } = await deniz!.call<ModerationSummary>('GET', `${path}/moderation/summary`)
  expect(summary).toMatchObject({
    reports: { open: 0 },
    moderators: [{ moderatorId: userId('deniz'), actions: 4 }],
  })
})
