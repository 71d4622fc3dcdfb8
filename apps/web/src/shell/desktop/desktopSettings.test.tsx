import type { DesktopPrefs } from '@kelva/shared/desktopBridge'
import './testHost'
import { mergeSettingsPatch, type UserSettingsPatch } from '@kelva/contract/userSettings'
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { currentUserSettings } from '../../core/account/userSettings'
import { settingsOf } from '../../core/realtime/fixtures'
import { useGatewayStore } from '../../core/realtime/store'
import { api } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../testApp'
import { DesktopSection } from './DesktopSection'
import { useDesktopUpdate } from './hostState'
import { UpdatesSection } from './UpdatesSection'

// The queries go by visible text, so both namespaces have to be loaded before the first render.
beforeAll(() => ensureNamespaces(['settings', 'desktop']))

const prefs = () => useGatewayStore.getState().settings!.desktop
/**
 * Returns the first argument of each call to one host member, in call order. A call without
 * arguments gives undefined.
 */
const told = (member: string) => hostStandIn.calls.filter(([name]) => name === member).map(([, value]) => value)

// Clears the recorded calls, but not the answers, so a test that changes an answer puts it back
// itself.
beforeEach(() => {
  hostStandIn.calls = []
  // Answers as the server would, with the current settings and the patch merged in, so that a
  // saved change can be read back through prefs().
  vi.spyOn(api, 'patch').mockImplementation(
    async (_, patch) => mergeSettingsPatch(currentUserSettings()!, patch as UserSettingsPatch) as never,
  )
})

async function openSection(desktop: Partial<DesktopPrefs> = {}) {
  // Spreads the default desktop settings first, so a test names only the fields it cares about.
  useGatewayStore.setState({ settings: settingsOf({ desktop: { ...settingsOf().desktop, ...desktop } }) })
  await openApp(<DesktopSection />)
}

test('a change reaches the host at once and the account as the changed field alone', async () => {
  await openSection()
  const startMinimized = screen.getByRole<HTMLButtonElement>('switch', { name: 'Simge durumunda başlat' })
  expect(startMinimized.disabled).toBe(true)
  await userEvent.click(screen.getByRole('switch', { name: 'Bilgisayar açılınca KELVA’yı başlat' }))
  expect(startMinimized.disabled).toBe(false)
  // The host receives the complete desktop settings, while the account below receives a patch with
  // the one field.
  expect(told('host.applySettings')).toEqual([{ ...settingsOf().desktop, openOnStartup: true }])
  expect(api.patch).toHaveBeenCalledExactlyOnceWith('/users/@me/settings', { desktop: { openOnStartup: true } })
})

test('a start with the computer is offered only where the host can do it', async () => {
  const facts = hostStandIn.answers['settings.get'] as object
  // A copy is changed rather than the shared object, so that the original can be restored at the
  // end.
  hostStandIn.answers['settings.get'] = { ...facts, canOpenAtLogin: false }
  await openSection()
  await waitFor(() => expect(screen.queryByRole('switch', { name: 'Bilgisayar açılınca KELVA’yı başlat' })).toBeNull())
  hostStandIn.answers['settings.get'] = facts
})

// The second click returns the switch to the value the application is running with, and the offer
// has to disappear again.
test('a restart is offered only while the running application differs from the choice', async () => {
  await openSection()
  const hardware = screen.getByRole('switch', { name: 'Donanım hızlandırma' })
  await userEvent.click(hardware)
  await userEvent.click(await screen.findByRole('button', { name: 'Şimdi yeniden başlat' }))
  expect(hostStandIn.calls).toContainEqual(['settings.relaunch'])
  await userEvent.click(hardware)
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Şimdi yeniden başlat' })).toBeNull())
})

test('games are added trimmed and once, and the fiftieth is the last', async () => {
  // The names run from Oyun 0 to Oyun 48, which leaves room for exactly one more.
  await openSection({ manualGames: Array.from({ length: 49 }, (_, n) => `Oyun ${n}`) })
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Listede olmayan bir oyun ekle' })
  await userEvent.type(field, ' Oyun 3 {Enter}')
  // Trimmed, the name equals an entry, so the count stays at 49 and the field keeps its text,
  // spaces included.
  expect([prefs().manualGames.length, field.value]).toEqual([49, ' Oyun 3 '])
  screen.getByText('Bu oyun zaten listede.')
  await userEvent.clear(field)
  await userEvent.type(field, ' Mangala {Enter}')
  // This is the fiftieth game. It is stored without its spaces, and the field is emptied as a sign
  // of success.
  expect([prefs().manualGames.at(-1), field.value]).toEqual(['Mangala', ''])
  await userEvent.type(field, 'Satranç{Enter}')
  expect([prefs().manualGames.length, field.value]).toEqual([50, 'Satranç'])
  screen.getByText(/^En fazla 50 oyun/)
  // Removal still works on a full list and brings it back to 49.
  await userEvent.click(screen.getByRole('button', { name: 'Oyun 0 oyununu listeden çıkar' }))
  expect(prefs().manualGames).toHaveLength(49)
})

test('an opacity that was tried out is saved, also when the section closes at once', async () => {
  await openSection()
  const slider = screen.getByRole('slider', { name: 'Opaklık' })
  fireEvent.change(slider, { target: { value: '60' } })
  // While the slider is being tried out, the host already shows 60 but the account still holds 90.
  expect([told('host.applySettings'), prefs().voiceOverlayOpacity]).toMatchObject([[{ voiceOverlayOpacity: 60 }], 90])
  // An unrelated settings change arrives in between. It must not make the section drop the value
  // that is not saved yet.
  act(() => useGatewayStore.setState((state) => ({ settings: { ...state.settings!, hour24: false } })))
  // Unmounting stands for closing the section, and the pending 60 has to be saved at that moment.
  cleanup()
  expect(prefs().voiceOverlayOpacity).toBe(60)
})

test('the state of updates, and the actions for it', async () => {
  useGatewayStore.setState({ settings: settingsOf() })
  // 07:05 in UTC is expected below as 10:05, so the test depends on a time zone three hours ahead
  // of UTC.
  hostStandIn.answers['updates.check'] = {
    available: false,
    state: { phase: 'not-available', checkedAt: Date.UTC(2026, 0, 1, 7, 5) },
  }
  await openApp(<UpdatesSection />)
  await userEvent.click(screen.getByRole('button', { name: 'Güncellemeleri denetle' }))
  await screen.findByText('KELVA güncel. Son denetim: 10:05')

  // Puts the state into the store directly, as a report from the host would, and act() lets React
  // render it before the next query.
  act(() => useDesktopUpdate.setState({ state: { phase: 'downloaded', version: '2.0' } }))
  await userEvent.click(screen.getByRole('button', { name: 'Yeniden başlat' }))
  expect(hostStandIn.calls).toContainEqual(['updates.install'])

  act(() => useDesktopUpdate.setState({ state: { phase: 'disabled', reason: 'store' } }))
  await userEvent.click(screen.getByRole('button', { name: 'Microsoft Store’da denetle' }))
  expect(told('settings.openSystem')).toEqual(['store-updates'])
  // The channel choice is the radio group of this page, so its absence shows that ChannelBlock is
  // gone for a copy from the store.
  expect(screen.queryByRole('radiogroup')).toBeNull()
})
