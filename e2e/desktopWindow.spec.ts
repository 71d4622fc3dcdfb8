/*
 * Checks the main window of the host from outside and inside: how it answers links, how it comes
 * back after a restart, what it refuses to its page and which addresses it hands to the system.
 * Each test has a computer of its own, and runs on the same computer share its folder, so a later
 * run finds the session and the window's state. Launching the program while a run is going on
 * brings no second host: the new process passes its link on and exits. Window states are read
 * through the hands, and the page is driven directly.
 */
import { expect, signIn, test } from './desktopHost'
import { holdBack } from './platform'

test('a link from outside finds the running program, in whatever state it is', async ({ computer }) => {
  const host = await computer.start()
  const page = await host.page()
  await signIn(page)
  // A closed window waits in the tray.
  await host.hands.closeWindow('kelva')
  expect((await host.hands.windows())[0]).toMatchObject({ visible: false })
  // Only launch() is used, because no new run will arrive. The link has to show up in the page of
  // the first run, and this process has to exit with 0.
  const second = computer.launch(['kelva://u/ece?from=mail'])
  await page.waitForURL('**/u/ece')
  expect((await host.hands.windows())[0]).toMatchObject({ visible: true, focused: true, minimized: false })
  await expect.poll(() => second.exitCode).toBe(0)

  // A page that is being loaded cannot follow a link yet. Its code comes only after the host has heard of the link.
  const letCodeThrough = await holdBack(page, /\/desktopAdapter-[^/]*\.js$/)
  await page.evaluate(() => location.reload())
  // The scheme is written in capitals and without slashes here, unlike in the first link, and has
  // to work just the same.
  const third = computer.launch(['KELVA:u/mert'])
  await expect.poll(() => third.exitCode).toBe(0)
  await letCodeThrough()
  await page.waitForURL('**/u/mert')

  // Without the tray, closing the window ends the program, since nobody could open it again.
  await page.evaluate(async () => {
    // The current preferences are read first and sent back whole, so that only closeToTray
    // changes.
    const { prefs } = await window.kelvaDesktop!.settings.get()
    window.kelvaDesktop!.applySettings({ ...prefs, closeToTray: false })
    // Once the host answers this, it has heard of the change.
    await window.kelvaDesktop!.settings.get()
  })
  await host.hands.closeWindow('kelva')
  await host.ended
})

test('the window opens as it was left, and after a hidden start only when it is wanted', async ({ computer }) => {
  const first = await computer.start()
  let page = await first.page()
  await signIn(page)
  expect(await page.evaluate(() => window.kelvaDesktop!.window.setSize!('1100x700'))).toBe('1100x700')
  expect(await first.hands.press('kelva', { key: '+', control: true, shift: true })).toBe(false)
  // The keys have enlarged the page to 110 percent, so fewer of its own pixels fit into the
  // window: 1100 / 1.1 = 1000 and 700 / 1.1 = 636.
  await expect.poll(() => page.evaluate(() => [innerWidth, innerHeight])).toEqual([1000, 636])
  await page.evaluate(() => window.kelvaDesktop!.window.setSize!('auto'))
  // Left maximized on purpose: the next run has to open in this state.
  await page.evaluate(() => window.kelvaDesktop!.window.maximize())
  // quit() waits until the program has ended. A launch before that would be taken for a link to
  // the running one.
  await first.quit()

  const hidden = await computer.start(['--hidden', 'kelva:u/ece'])
  page = await hidden.page()
  // The page loads and follows the link although its window is hidden.
  await page.waitForURL('**/u/ece')
  const shown = async () => (await hidden.hands.windows())[0]
  expect(await shown()).toMatchObject({ visible: false })
  await hidden.hands.chooseInTray("KELVA'yı aç")
  expect(await shown()).toMatchObject({ visible: true, focused: true })
  expect(await page.evaluate(() => window.kelvaDesktop!.window.getState())).toMatchObject({ maximized: true })

  // A restart shows the window, opens no old link, and is not prevented by unsaved edits.
  await page.evaluate(() => {
    // Such a listener can hold up the unloading of a page, as a form with unsaved edits does.
    addEventListener('beforeunload', (event) => event.preventDefault())
    window.kelvaDesktop!.settings.relaunch()
  })
  // The program starts itself again, so the test waits for the next arrival and launches nothing.
  const anew = await computer.started()
  // The hidden run was started with a link to /u/ece; arriving at /home shows that the link was
  // not used a second time.
  await (await anew.page()).waitForURL('**/home')
  expect((await anew.hands.windows())[0]).toMatchObject({ visible: true, focused: true })
})

