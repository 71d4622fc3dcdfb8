import type { ApprovalRequest } from '@kelva/contract/staff/governance'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactNode } from 'react'
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces, setLanguage } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { LastingDialogs, SudoProvider, staffQueryKeys } from '../kit'
import { ApprovalCard } from './ApprovalCard'
import { ApprovalsPage } from './ApprovalsPage'

const request: ApprovalRequest = {
  id: '70',
  action: 'COMMUNITY_SUSPEND',
  targetType: 'COMMUNITY',
  targetId: '5',
  targetLabel: 'Kuzey Işığı',
  payload: {},
  status: 'PENDING',
  solo: false,
  wouldBeSolo: false,
  canApprove: true,
  reason: 'Kurallara aykırı',
  requestedBy: userOf('2', { displayName: 'Kerem' }),
  createdAt: '2027-01-01T10:00:00Z',
  expiresAt: '2027-01-04T10:00:00Z',
  decidedBy: null,
  decisionNote: null,
}

const draw = (page: ReactNode) =>
  openApp(
    <SudoProvider>
      <LastingDialogs>{page}</LastingDialogs>
    </SudoProvider>,
  )
const open = (fields: Partial<ApprovalRequest>) => draw(<ApprovalCard approval={{ ...request, ...fields }} />)
const buttons = () => screen.queryAllByRole('button').map((button) => button.textContent)

afterEach(() => setLanguage('tr'))
beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
beforeEach(() => vi.restoreAllMocks())

test.each<[string, Partial<ApprovalRequest>]>([
  ['ZEL düzeltmesi: -300', { action: 'ZEL_ADJUST', payload: { amount: -300 } }],
  ['ZEL düzeltmesi: +250', { action: 'ZEL_ADJUST', payload: { amount: 250 } }],
  ['ZEL düzeltmesi: ?', { action: 'ZEL_ADJUST' }],
  ['Ekip rolü: Yönetici', { action: 'STAFF_ROLE_SET', payload: { role: 'ADMIN' } }],
  ['Ekip rolü: rolsüz', { action: 'STAFF_ROLE_SET', payload: { role: null } }],
  ['Ekip rolü: Ekip üyesi', { action: 'STAFF_ROLE_SET', payload: { role: 'AUDITOR' } }],
  ['Başka bir değişiklik', { action: 'GIFT_CARDS_ENABLE' as never }],
  ['Masaüstü en düşük sürüm: sunucu ayarı', { action: 'DESKTOP_MIN_VERSION_SET', payload: { version: null } }],
  ['Ayarı gevşet: Yaş sınırını düşür', { action: 'SETTING_RELAX', targetId: 'signupAge' }],
  ['Ayarı gevşet: feedback', { action: 'SETTING_RELAX', targetId: 'feedback' }],
])('the name of a request is "%s"', async (title, fields) => {
  await open(fields)
  expect(screen.getByRole('heading').textContent).toBe(title)
})

test.each([
  [true, false, ['Onayla', 'Reddet'], null],
  [true, true, ['Onayla', 'Geri çek'], /başka bir yetkili yok/],
  [false, true, ['Geri çek'], /İkinci bir yetkilinin onayını bekliyor/],
  [false, false, [], /karara bağlayamazsın/],
])('the right to decide (%s) and an own request (%s) lead to %j', async (canApprove, wouldBeSolo, offered, words) => {
  await open({ canApprove, wouldBeSolo })
  expect(buttons()).toEqual(offered)
  if (words) expect(screen.getByText(words)).toBeTruthy()
})

test('a decided request shows by whom and why, and offers nothing more', async () => {
  await open({
    targetType: 'MARKET_GAME',
    status: 'APPROVED',
    solo: true,
    decidedBy: userOf('3', { displayName: 'Aslı' }),
    decisionNote: 'Uygun',
  })
  expect(buttons()).toEqual([])
  const { textContent } = screen.getByRole('article')
  expect(textContent).toContain('Tek yetkili onayı')
  expect(textContent).toContain('Karar veren: Aslı — Uygun')
  expect(textContent).not.toContain('son gün')
  expect(screen.queryByRole('link')).toBeNull()
})

test('a note is sent with every kind of decision, an empty one with none, and a refusal keeps the typed text', async () => {
  const post = vi.spyOn(api, 'post')
  post.mockRejectedValueOnce(new ApiError(403, 'FORBIDDEN', '', { reason: 'CONFLICT_OF_INTEREST' }))
  post.mockResolvedValue({ approval: request } as never)
  await open({ canApprove: true, wouldBeSolo: true })

  await userEvent.click(screen.getByRole('button', { name: 'Geri çek' }))
  await userEvent.type(screen.getByRole('textbox'), ' Yanlış topluluk ')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  expect((await screen.findByRole('alert')).textContent).toBe('Seninle ilgili bir isteği sen onaylayamazsın.')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await vi.waitUntil(() => !screen.queryByRole('dialog'))

  await userEvent.click(screen.getByRole('button', { name: 'Onayla' }))
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await vi.waitUntil(() => !screen.queryByRole('dialog'))
  expect(screen.queryByText('İstek onaya gönderildi')).toBeNull()
  const withdrawn = ['/staff/approvals/70/cancel', { note: 'Yanlış topluluk' }]
  expect(post.mock.calls).toEqual([withdrawn, withdrawn, ['/staff/approvals/70/approve', undefined]])
})

test('a note that is being written stays when a colleague was faster, and the answer reports that', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValueOnce({ items: [request], next: null } as never)
  get.mockResolvedValue({ items: [], next: null } as never)
  vi.spyOn(api, 'post').mockRejectedValue(new ApiError(409, 'CONFLICT', 'Bu istek artık beklemiyor.'))
  await draw(<ApprovalsPage />)
  await userEvent.click(await screen.findByRole('button', { name: 'Reddet' }))
  await userEvent.type(screen.getByRole('textbox'), 'Yetmez')
  await act(() => queryClient.invalidateQueries({ queryKey: staffQueryKeys.approvals('pending') }))
  await waitFor(() => expect(screen.queryByRole('article', { hidden: true })).toBeNull())
  expect(screen.getByRole('textbox')).toHaveProperty('value', 'Yetmez')
  await userEvent.click(screen.getByTestId('staff-confirm'))
  expect((await screen.findByRole('alert')).textContent).toBe('Bu istek artık beklemiyor.')
  // The server has no English texts.
  await act(() => setLanguage('en'))
  await userEvent.click(screen.getByTestId('staff-confirm'))
  await screen.findByText(/^This is no longer possible/)
})
