/*
 * Renders the whole overview page with a mocked api.get and checks it through the Turkish texts,
 * roles and classes that a user would meet. The tests cover changing the range, the health states
 * and what each role is offered. openAs puts the role into the gateway store before the page
 * opens, and the query cache is emptied before each test so that no answer leaks into the next
 * one.
 */
import { HOUR_MS } from '@kelva/contract/durations'
import type { StaffOverview, SystemHealth } from '@kelva/contract/staff/overview'
import type { StaffRole } from '@kelva/contract/staff/roles'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME, readyOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { staffQueryKeys } from '../kit'
import { StaffOverviewPage } from './StaffOverviewPage'

/**
 * All fixture times derive from this fixed moment, so the backup ages don't depend on when the
 * tests run.
 */
const NOW = Date.parse('2027-01-01T12:00:00Z')
/**
 * The extra milliseconds allow times just past a limit: ago(30, 1) is 2026-12-31T05:59:59.999Z.
 */
const ago = (hours: number, ms = 0) => new Date(NOW - hours * HOUR_MS - ms).toISOString()

/**
 * The local backup sits exactly on the 30 hour limit and the offsite one a millisecond beyond it,
 * which makes the latter the single warning. Disabled voice and null queues give the two 'off'
 * items.
 */
const health: SystemHealth = {
  generatedAt: ago(0),
  api: { release: null, environment: 'test', node: 'v20', uptimeSec: 59, gatewaySessions: 1, modes: {} },
  database: { ok: true, latencyMs: 3, sizeBytes: null, migrations: 1, latestMigration: null },
  kv: { ok: true, latencyMs: null },
  worker: { healthy: true, lastRollupAt: null },
  voice: { enabled: false, available: false },
  push: false,
  errorTracking: false,
  desktop: { latestVersion: '1.4.0', minVersion: '1.0.0' },
  backups: { local: ago(30), offsite: ago(30, 1) },
  queues: null,
}

/**
 * The figures agree with each other: the ages 3 + 3 + 1 and the six reasons both add up to the 7
 * open reports. Null sections are left out of the page unless a test passes them in fields.
 */
const overviewOf = (range: number, fields: Partial<StaffOverview> = {}): StaffOverview => ({
  range,
  rolledUpAt: null,
  activitySince: '2026-01-01',
  health: null,
  live: {
    online: 1234,
    openReports: 7,
    pendingApprovals: 0,
    overduePrivacyRequests: 2,
    newContact: 0,
    newFeedback: 0,
    suspendedUsers: 0,
    suspendedCommunities: 0,
  },
  kpis: [],
  series: [],
  reportsByAge: { day: 3, week: 3, older: 1 },
  openReportsByReason: { SPAM: 1, HATE: 2, THREAT: 1, NSFW: 1, OTHER: 1, HARASSMENT: 1 },
  oldestOpenReport: null,
  privacyDueSoon: 0,
  desktopVersions: [],
  topCommunities: null,
  newestUsers: null,
  recentAudit: null,
  ...fields,
})

const openAs = async (staffRole: StaffRole) => {
  useGatewayStore.getState().apply('READY', readyOf({ user: { ...ME, staffRole } }))
  await openApp(<StaffOverviewPage />)
}

beforeAll(() => ensureNamespaces(['staff', 'communitySettings', 'moderation']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
})

test('another range shows the old numbers, dimmed, until its own are loaded; after a failed request there are none', async () => {
  // Will hold the resolver of the second request, so the test decides when the new range arrives.
  let answer: (overview: StaffOverview) => void = () => {}
  const get = vi.spyOn(api, 'get').mockResolvedValueOnce(overviewOf(30))
  get.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  await openAs('OWNER')
  const heading = await screen.findByRole('heading', { name: 'Öne çıkan sayılar · son 30 gün' })
  // The same element is read before and after the answer, so the body must stay mounted while the
  // range changes.
  const body = heading.closest('.staff-overview')!
  await userEvent.click(screen.getByRole('radio', { name: '7 gün' }))
  expect(body.getAttribute('aria-busy')).toBe('true')
  expect(body.textContent).toContain('son 30 gün')
  answer(overviewOf(7))
  await waitFor(() => expect(body.getAttribute('aria-busy')).toBe('false'))
  expect(body.textContent).toContain('son 7 gün')

  // Not a "once" mock: every later request fails too, including a possible retry.
  get.mockRejectedValue(new ApiError(403, 'MISSING_PERMISSIONS', ''))
  // The key without days is a prefix, so it matches the cached entries of both ranges; the one in
  // use is fetched again.
  await act(() => queryClient.invalidateQueries({ queryKey: staffQueryKeys.overview }))
  expect(await screen.findByRole('button', { name: 'Tekrar dene' })).toBeTruthy()
  // The old answer must not stay visible beside the error, but the range switch must.
  expect(screen.queryByText('1.234')).toBeNull()
  expect(screen.getByRole('radio', { name: '30 gün' })).toBeTruthy()
})

test('the health strip warns about overdue services, but not about switched off ones', async () => {
  vi.spyOn(api, 'get').mockResolvedValue(overviewOf(30, { health }))
  await openAs('OWNER')
  const strip = await screen.findByRole('region', { name: 'Sistem durumu' })
  const items = within(strip).getAllByRole('listitem')
  expect(items.map((item) => item.className.match(/is-(\w+)/)?.[1])).toEqual(
    ['ok', 'ok', 'ok', 'ok', 'off', 'off', 'ok', 'warn', 'ok'], // The second backup is a millisecond too old.
  )
  expect(strip.textContent).toContain('1 uyarı')
  // The name, the state for screen readers and the visible value follow each other without a space
  // after the name.
  expect(items[1]?.textContent).toBe('VeritabanıÇalışıyor — Çalışıyor · 3 ms')
})

test('the overview offers each role the tasks that it may do', async () => {
  vi.spyOn(api, 'get').mockResolvedValue(overviewOf(30))
  await openAs('OWNER')
  const reasons = await screen.findByRole('group', { name: 'Açık şikayetler (nedene göre)' })
  // Hate comes first with 2. Spam and threat are tied at 1 and keep their order from the fixture,
  // since the sort is stable.
  expect(reasons.textContent).toMatch(/^Nefret söylemi 2Spam 1Tehdit 1/)
  expect(reasons.childElementCount).toBe(4)
  // Nothing is due soon and 2 are overdue, so the sum is 2 and the overdue part makes it red.
  const privacy = screen.getByRole('link', { name: /KVKK/ })
  expect(within(privacy).getByText('2').className).toContain('danger')

  // The role changes while the page is open, so the rows must follow the store without a new
  // request or a reload.
  act(() => useGatewayStore.getState().apply('USER_UPDATE', { ...ME, staffRole: 'ANALYST' }))
  await waitFor(() => expect(screen.queryByRole('group', { name: 'Açık şikayetler (nedene göre)' })).toBeNull())
  // The approvals row needs no permission, and the settings link is the one quick link left to
  // this role.
  expect(screen.getAllByRole('link').map((link) => link.getAttribute('href'))).toEqual([
    '/staff/settings',
    '/staff/approvals',
  ])
})
