/*
 * Follows a voice conversation in the desktop program while its main window is minimized, and what
 * becomes of the small panel that then stands for it. In the first test a second person listens in
 * an ordinary browser, so that speech and the shared picture are judged by what arrives there.
 * Settings are changed through the platform, as from another device, while keys, windows and the
 * screen lock go through the host's hands. The second test looks at the panel's position and at
 * how the program ends.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { expect, signIn, test } from './desktopHost'
import { hears, received, sitDown } from './mediaClient'
import { changeSettings } from './platform'

const F8 = 66
const F9 = 67

/** The simulated runtime's own hook gets the keys. The host only checks that a display answers, with any answer. */
const withHook = (answering: string) => ({
  KELVA_DISABLE_HOOK: '',
  DISPLAY: `127.0.0.1:${Number(new URL(answering).port) - 6000}`,
})

/** On a busy machine it takes long until a voice is heard on the other side. */
const PATIENTLY = { timeout: 45_000 }

/**
 * With a release delay of 0 the voice stops with the key, so silence can be expected right after a
 * release.
 */
const talkWith = (key: string) => ({
  // The browser's fake microphone beeps, which noise suppression would take for noise.
  voice: { mode: 'push-to-talk', pttReleaseDelayMs: 0, enhancedNoiseSuppression: false, noiseSuppression: false },
  keybinds: [{ action: 'pushToTalk', keys: [key], global: true }],
})

/**
 * The entry in localStorage belongs to the page's origin, so a page of the application must
 * already be open. It is written before goto, so that the room's page finds it when it loads.
 */
async function joinRoom(page: Page, path: string) {
  await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await page.goto(`http://kelva.localhost${path}`)
  await page.getByRole('button', { name: 'Sese katıl' }).click()
  await page.getByRole('toolbar', { name: 'Arama kontrolleri' }).waitFor()
}

test('while another program is in front, one talks with a held key, sees who speaks and shares a window', async ({
  computer,
  controls,
  platform,
  browser,
}) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  // Stored before the program starts, so F8 is the key from the moment of signing in.
  await changeSettings(platform.url, 'deniz', talkWith('F8'))
  const listener = await sitDown(browser, platform.url, 'ece', channels.Mola!)
  const isHeard = (expected: boolean) => expect.poll(() => hears(listener), PATIENTLY).toBe(expected)

  const host = await computer.start([], withHook(platform.url))
  const { hands } = host
  const page = await host.page()
  await signIn(page)
  await joinRoom(page, `/c/${id}/${channels.Mola}`)
  await hands.minimizeWindow('kelva')
  // The panel opens once the page is connected to the room.
  const panel = await host.page('overlay.html')
  // Silence is checked first, as otherwise an open microphone would pass for the held key below.
  await isHeard(false)

  await hands.holdKey(F8)
  await isHeard(true)
  // The key is not released before the lock. A release during it might go unnoticed, so the lock
  // itself has to end the talking.
  await hands.power('lock-screen')
  await isHeard(false)

  await hands.holdKey(F8)
  await isHeard(true)
  // F8 is still held when the key becomes F9. The old hold must end here, since its release would
  // no longer count for anything.
  await changeSettings(platform.url, 'deniz', talkWith('F9'))
  await isHeard(false)
  await hands.holdKey(F9)
  await isHeard(true)

  // A locator looks anew at each use, so this one serves for Deniz first and for Baran later.
  const speaking = panel.locator('.qv-vuser.is-speaking > .qv-truncate')
  await expect(speaking).toHaveText(['Deniz Aydın'])
  await hands.releaseKey(F9)
  await isHeard(false)
  // The list has to be empty before Baran joins, so that his name alone is expected next.
  await expect(speaking).toHaveCount(0)
  await controls.joinVoice('baran', channels.Mola!, { speaks: true })
  await expect(speaking).toHaveText(['Baran Çelik'])

  await panel.getByRole('button', { name: "KELVA'yı aç" }).click()
  // The main window comes first in the list and is shown again; the panel still exists but is
  // hidden.
  await expect.poll(async () => (await hands.windows()).map(({ visible }) => visible)).toEqual([true, false])
  await page.getByRole('button', { name: 'Ekran paylaş' }).first().click()
  await page.getByRole('tab', { name: 'Uygulamalar' }).click()
  await page.getByRole('radio', { name: 'Notlar' }).click()
  await page.getByRole('button', { name: 'Yayına başla' }).click()
  // A width above 0 means that a picture has reached the listener, not merely that sharing began.
  await expect.poll(async () => (await received(listener)).width).toBeGreaterThan(0)

  await hands.minimizeWindow('kelva')
  await panel.getByRole('button', { name: 'Odadan ayrıl' }).click()
  // Leaving the room closes the panel, where opening the main window only hid it.
  await expect.poll(async () => (await hands.windows()).length).toBe(1)
  await listener.close()
})

test('closing the window for good ends the program and its voice panel, which stays where it was put', async ({
  computer,
  controls,
}) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  const host = await computer.start()
  const page = await host.page()
  await signIn(page)
  await joinRoom(page, `/c/${id}/${channels.Mola}`)
  await host.hands.minimizeWindow('kelva')
  const windows = async () => (await host.hands.windows()).map(({ url }) => url)
  await expect.poll(windows, PATIENTLY).toContain('app://kelva/_desktop/overlay.html')
  await host.hands.moveWindow('overlay.html', 300, 200)
  await page.evaluate(() => {
    // Only the changed preference is sent, which the type does not allow, hence the cast.
    window.kelvaDesktop!.applySettings({ closeToTray: false } as never)
    // Once the host answers this, it has heard of the change.
    return window.kelvaDesktop!.settings.get()
  })
  // The panel's address contains 'kelva' too, so the part with /c/ is needed to mean the main
  // window.
  await host.hands.closeWindow('kelva/c/')
  await host.ended
  // Read only after the program has ended, when nothing can write the position any more.
  const file = join(computer.folder, 'programs/KELVA/voice-overlay.json')
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual({ x: 300, y: 200 })
})
