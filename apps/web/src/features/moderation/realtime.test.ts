/*
 * Tests how gateway events and API answers change the moderation data in the query cache. Events
 * go straight to handleDispatch, and the tests then read the cache to see where a report is listed
 * or which query was marked for another read. All tests share one queryClient, so it is emptied
 * before each of them. Fake timers let the refetches that wait for a pause run on demand.
 */
import type { ReportContext, ReportWithUsers } from '@kelva/contract/moderation'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { partialEvent, readyOf, userOf } from '../../core/realtime/fixtures'
import { ApiError, api } from '../../core/server/api'
import { queryClient as cache } from '../../core/server/queryClient'
import { claimReport, updateReport } from './api'
import { moderationCase, report, reportPage, userRecord } from './fixtures'
import { moderationKeys } from './keys'
import { DEFAULT_REPORT_FILTERS, type ReportFilters, type ReportList } from './reportFilters'

const dismissed: ReportFilters = { ...DEFAULT_REPORT_FILTERS, status: 'dismissed' }
/**
 * Two filters of community 1, another community, and the two staff queues: 'platform' holds
 * reports without a community, 'all' holds both kinds.
 */
const lists = {
  open: moderationKeys.reports('1', DEFAULT_REPORT_FILTERS),
  dismissed: moderationKeys.reports('1', dismissed),
  elsewhere: moderationKeys.reports('5', DEFAULT_REPORT_FILTERS),
  platform: moderationKeys.staffReports('platform', DEFAULT_REPORT_FILTERS),
  everywhere: moderationKeys.staffReports('all', DEFAULT_REPORT_FILTERS),
}
const listOf = (...ids: string[]): ReportList => ({ pages: [reportPage(ids)], pageParams: [undefined] })

