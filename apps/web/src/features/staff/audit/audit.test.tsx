/*
 * Tests the audit page in the opened app with a replaced api.get, and the two text helpers on
 * their own. The page tests cover how the address, the controls and the requests follow each
 * other, and how results and errors of the chain check replace each other. The controls are found
 * by their Turkish texts, so the text namespaces must be loaded first.
 */
import type { AuditEntry, AuditVerifyResult } from '@kelva/contract/staff/governance'
import { act, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { auditTargetPath, formatAuditDiff } from './auditText'
import { StaffAuditPage } from './StaffAuditPage'

const entryOf = (fields: Partial<AuditEntry> = {}): AuditEntry => ({
  seq: 418,
  hash: 'abcdef0123456789',
  action: 'SETTING_UPDATE',
  targetType: 'SETTING',
  targetId: 'features',
  targetLabel: null,
  actor: userOf('2', { displayName: 'Kerem' }),
  actorRole: 'ADMIN',
  reason: null,
  details: {},
  createdAt: '2027-01-01T10:00:00Z',
  ...fields,
})

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
// The query client is shared between the tests; without clearing it, a list cached by one test
// could answer the next.
beforeEach(() => {
  vi.restoreAllMocks()
  queryClient.clear()
})

test.each([
  [{ old: ['a', 'b'], new: [] }, 'a, b → —'],
  [{ old: null, new: false }, '— → false'],
  [{ old: { min: 3 }, new: [{ min: 4 }, null] }, '{"min":3} → {"min":4}, —'],
  [{ old: undefined, new: 0 }, '— → 0'],
  [{ new: 'ADMIN' }, null],
])('the change %j is shown as "%s"', (details, text) => {
  expect(formatAuditDiff(details)).toBe(text)
})

// The slash in "../x" is encoded, so the id stays one segment of the path. A market order has a
// link only if the action starts with PAYMENT_.
test.each<[Partial<AuditEntry>, string | null]>([
  [{ targetType: 'USER', targetId: '../x' }, '/staff/users/..%2Fx'],
  [{ targetType: 'REPORT', targetId: '9' }, '/staff/reports?scope=all&report=9'],
  [{ targetType: 'MARKET_ORDER', targetId: '9', action: 'PAYMENT_REFUND' }, '/staff/payments'],
  [{ targetType: 'MARKET_ORDER', targetId: '9', action: 'MARKET_REVIEW_APPROVE' }, null],
  [{ targetType: 'USER', targetId: null }, null],
])('the target of %j is found at %s', (fields, path) => {
  expect(auditTargetPath(entryOf(fields))).toBe(path)
})

test('the list follows the address, and the controls change the address', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue({ items: [entryOf()], next: null } as never)
  // The query of the latest request, which is in the second argument of api.get.
  const asked = () => get.mock.calls.at(-1)?.[1]?.query
  const { address } = await openApp(<StaffAuditPage />, '/staff/audit?targetType=USER&targetId=123&actorId=7&tab=x')
  // The unknown parameter tab is not sent to the server, and before is null for the first page.
  expect(asked()).toEqual({ targetType: 'USER', targetId: '123', actorId: '7', before: null })
  expect(screen.getByRole('combobox', { name: 'Hedef türü' })).toHaveProperty('value', 'USER')

  // Quick users choose again before the page is rendered again.
  await act(async () => {
    // The second choice must build on the first one: if it started from the address last rendered,
    // targetType=USER would come back.
    for (const [name, value] of [
      ['Hedef türü', ''],
      ['İşlem', 'SETTING_UPDATE'],
    ] as const) {
      fireEvent.change(screen.getByRole('combobox', { name }), { target: { value } })
      await new Promise((done) => setTimeout(done))
    }
  })
  await userEvent.clear(screen.getByRole('textbox', { name: 'Hedef kimliği' }))
  await userEvent.type(screen.getByRole('textbox', { name: 'Hedef kimliği' }), ' 45 ')
  // Emptied filters vanish from the address, while actorId and tab stay. targetId comes last
  // because clearing removed it before the typing set it again, without the spaces.
  await waitFor(() => expect(address()).toBe('/staff/audit?actorId=7&tab=x&action=SETTING_UPDATE&targetId=45'))
  await waitFor(() => expect(asked()).toEqual({ action: 'SETTING_UPDATE', targetId: '45', actorId: '7', before: null }))
})

test('a broken chain is shown until the next check succeeds, not after a failed one', async () => {
  // One answer for each of the three clicks, in this order.
  const results: (AuditVerifyResult | ApiError)[] = [
    { ok: false, checked: 417, brokenAt: 418 },
    new ApiError(403, 'MISSING_PERMISSIONS', ''),
    { ok: true, checked: 1200 },
  ]
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    // The list is loaded through the same function and must not use up one of the prepared
    // answers.
    if (path !== '/staff/audit/verify') return { items: [], next: null } as never
    const result = results.shift()!
    if (result instanceof ApiError) throw result
    return result as never
  })
  await openApp(<StaffAuditPage />, '/staff/audit')
  const verify = () => userEvent.click(screen.getByRole('button', { name: 'Zinciri doğrula' }))
  await verify()
  const broken = await screen.findByText(/#418 numaralı kayıt/)
  await verify()
  expect((await screen.findByRole('alert')).textContent).toBe('Rolünün bu işlem için yetkisi yok.')
  // The element found before the refused request is still in the page, so the old result stayed
  // beside the error.
  expect(broken.isConnected).toBe(true)
  await verify()
  expect(await screen.findByText('Zincir sağlam: 1.200 kayıt doğrulandı.')).toBeTruthy()
  expect(screen.queryByRole('alert')).toBeNull()
})
