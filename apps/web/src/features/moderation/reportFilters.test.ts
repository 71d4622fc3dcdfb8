/*
 * Checks how report filters travel between the address, the view and a request, and where a
 * changed report lands in a paged list. The list tests build small pages from fixtures, merge one
 * report under the default filters and compare the identifiers page by page. Those filters show
 * open reports, including the ones in review.
 */
import type { ReportWithUsers } from '@kelva/contract/moderation'
import { expect, test } from 'vitest'
import { userOf } from '../../core/realtime/fixtures'
import { report, reportPage } from './fixtures'
import {
  DEFAULT_REPORT_FILTERS,
  mergeReportIntoList,
  parseReportFilters,
  type ReportFilters,
  type ReportList,
  reportFiltersInAddress,
  reportFiltersToQuery,
} from './reportFilters'

test('the address contains only what differs from the default view, and ignores unknown values', () => {
  // `closed` and `CRITICAL` are not known values and fall back to the defaults. `cinema_salon` is
  // accepted because the type is put in upper case before the comparison, and `report` is not a
  // filter.
  const params = new URLSearchParams('status=closed&severity=CRITICAL&type=cinema_salon&report=9')
  expect(parseReportFilters(params)).toEqual({ status: 'open', severity: '', type: 'CINEMA_SALON' })

  // Goes there and back: `USER` is written as `user` in the address and read as `USER` again.
  const filters: ReportFilters = { status: 'dismissed', severity: 'high', type: 'USER' }
  expect(parseReportFilters(new URLSearchParams(reportFiltersInAddress(filters)))).toEqual(filters)
  expect(reportFiltersInAddress(DEFAULT_REPORT_FILTERS)).toEqual({ status: '', severity: '', type: '' })
})

test.each([
  ['open', 'open'],
  ['reviewing', 'REVIEWING'],
  ['all', undefined],
] as const)('the filter %s asks the platform for %s', (status, asked) => {
  // `toEqual` disregards keys whose value is undefined, so the unset severity and type need no
  // mention, and `all` amounts to no status at all.
  expect(reportFiltersToQuery({ ...DEFAULT_REPORT_FILTERS, status })).toEqual({ status: asked })
})

/**
 * The merge does not read `pageParams`; one undefined entry for each page keeps the shape valid.
 */
const list = (...pages: ReportList['pages']): ReportList => ({ pages, pageParams: pages.map(() => undefined) })
/**
 * Joins each page into one string, so a comparison shows both the order and the page a report is
 * on.
 */
const shownIds = ({ pages }: ReportList) => pages.map(({ reports }) => reports.map(({ id }) => id).join(' '))
const merge = (into: ReportList, payload: ReportWithUsers) =>
  shownIds(mergeReportIntoList(into, payload, DEFAULT_REPORT_FILTERS))

// Identifiers of different lengths order as numbers.
const whole = list(reportPage(['120', '100'], '100'), reportPage(['99', '50']))
/**
 * The second argument is the cursor: more reports older than 100 can still be loaded. Report 7 is
 * older than that and is left for its own page.
 */
const begun = list(reportPage(['120', '100'], '100'))
/**
 * Report 100 has left the page but the cursor still stands at 100. Since 100 is not older than the
 * cursor, no later page would bring it, and the merge appends it.
 */
const reopened = list(reportPage(['120'], '100'))

test.each<[string, ReportList, ReportWithUsers, string[]]>([
  ['the newest report comes first', whole, report('130'), ['130 120 100', '99 50']],
  ['a report from in between comes before the first older one', whole, report('60'), ['120 100', '99 60 50']],
  ['the oldest of a whole list comes last', whole, report('7'), ['120 100', '99 50 7']],
  ['the oldest of a list that goes on stays with its page', begun, report('7'), ['120 100']],
  ['one that was closed and reopened at the end of the page returns', reopened, report('100'), ['120 100']],
  ['a report in review stays among the open ones', begun, report('100', { status: 'REVIEWING' }), ['120 100']],
  ['a closed report leaves them', begun, report('100', { status: 'ACTIONED' }), ['120']],
  ['a closed report does not come in', begun, report('130', { status: 'DISMISSED' }), ['120 100']],
])('%s', (_, into, payload, ids) => {
  expect(merge(into, payload)).toEqual(ids)
})

test('the people of a report are added to the first page once, even when the report itself has left the list', () => {
  // The status `ACTIONED` takes report 100 out of the open ones, yet its user 3 must still be
  // added.
  const payload = { ...report('100', { status: 'ACTIONED' }), users: { 3: userOf('3') } }
  const merged = mergeReportIntoList(whole, payload, DEFAULT_REPORT_FILTERS)
  expect(merged.pages.map(({ users }) => users.length)).toEqual([1, 0])
  // `toBe` asks for the same object: the user is already known and the report is neither listed
  // nor wanted, so nothing may be copied.
  expect(mergeReportIntoList(merged, payload, DEFAULT_REPORT_FILTERS)).toBe(merged)
})