beforeEach(() => {
  cache.clear()
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

const tell = handleDispatch
/**
 * Gives the ids of each list in order, such as '10 9'. An empty list gives an empty string, a list
 * that is not cached gives undefined.
 */
const shown = () =>
  Object.fromEntries(
    Object.entries(lists).map(([name, key]) => {
      const reports = cache.getQueryData<ReportList>(key)?.pages.flatMap((page) => page.reports)
      return [name, reports?.map(({ id }) => id).join(' ')]
    }),
  )
/**
 * Undefined, not false, for a key that is not in the cache.
 */
const isStale = (key: readonly unknown[]) => cache.getQueryState(key)?.isInvalidated

test('a report moves between the lists whose filters it matches, and appears in no other queue', () => {
  // The lists must be cached beforehand, because an event is merged into existing queries and
  // creates none.
  for (const key of Object.values(lists)) cache.setQueryData(key, listOf())
  tell('REPORT_CREATE', report('10'))
  expect(shown()).toEqual({ open: '10', dismissed: '', elsewhere: '', platform: '', everywhere: '10' })
  tell('REPORT_UPDATE', report('10', { status: 'DISMISSED' }))
  expect(shown()).toEqual({ open: '', dismissed: '10', elsewhere: '', platform: '', everywhere: '' })
  // Without a community no community list is touched, and the platform queue is no longer passed
  // over.
  tell('REPORT_CREATE', report('11', { communityId: null }))
  expect(shown()).toMatchObject({ open: '', platform: '11', everywhere: '11' })
})

test('a report that comes while a list is loading is not lost to an older answer', async () => {
  // Replaced by the promise's own `resolve` as soon as the query function runs, so the test
  // decides when the answer comes.
  let answer = (_: ReportList) => {}
  const queryFn = () => new Promise<ReportList>((resolve) => (answer = resolve))
  const load = cache.fetchQuery({ queryKey: lists.open, queryFn })
  // Arrives between the request and its answer. The answer knows only report 9, so 10 has to be
  // merged into it afterwards.
  tell('REPORT_CREATE', report('10'))
  answer(listOf('9'))
  await load
  expect(shown().open).toBe('10 9')
})

test('the report on its own page keeps the records of the people in it', () => {
  const key = moderationKeys.staffReport('10')
  cache.setQueryData<ReportWithUsers>(key, { ...report('10'), users: { 2: userOf('2') } })
  // The event brings only user 4. The cached user 2 must survive, so the two maps are merged while
  // the report's own fields are replaced.
  tell('REPORT_UPDATE', { ...report('10', { assigneeId: '4' }), users: { 4: userOf('4') } })
  expect(cache.getQueryData(key)).toMatchObject({ assigneeId: '4', users: { 2: { id: '2' }, 4: { id: '4' } } })
})

test('a case counts once, and many changes of one member cause one refetch', () => {
  const key = moderationKeys.user('1', '3')
  const summary = moderationKeys.summary('1')
  cache.setQueryData(key, userRecord('3'))
  cache.setQueryData(summary, {})
  const refetch = vi.spyOn(cache, 'invalidateQueries')

  tell('MODERATION_CASE_CREATE', moderationCase('20', { type: 'BAN' }))
  // The same case again: its id is already in the record, so the count of bans stays at 1.
  tell('MODERATION_CASE_CREATE', moderationCase('20', { type: 'BAN' }))
  expect(cache.getQueryData(key)).toMatchObject({ counts: { bans: 1 }, cases: [{ id: '20' }] })
  vi.advanceTimersByTime(300)
  // Restarts the 400 ms pause of user 3 at 300 ms, so that refetch is due at 700 ms and the
  // summary's still at 1000 ms. At 600 ms neither has run. The removal of user 99 starts nothing,
  // as no record of theirs is cached.
  tell('COMMUNITY_BAN_ADD', { communityId: '1', user: { id: '3' } })
  tell('COMMUNITY_MEMBER_REMOVE', { communityId: '1', user: { id: '99' } })
  vi.advanceTimersByTime(300)
  expect(refetch).not.toHaveBeenCalled()
  vi.advanceTimersByTime(5000)
  expect(refetch.mock.calls.map(([filters]) => filters?.queryKey)).toEqual([key, summary])
})

test.each([
  ['MESSAGE_DELETE', { id: '71' }, true],
  ['MESSAGE_DELETE_BULK', { ids: ['70', '71'] }, true],
  // The context shows it as deleted already.
  ['MESSAGE_DELETE', { id: '72' }, false],
  ['MESSAGE_DELETE', { id: '99' }, false],
])('%s %o reads the context again: %s', (event, payload, isRead) => {
  // Message 72 is marked as deleted already, so its event brings nothing new. The bulk event hits
  // both 70 and 71 and must still cause a single refetch.
  const messages = [{ id: '70' }, { id: '71' }, { id: '72', deleted: { by: null } }]
  const key = moderationKeys.context('1', '10')
  cache.setQueryData(key, { messages } as ReportContext)
  const refetch = vi.spyOn(cache, 'invalidateQueries')
  tell(...partialEvent(event, payload))
  expect(isStale(key)).toBe(isRead)
  expect(refetch).toHaveBeenCalledTimes(isRead ? 1 : 0)
})

test.each(['SAFETY_UPDATE', 'AUTOMOD_ACTION_EXECUTION'])('%s updates the dashboard', (event) => {
  const summary = moderationKeys.summary('1')
  cache.setQueryData(summary, {})
  tell(...partialEvent(event, { communityId: '1' }))
  // Exactly the pause after which the summary is read again.
  vi.advanceTimersByTime(1000)
  expect(isStale(summary)).toBe(true)
})

test('after a lost session everything is requested again', () => {
  cache.setQueryData(lists.open, listOf('9'))
  tell('READY', readyOf())
  expect(isStale(lists.open)).toBe(true)
})

test('a late answer does not undo a newer change by somebody else', async () => {
  cache.setQueryData(lists.open, listOf('10'))
  let answer = (_: unknown) => {}
  // The request stays open until the test calls `answer`, so that events can overtake it.
  vi.spyOn(api, 'patch').mockImplementation(() => new Promise((resolve) => (answer = resolve)) as never)
  const claim = claimReport(cache, report('10'), '2')
  tell('REPORT_UPDATE', report('10', { status: 'REVIEWING', assigneeId: '2' }))
  // A second change, made after the claim reached the server. The answer below describes the state
  // before it: the caller still gets that answer, but it must not bring report 10 back into the
  // open list.
  tell('REPORT_UPDATE', report('10', { status: 'DISMISSED' }))
  answer(report('10', { status: 'REVIEWING', assigneeId: '2' }))
  expect(await claim).toMatchObject({ status: 'REVIEWING' })
  expect(shown().open).toBe('')

  // No event comes in between this time, so the answer is the newest state and puts the report
  // back.
  const reopening = updateReport(cache, '10', { status: 'OPEN' })
  answer(report('10'))
  await reopening
  expect(shown().open).toBe('10')
})

// Each row gives the status, the assignee, the viewer and the patch expected. An existing assignee
// is kept, and the viewer is filled in only where there is none. A report in review or a missing
// viewer sends nothing.
test.each([
  ['OPEN', null, '2', { status: 'REVIEWING', assigneeId: '2' }],
  ['OPEN', '4', '2', { status: 'REVIEWING', assigneeId: '4' }],
  ['REVIEWING', '4', '2', null],
  ['OPEN', null, null, null],
] as const)('claiming a report that is %s and with %s, as %s, sends %o', async (status, assigneeId, viewer, sent) => {
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(report('10'))
  await claimReport(cache, report('10', { status, assigneeId }), viewer)
  if (sent) expect(patch).toHaveBeenCalledWith('/reports/10', sent)
  else expect(patch).not.toHaveBeenCalled()
})

test('a moderator who decides after a colleague sees the earlier decision, also without a gateway event', async () => {
  const keys = [moderationKeys.staffReport('7'), lists.everywhere]
  cache.setQueryData(keys[0]!, report('7'))
  cache.setQueryData(keys[1]!, listOf('7'))
  // The conflict means that the cached state is out of date, so the report's page and the list are
  // both marked for another read.
  vi.spyOn(api, 'patch').mockRejectedValue(new ApiError(409, 'CONFLICT', 'Karar verildi.'))
  await expect(updateReport(cache, '7', { status: 'DISMISSED' })).rejects.toThrow('Karar verildi.')
  expect(keys.map(isStale)).toEqual([true, true])
})

test('a decision whose answer was lost is not taken for a colleague’s', async () => {
  // Status 0 leaves open whether the server took the decision. The second attempt finds the report
  // with the very status and resolution it wants to send, so it succeeds without another patch.
  const patch = vi.spyOn(api, 'patch').mockRejectedValue(new ApiError(0, 'NETWORK', ''))
  vi.spyOn(api, 'get').mockResolvedValue(report('8', { status: 'DISMISSED', resolution: 'Şaka.' }))
  const dismiss = () => updateReport(cache, '8', { status: 'DISMISSED', resolution: 'Şaka.' })
  await expect(dismiss()).rejects.toThrow()
  expect(await dismiss()).toMatchObject({ status: 'DISMISSED' })
  expect(patch).toHaveBeenCalledOnce()
})
