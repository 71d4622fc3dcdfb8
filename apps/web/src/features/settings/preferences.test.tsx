/*
 * Tests how settings controls save, against a simulated server. A replaced api.patch records each
 * patch, merges it into the server variable and returns the result, so tests can compare both what
 * was sent and what ended up stored. The READY event fills the client's state first, because the
 * components read their settings from there. The tests concentrate on delayed and overlapping
 * saves, and the last one covers the level a community inherits.
 */
import type { NotificationSetting } from '@kelva/contract/records'
import { mergeSettingsPatch, type UserSettings, type UserSettingsPatch } from '@kelva/contract/userSettings'
import { act, fireEvent, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../core/account/session'
import { handleDispatch } from '../../core/gateway/gateway'
import { communityOf, ME, readyOf, settingsOf } from '../../core/realtime/fixtures'
import { api } from '../../core/server/api'
import { ensureNamespaces } from '../../core/texts/i18n'
import { SettingsLoader } from '../../shell/settingsKit'
import { openApp } from '../../shell/testApp'
import { AppearanceSection } from './appearance/AppearanceSection'
import { CommunityList } from './notifications/CommunityList'
import { QuietHoursEditor } from './notifications/QuietHoursEditor'
import { SoundsBlock } from './notifications/SoundsBlock'

/**
 * Has to be longer than the delays being tested; the quiet hours editor, for one, waits 600 ms.
 */
const DEBOUNCE_MS = 700

let server: UserSettings
let sent: UserSettingsPatch[]

beforeEach(async () => {
  await ensureNamespaces(['settings', 'notifications'])
  server = settingsOf()
  sent = []
  vi.spyOn(api, 'patch').mockImplementation(async (_, patch) => {
    sent.push(patch as UserSettingsPatch)
    // Merging into the current value makes a patch built from outdated settings visible: it would
    // overwrite the change stored before it.
    server = mergeSettingsPatch(server, patch as UserSettingsPatch)
    return server
  })
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf({ settings: server }))
})

/**
 * Waits in real time inside act, so the state updates that the timers trigger are applied before
 * the next check.
 */
const pass = () => act(() => new Promise((resolve) => setTimeout(resolve, DEBOUNCE_MS)))
const slide = (name: string, value: number) =>
  fireEvent.change(screen.getByRole('slider', { name }), { target: { value } })
const rootStyle = (name: string) => document.documentElement.style.getPropertyValue(name)

test('two sliders moved one after the other both keep their values; a reset cancels values that are not saved yet', async () => {
  await openApp(<AppearanceSection />)
  slide('Yazı boyutu', 18)
  slide('Yakınlaştırma', 120)
  // The page previews a value before it is saved: a zoom of 120 percent becomes a factor of 1.2.
  expect([rootStyle('--chat-font-size'), rootStyle('--app-zoom')]).toEqual(['18px', '1.2'])
  // A record from another device leaves the preview alone.
  act(() => handleDispatch('USER_SETTINGS_UPDATE', { ...server, density: 'compact' }))
  expect([rootStyle('--chat-font-size'), rootStyle('--app-zoom')]).toEqual(['18px', '1.2'])
  await pass()
  // Two separate patches show that moving the second slider did not cancel the waiting save of the
  // first.
  expect(sent).toEqual([{ fontScale: 18 }, { zoom: 120 }])

  // The reset comes while 150 still waits. If its save were not cancelled, it would arrive during
  // the pause and the zoom would not end at 100.
  slide('Yakınlaştırma', 150)
  await userEvent.click(screen.getByRole('button', { name: 'Varsayılana dön' }))
  await pass()
  expect(server).toMatchObject({ fontScale: 15, zoom: 100 })
  // An empty string means that the property is not set on the root element, so the font size falls
  // back to the stylesheet.
  expect([rootStyle('--chat-font-size'), rootStyle('--app-zoom')]).toEqual(['', '1'])
})

test('sounds that are switched in quick succession are all saved', async () => {
  await openApp(<SettingsLoader>{({ notifications }) => <SoundsBlock sounds={notifications.sounds} />}</SettingsLoader>)
  // The clicks follow each other without waiting, so later ones happen before the earlier saves
  // are done. Voice is not clicked and shows that an untouched field keeps its value.
  for (const name of ['Direkt mesaj', 'Bahsetme', 'Gelen arama']) fireEvent.click(screen.getByRole('switch', { name }))
  await pass()
  expect(server.notifications.sounds).toMatchObject({ message: true, mention: false, call: false, voice: true })
})

test('quiet hours keep typed times after a pause, and at once when they are turned off or the page is left; equal times are never saved', async () => {
  const editor = (
    <SettingsLoader>
      {({ notifications, timezone }) => <QuietHoursEditor stored={notifications.quietHours} timezone={timezone} />}
    </SettingsLoader>
  )
  const { go } = await openApp(
    [
      { path: '/a', element: editor },
      { path: '/b', element: null },
    ],
    '/a',
  )
  const type = (name: string, value: string) => fireEvent.change(screen.getByLabelText(name), { target: { value } })
  const toggle = () => userEvent.click(screen.getByRole('switch', { name: 'Sessiz saatler' }))
  await toggle()
  // Makes the start equal to the stored end, which brings up the error. The pause then outlasts
  // the save delay, and the start is still 23:00.
  type('Başlangıç', '08:00')
  await screen.findByText('Başlangıç ve bitiş aynı olamaz.')
  await pass()
  expect(server.notifications.quietHours).toMatchObject({ enabled: true, start: '23:00' })

  type('Başlangıç', '21:45')
  await pass()
  expect(server.notifications.quietHours).toMatchObject({ enabled: true, start: '21:45' })
  // There is no pause before the switch is clicked, so 22:15 can be stored only if the click takes
  // the waiting time along.
  type('Başlangıç', '22:15')
  await toggle()
  expect(server.notifications.quietHours).toMatchObject({ enabled: false, start: '22:15' })
  await toggle()
  type('Bitiş', '07:30')
  // The second route renders nothing, so the editor unmounts with 07:30 still waiting, and its
  // cleanup has to save it.
  await go('/b')
  expect(server.notifications.quietHours).toMatchObject({ enabled: true, start: '22:15', end: '07:30' })
})

test('a community without a level of its own shows the account’s general level', async () => {
  // The entry with target 0 holds the account's general level. Community 5 has no entry, so its
  // row has to show the text for MENTIONS.
  const all = { targetId: '0', level: 'MENTIONS' } as NotificationSetting
  handleDispatch('READY', readyOf({ communities: [communityOf('5')], notificationSettings: [all] }))
  await openApp(<CommunityList />)
  // This is the assertion itself, since getByText throws when the text is missing.
  screen.getByText('Yalnızca @bahsetmeler')
})