test('the window shows nothing but the application, which may use only what it needs', async ({ computer }) => {
  const host = await computer.start()
  const page = await host.page()
  await page.getByLabel('E-posta veya kullanıcı adı').waitFor()
  // Three ways out of the application: a local file, a new window and a change of the page's own
  // address.
  await page.evaluate(() => {
    open('file:///etc/passwd')
    open('https://kelva.example/help')
    location.assign('https://kelva.example/away')
  })
  // The list is compared as a whole, so the file's address must not have been handed to the system
  // either.
  await expect.poll(host.hands.opened).toEqual(['https://kelva.example/help', 'https://kelva.example/away'])
  await expect(page.getByLabel('E-posta veya kullanıcı adı')).toBeVisible()

  const states = await page.evaluate(() =>
    Promise.all(
      ['geolocation', 'midi', 'notifications'].map(
        async (name) => (await navigator.permissions.query({ name: name as PermissionName })).state,
      ),
    ),
  )
  // The answers stand in the order of the names asked for: only notifications are granted.
  expect(states).toEqual(['denied', 'denied', 'granted'])
  const changed = await page.evaluate(() => {
    const { config } = window.kelvaDesktop!
    // Writing to a protected property may throw or be ignored. Either is fine, as the value is
    // read again afterwards.
    try {
      config.apiUrl = 'https://elsewhere.example'
    } catch {}
    return config.apiUrl
  })
  expect(changed).toMatch(/^http:\/\/127/)

  // A crashed page reloads by itself, at the start page.
  await page.goto(new URL('/register', page.url()).href)
  await host.hands.crashPage('kelva')
  await expect.poll(async () => (await host.hands.windows())[0]?.url).toMatch(/^app:\/\/kelva\/login/)
})

test('a link to a place in KELVA opens in the program, and every other one outside', async ({ computer, controls }) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const host = await computer.start()
  const page = await host.page()
  await signIn(page)
  // Goes to the running program like any second launch, here with a path that leads to a channel.
  computer.launch([`kelva:c/${id}/${channels.genel}`])
  await page.waitForURL(`**/c/${id}/${channels.genel}`)
  // The address that "copy the link" copies here.
  const { origin } = new URL(page.url())
  const writing = page.getByRole('textbox', { name: /genel kanalına mesaj gönder/ })
  // One message carries both kinds of link, an inner and an outer one, so both are clicked in the
  // same place.
  await writing.fill(`${origin}/c/${id}/${channels.oyun} https://kelva.example/help`)
  await writing.press('Enter')
  await page.getByRole('link', { name: 'https://kelva.example/help' }).click()
  await expect.poll(host.hands.opened).toEqual(['https://kelva.example/help'])
  await page.getByRole('link', { name: `/c/${id}/${channels.oyun}` }).click()
  await page.waitForURL(`**/c/${id}/${channels.oyun}`)
  // Still the one address from before: the inner link was not given to the system as well.
  expect(await host.hands.opened()).toHaveLength(1)

  // The program brings the licenses of its own parts and of the page's.
  await page.goto(new URL('/settings/about', page.url()).href)
  await page.getByText('Lisans metinlerini göster').click()
  // The m flag lets ^ and $ match at each line, because name and version are one line within a
  // longer text.
  const texts = page.getByText(/^react-dom [\d.]+$/m)
  await expect(texts).toContainText('Permission is hereby granted')
  await expect(texts).toContainText(/^electron-updater [\d.]+$/m)
})
