/*
 * Exercises the frame around the pages: command palette, shortcuts, the rail of communities,
 * context menus and the sheet that replaces them on phones. The small helpers at the top find the
 * palette, rail entries and menu entries, and walk through nested menus one click after another.
 * Tests that use the rail or global shortcuts wait for the late-loading code first, as keys
 * pressed before that could go unheard. Several tests hold back or refuse requests to see what the
 * shell shows when the server is slow or fails.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

const palette = (page: Page) => page.getByRole('dialog', { name: 'Komut paleti' })
/**
 * The name matches in part, so an entry is still found when a count of mentions is added to it.
 */
const railEntry = (page: Page, name: string) => page.locator('.qv-rail').getByRole('button', { name })
/**
 * An entry that can be ticked has another role than a plain one, and a search by role finds only
 * the role it names. With both, callers need not know which kind they choose.
 */
const menuEntry = (page: Page, name: string) =>
  page.getByRole('menuitem', { name, exact: true }).or(page.getByRole('menuitemcheckbox', { name, exact: true }))
/**
 * Chains the clicks, so that each waits for the one before: 'Roller' has to be open before
 * 'Moderatör' can be found in it. With no names it does nothing.
 */
const choose = (page: Page, ...names: string[]) =>
  names.reduce<Promise<void>>((before, name) => before.then(() => menuEntry(page, name).click()), Promise.resolve())

/** Global dialogs and the code for dragging in the rail load after the first page. */
const settled = (page: Page) =>
  expect(page.locator('.qv-rail [aria-roledescription]').first()).toBeVisible({ timeout: 20_000 })

test('the shell can be used with the keyboard alone', async ({ visit, controls }) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const page = await visit('deniz')
  // Without this wait Control+k could be pressed before anything listens for it.
  await settled(page)

  await page.keyboard.press('Control+k')
  await expect(palette(page)).toBeVisible()
  await page.keyboard.type('#oyun')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(`/c/${id}/${channels.oyun}`)
  await expect(page.getByRole('textbox', { name: /oyun kanalına mesaj gönder/ })).toBeFocused()
  // One channel up from oyun is genel, while the next shortcut moves by whole communities.
  await page.keyboard.press('Alt+ArrowUp')
  await expect(page).toHaveURL(`/c/${id}/${channels.genel}`)
  await page.keyboard.press('Control+Alt+ArrowDown')
  await expect(page).toHaveURL(`/c/${communities['Kod Kahvesi']!.id}`)

  // What was chosen last is offered first.
  await page.keyboard.press('Control+k')
  await expect(palette(page).getByRole('option').first()).toContainText('#oyun')

  // Two beginnings of words are a command. The letters of a name are one only by chance, here that for one's status.
  const chosen = palette(page).getByRole('option', { selected: true })
  // Here "durum" begins Durumu and "çev" begins Çevrimiçi.
  await page.keyboard.type('durum çev')
  await expect(chosen).toHaveText(/^Durumu değiştir: Çevrimiçi/)
  // Selects the query, so that typing replaces it and does not add to it.
  await page.keyboard.press('Control+a')
  await page.keyboard.type('irem')
  // No command fits, so searching the messages has to be the selected choice.
  await expect(chosen).toHaveText(/^Mesajlarda ara: irem/)

  // Somebody from a community, who is no friend yet.
  await page.keyboard.press('Control+a')
  await page.keyboard.type('@selin')
  await expect(chosen).toHaveText(/^Kişilerde ara: selin/)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('tabpanel', { name: 'Kişiler' }).getByRole('button', { name: /@selin/ })).toBeVisible()
  await page.keyboard.press('Escape')
  await page.keyboard.press('Control+k')

  // The search that opens from the palette has the focus in its field.
  await page.keyboard.press('Control+a')
  await page.keyboard.type('harita')
  await expect(palette(page).getByRole('option', { name: 'Mesajlarda ara: harita' })).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('combobox', { name: 'Arama sorgusu' })).toBeFocused()
  await page.keyboard.press('Escape')
  // A single Escape has to close the search, with no palette left open behind it.
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await railEntry(page, 'Sinema Kulübü').focus()
  await page.keyboard.press('Shift+F10')
  await expect(page.getByRole('menu')).toBeVisible()
  // The arrow opens the submenu, as a click would for the mouse.
  await page.getByRole('menuitem', { name: 'Sessize al' }).press('ArrowRight')
  await page.getByRole('menuitem', { name: '1 saat' }).press('Enter')
  await expect(page.getByRole('menu')).toHaveCount(0)
  // Closing a menu has to give the focus back to its entry. The next Shift+F10 depends on it, as
  // it goes to whatever has the focus.
  await expect(railEntry(page, 'Sinema Kulübü')).toBeFocused()
  await page.keyboard.press('Shift+F10')
  // The entry now offers to end the mute and names the time left, which shows that the choice was
  // kept.
  await expect(page.getByRole('menuitem', { name: /^Sesi aç/ })).toContainText('kaldı')
  await page.keyboard.press('Escape')

  await page.keyboard.press('Control+/')
  await expect(page.getByRole('dialog', { name: 'Klavye kısayolları' })).toContainText('Önceki / sonraki kanal')
})

