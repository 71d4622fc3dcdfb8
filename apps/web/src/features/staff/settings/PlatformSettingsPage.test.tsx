import type { User } from '@kelva/contract/records'
import type { StaffRole } from '@kelva/contract/staff/roles'
import type { StaffSettingsAnswer } from '@kelva/contract/staff/settings'
import { ToastProvider } from '@kelva/ui'
import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { useGatewayStore } from '../../../core/realtime/store'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { SudoProvider } from '../kit'
import { PlatformSettingsPage } from './PlatformSettingsPage'

const NOTHING_STORED: StaffSettingsAnswer = { settings: [], feedbackEnvDisabled: false, mailFrom: null }

beforeAll(() => ensureNamespaces(['staff', 'communitySettings']))
beforeEach(() => useGatewayStore.setState({ me: null }))

async function open(staffRole: StaffRole, answer: Partial<StaffSettingsAnswer> = {}) {
  useGatewayStore.setState({ me: { staffRole } as User })
  vi.stubGlobal('fetch', async () => Response.json({ ...NOTHING_STORED, ...answer }))
  render(
    <QueryClientProvider client={new QueryClient()}>
      <ToastProvider>
        <SudoProvider>
          <PlatformSettingsPage />
        </SudoProvider>
      </ToastProvider>
    </QueryClientProvider>,
  )
  await screen.findByRole('region', { name: 'E-posta gönderen' })
}

const card = (name: string) => within(screen.getByRole('region', { name }))

test('people who may only view see every value and can change none', async () => {
  await open('MODERATOR')
  const controls = [
    ...screen.getAllByRole<HTMLButtonElement>('switch'),
    ...screen.getAllByRole<HTMLButtonElement>('radio'),
    ...screen.getAllByRole<HTMLInputElement>('textbox'),
  ]
  expect(controls.filter(({ disabled }) => !disabled)).toEqual([])
  expect(screen.queryAllByRole('button')).toEqual([])
  expect(screen.getAllByText('Varsayılan değer')).toHaveLength(10)
})

test('people who lose the right while editing see the stored value again', async () => {
  await open('ADMIN')
  const limit = card('Sinema salonu').getByRole<HTMLInputElement>('textbox')
  await userEvent.clear(limit)
  await userEvent.keyboard('333')
  act(() => useGatewayStore.setState({ me: { staffRole: 'ANALYST' } as User }))
  expect([limit.value, limit.disabled]).toEqual(['200', true])
})

test('without calls, the switches for their parts keep their values but are disabled', async () => {
  await open('ADMIN')
  const features = card('Özellik anahtarları')
  await userEvent.click(features.getByRole('switch', { name: 'Sesli görüşmeler' }))
  for (const name of ['Kamera', 'Ekran paylaşımı', 'Ses ve yayın kaydı']) {
    const part = features.getByRole<HTMLButtonElement>('switch', { name })
    expect([part.disabled, part.getAttribute('aria-checked')]).toEqual([true, 'true'])
  }
})

test('the cards show what the server keeps off and what needs a second person', async () => {
  await open('ADMIN', {
    feedbackEnvDisabled: true,
    deviceVerificationEnv: false,
    settings: [{ key: 'signupAge', value: { minAge: 18 }, updatedAt: '2026-12-01T10:00:00.000Z' }],
  })
  expect(card('Geri bildirim balonu').getByText(/FEEDBACK_DISABLED/)).toBeDefined()
  const device = card('Yeni cihaz doğrulaması')
  expect(device.queryByText(/gevşetme sayılır/)).toBeNull()
  await userEvent.click(device.getByRole('switch'))
  expect(device.getByText(/gevşetme sayılır/)).toBeDefined()
  expect(device.getByText(/NEW_DEVICE_VERIFICATION/)).toBeDefined()

  const age = card('Yaş sınırı')
  expect(age.getByText(/^— değiştirdi:/)).toBeDefined()
  await userEvent.click(age.getByRole('radio', { name: '16+' }))
  expect(age.getByText(/gevşetme sayılır/)).toBeDefined()
})

test('the preview of the banner appears as soon as there is a Turkish text', async () => {
  await open('OWNER')
  const banner = card('Bakım ve duyuru bandı')
  await userEvent.type(banner.getByRole('textbox', { name: 'Mesaj (İngilizce)' }), 'Soon')
  expect(banner.queryByText('Önizleme')).toBeNull()
  await userEvent.type(banner.getByRole('textbox', { name: 'Mesaj (Türkçe)' }), 'Az sonra')
  expect(within(banner.getByRole('status')).getByText('Az sonra')).toBeDefined()
})
