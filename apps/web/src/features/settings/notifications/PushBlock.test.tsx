/*
 * Checks that the push switch follows the device list of a simulated server and not the last
 * click. One test walks through a failed removal, a successful one and a dismissed permission
 * prompt, and compares the switch and the message after each. The steps build on each other, so
 * their order matters.
 */
import { screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { ME } from '../../../core/realtime/fixtures'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import * as push from '../../../shell/push'
import { openApp } from '../../../shell/testApp'
import { PushBlock } from './PushBlock'

// With spy, the module keeps its real functions but wraps them, so those without a mock below
// still run their own code.
vi.mock('../../../shell/push', { spy: true })

const device = (id: string, current: boolean) => ({ id, current, deviceName: `Cihaz ${id}`, lastUsedAt: null })
/**
 * Stands for the server's list. The mocked listPushDevices reads this variable at call time, so
 * assigning a new array changes what the next fetch returns.
 */
let devices: ReturnType<typeof device>[]

beforeEach(async () => {
  await ensureNamespaces(['settings', 'notifications'])
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  devices = [device('1', true), device('2', false)]
  vi.mocked(push.listPushDevices).mockImplementation(async () => devices)
  vi.mocked(push.pushServerConfig).mockResolvedValue({ publicKey: 'key' })
  vi.mocked(push.pushSupport).mockReturnValue({ ok: true })
  vi.mocked(push.devicePushPermission).mockResolvedValue('granted')
})

const toggle = () => screen.findByRole<HTMLButtonElement>('switch', { name: 'Bu cihazda anlık bildirimler' })
const isOn = async () => (await toggle()).getAttribute('aria-checked') === 'true'

test('the switch shows the server’s state, whatever was requested', async () => {
  await openApp(<PushBlock previews />)
  await screen.findByText('Cihaz 2')
  expect(await isOn()).toBe(true)

  // The removal fails and the list still holds device 1, so the switch has to stay on.
  vi.mocked(push.disablePush).mockRejectedValueOnce(new Error('offline'))
  await userEvent.click(await toggle())
  await screen.findByText('Cihaz kaldırılamadı.')
  expect(await isOn()).toBe(true)

  // Removing device 1 from the list before the call resolves lets the refetch that follows find no
  // current device, which turns the switch off.
  vi.mocked(push.disablePush).mockImplementationOnce(async () => {
    devices = [device('2', false)]
  })
  await userEvent.click(await toggle())
  await screen.findByText('Anlık bildirimler bu cihazda kapatıldı.')
  expect(await isOn()).toBe(false)

  vi.mocked(push.enablePush).mockRejectedValueOnce(new Error('dismissed'))
  await userEvent.click(await toggle())
  await screen.findByText(/^Bildirim izni verilmedi/)
  // A switch left disabled after the failure would keep the user from trying again.
  expect((await toggle()).disabled).toBe(false)
})