test('the user’s own keys replace those of a built-in shortcut', async ({ visit }) => {
  const page = await visit('deniz')
  await settled(page)
  await page.keyboard.press('Control+Shift+M')
  const microphone = page.getByRole('button', { name: 'Mikrofonu kapat' })
  // First the built-in shortcut closes the microphone, so the new keys have to open it again to be
  // noticed.
  await expect(microphone).toHaveAttribute('aria-pressed', 'true')

  // Control+k already opens the palette, which makes this a conflict that the person's own choice
  // must win.
  const keybinds = [{ action: 'toggleMute', keys: ['Ctrl', 'K'], global: false }]
  await page.evaluate(
    async (body) => {
      // The request runs inside the page, so the browser adds the session's cookie, and the answer
      // holds the token for the next call. The shell itself is not told and has to hear of the new
      // keys from the server.
      const answer = await fetch('/api/v1/auth/refresh', { method: 'POST', credentials: 'include' })
      const { accessToken } = await answer.json()
      const headers = { authorization: `Bearer ${accessToken}`, 'content-type': 'application/json' }
      await fetch('/api/v1/users/@me/settings', { method: 'PATCH', headers, body: JSON.stringify(body) })
    },
    { keybinds },
  )
  // Nothing on the page tells when the new keys have arrived, so the press is repeated until the
  // microphone opens. The short timeout keeps an early press from using up much time.
  await expect(async () => {
    await page.keyboard.press('Control+k')
    await expect(microphone).toHaveAttribute('aria-pressed', 'false', { timeout: 200 })
  }).toPass()
  // The keys may now do one thing only, and the palette must not open along with it.
  await expect(palette(page)).toBeHidden()
})

test('a community is marked as read from its menu, and a refused mute is reported and undone', async ({
  visit,
  controls,
}) => {
  const page = await visit('deniz')
  await settled(page)
  const entry = railEntry(page, 'Kuzey Işığı')
  await expect(entry).toHaveAccessibleName(/1 bahsedilme/)
  await entry.click({ button: 'right' })
  await choose(page, 'Okundu olarak işaretle')
  // A plain string has to match the whole name, so nothing about mentions may be left in it.
  await expect(entry).toHaveAccessibleName('Kuzey Işığı')

  // The path's last part is left open, so the mute is refused for whichever community it concerns.
  // The message is what the person must get to read.
  await controls.refuse({ method: 'PUT', path: '/users/@me/notification-settings/*' }, 500, { message: 'Olmadı.' })
  await entry.click({ button: 'right' })
  await choose(page, 'Sessize al', '15 dakika')
  await expect(page.getByText('Olmadı.')).toBeVisible()
  await entry.click({ button: 'right' })
  // A menu that still believed in the mute would offer 'Sesi aç' here.
  await expect(page.getByRole('menuitem', { name: 'Sessize al' })).toBeVisible()
})

test('folders of the rail come and go by menu', async ({ visit }) => {
  const page = await visit('deniz')
  await settled(page)
  await railEntry(page, 'Kod Kahvesi').click({ button: 'right' })
  await choose(page, 'Klasöre ekle', 'Yeni klasör')
  const folder = page.locator('.qv-rfolder-btn')
  // The folder has to exist before the next menu is opened, because that menu offers it as a
  // target.
  await expect(folder).toBeVisible()
  await railEntry(page, 'Sinema Kulübü').click({ button: 'right' })
  // The folder was given no name and is offered under that of the community in it.
  await choose(page, 'Klasöre ekle', 'Kod Kahvesi')
  await expect(page.locator('.qv-rfolder [data-rail-folder]')).toHaveCount(2)
  await folder.click({ button: 'right' })
  await choose(page, 'Klasörü dağıt')
  await expect(folder).toHaveCount(0)
})

