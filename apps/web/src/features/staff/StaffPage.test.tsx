/*
 * Checks who sees which staff page by opening the area with a role and an address. The person is
 * set through gateway events, and the outcome is read from headings, the resulting address and the
 * number of api.get calls. Queries are cleared and api.get is stubbed before each test, so answers
 * cached by an earlier one cannot stand in for a request.
 */
import type { StaffRole } from '@kelva/contract/staff/roles'
import { act, screen, waitFor } from '@testing-library/react'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { ME, readyOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { StaffPage } from './StaffPage'

/**
 * Two-step sign-in is on unless a test turns it off, so tests about roles are not stopped at the
 * gate.
 */
const become = (staffRole: StaffRole | null, twoFactorEnabled = true) =>
  useGatewayStore.getState().apply('USER_UPDATE', { ...ME, staffRole, twoFactorEnabled })

/**
 * The role is applied after READY, so it is the one in the store when the page first renders.
 */
async function open(role: StaffRole | null, address: string, isProtected = true) {
  useGatewayStore.getState().apply('READY', readyOf())
  become(role, isProtected)
  return openApp([{ path: '/staff/*', element: <StaffPage /> }], address)
}

beforeAll(async () => {
  await ensureNamespaces(['staff', 'communitySettings', 'moderation'])
  // Pages are loaded when they are first opened, which takes time on a busy machine.
  await Promise.all([import('./overview/StaffOverviewPage'), import('./approvals/ApprovalsPage')])
})
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  // Requests stay pending by default, so tests of addresses and headings do not depend on any
  // data.
  vi.spyOn(api, 'get').mockReturnValue(new Promise(() => {}))
})

// In the first row the redirect to reports comes before the role check: the analyst lands there
// with the query intact and is refused there. A refusal keeps its address, while unknown or too
// deep addresses lead to the overview.
test.each<[StaffRole, string, string, string]>([
  ['ANALYST', '/staff?report=42&scope=all', '/staff/reports?report=42&scope=all', 'Bu bölüm rolüne kapalı'],
  ['SUPPORT', '/staff/audit', '/staff/audit', 'Bu bölüm rolüne kapalı'],
  ['ANALYST', '/staff/users/7', '/staff/users/7', 'Bu bölüm rolüne kapalı'],
  ['OWNER', '/staff/nosuchsection', '/staff', 'Genel bakış'],
  ['OWNER', '/staff/users/7/more', '/staff', 'Genel bakış'],
])('%s at %s is led to %s: "%s"', async (role, from, to, title) => {
  const { address } = await open(role, from)
  expect(await screen.findByRole('heading', { name: title })).toBeTruthy()
  expect(screen.getByRole('main', { name: title })).toBeTruthy()
  expect(address()).toBe(to)
})

test('access follows the person: without it nothing is requested, and another role reads the data again', async () => {
  vi.mocked(api.get).mockResolvedValue({ items: [], next: null } as never)
  await open(null, '/staff/approvals')
  expect(screen.queryByRole('heading', { name: 'Onaylar' })).toBeNull()
  await act(async () => become('ANALYST', false))
  expect(await screen.findByRole('heading', { name: 'İki adımlı doğrulama gerekli' })).toBeTruthy()
  // Covers both states so far, the person without a role and the analyst without two-step sign-in.
  expect(api.get).not.toHaveBeenCalled()

  await act(async () => become('ANALYST'))
  expect(await screen.findByRole('heading', { name: 'Onaylar' })).toBeTruthy()
  await waitFor(() => expect(api.get).toHaveBeenCalledOnce())
  await act(async () => become('ADMIN'))
  // The approvals page stays mounted, so the new role makes its one query read again: 1 call as
  // analyst plus 1 as admin.
  await waitFor(() => expect(api.get).toHaveBeenCalledTimes(2))
})