test('two roles given in quick succession both stay, and others see them', async ({ visit, controls }) => {
  const { communities, users } = await controls.world()
  const { id, channels } = communities['Kuzey Işığı']!
  const wide = { viewport: { width: 1440, height: 900 } }
  const path = `/c/${id}/${channels.genel}`
  const [page, friend] = await Promise.all([visit('deniz', path, wide), visit('ece', path, wide)])
  // Found by id, as the same person's name can also stand elsewhere on the page.
  const member = page.locator(`.qv-member[data-user-id="${users.defne}"]`)
  const give = async (role: string) => {
    await member.click({ button: 'right' })
    await choose(page, 'Roller', role)
  }
  // Only the first change is held, before it is handled, so the second role is chosen while the
  // first is still on its way. If the second change started from the old roles, it would drop
  // Moderatör.
  const answers = await controls.hold({ method: 'PATCH', path: `/communities/${id}/members/*`, times: 1 }, 'request')
  await give('Moderatör')
  await give('Oyuncu')
  await answers.holding()
  // Let go only now, with both choices made.
  await answers.remove()
  await expect(friend.getByRole('list', { name: /^Moderatör/ }).getByText('Defne')).toBeVisible()
  await member.click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Roller' }).click()
  // The menu is opened afresh, so the ticks show what was kept and not what was just clicked.
  for (const role of ['Moderatör', 'Oyuncu']) {
    await expect(page.getByRole('menuitemcheckbox', { name: role, exact: true })).toBeChecked()
  }
})

test('the copy of a private channel stays private when it fails half-way', async ({ visit, controls }) => {
  const { id } = (await controls.world()).communities['Kuzey Işığı']!
  const [page, stranger] = await Promise.all([visit('deniz', `/c/${id}`), visit('ece', `/c/${id}`)])
  // Setting permissions fails while creating a channel still works, which stops the copy between
  // the two steps.
  await controls.refuse({ method: 'PUT', path: '/channels/*/permissions/*' }, 500)
  await page.getByRole('link', { name: 'yönetim' }).click({ button: 'right' })
  await choose(page, 'Kanalı kopyala')
  await expect(page.getByText('Kanal kopyalanamadı.')).toBeVisible()
  // The copy exists despite the error, so its absence on the other page below says something about
  // privacy.
  await expect(page.getByRole('link', { name: 'yönetim' })).toHaveCount(2)

  // Waits until the list of channels is there, since an empty page would also show no such link.
  await expect(stranger.getByRole('link', { name: 'genel' }).first()).toBeVisible()
  await expect(stranger.getByRole('link', { name: 'yönetim' })).toHaveCount(0)
})

test('on a phone a long press opens the menu as a sheet', async ({ visit, controls }) => {
  const page = await visit('deniz', '/communities', PHONE)
  // Touches are sent through the browser's debugging protocol, because a tap would lift the finger
  // too early for a long press.
  const touch = await page.context().newCDPSession(page)
  const sheet = page.getByTestId('action-sheet')
  const hold = async (target: Locator) => {
    // The position counts from the window's corner. A target at 16, 100 is touched at 36, 106,
    // just inside its upper left. The target must be visible, or there is no box to read.
    const { x, y } = (await target.boundingBox())!
    const point = { x: x + 20, y: y + 6, radiusX: 12, radiusY: 12 }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] })
    // The finger stays down until the sheet is there, so the press lasts as long as the page needs
    // and no fixed time is assumed.
    await expect(sheet).toBeVisible()
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  await hold(page.getByRole('link', { name: 'Kod Kahvesi' }))
  // Lifting the finger must not follow the link that was pressed.
  await expect(page).toHaveURL('/communities')
  await sheet.getByRole('button', { name: 'Sessize al' }).click()
  await sheet.getByRole('button', { name: '8 saat' }).click()
  await expect(sheet).toBeHidden()
  await expect(page.getByRole('link', { name: /^Kod Kahvesi$/ })).toBeVisible()

  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  await page.goto(`/c/${id}/${channels.genel}`)
  // Right below the name of the author, which has a menu of its own.
  await hold(page.getByRole('paragraph').filter({ hasText: 'Saat kaçta başlasak?' }))
  await expect(sheet.getByRole('button', { name: 'Yanıtla' })).toBeVisible()
})
