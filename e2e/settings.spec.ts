/*
 * Checks that settings take effect at once, reach the same person's other pages and outlast a
 * reload. Where a change must travel, two pages of deniz are open: one makes the change, and the
 * other is only watched. The phone test covers the way in and out instead, from a profile through
 * the list of sections and back, and ends by signing out. The tests lean on the order of their
 * steps, since the address a visit began at is where closing has to lead.
 */
import type { Locator } from '@playwright/test'
import { expect, PHONE, test } from './platform'

test('a change in the settings is shown at once, here and on the person’s other devices', async ({
  visit,
  controls,
}) => {
  const page = await visit('deniz', '/messages')
  // A second sign-in of the same person, on which nothing is pressed in this test.
  const other = await visit('deniz')
  await page.getByRole('button', { name: 'Kullanıcı ayarları' }).click()
  const sections = page.getByRole('navigation', { name: 'Kullanıcı ayarları' })
  await sections.getByRole('link', { name: 'Görünüm' }).click()
  await page.getByRole('radio', { name: /^Aydınlık/ }).click()
  for (const one of [page, other]) await expect(one.locator('html')).toHaveAttribute('data-theme', 'light')

  // The system's contrast theme removes the backgrounds, but what they showed stays visible.
  await page.emulateMedia({ forcedColors: 'active' })
  await sections.getByRole('link', { name: 'Ses ve Görüntü' }).click()
  const main = page.getByRole('main')
  // Reads the colour as the browser finally paints it, forced colours included, and not as the
  // style sheet wrote it.
  const groundOf = (one: Locator) => one.evaluate((element) => getComputedStyle(element).backgroundColor)
  // Each pair holds a chosen and an unchosen state of the same kind of control. If forced colours
  // painted both alike, nobody could tell which one is chosen.
  for (const [chosen, other] of [
    [main.getByRole('radio', { checked: true }), main.getByRole('radio', { checked: false })],
    [main.getByRole('switch', { checked: true }), main.getByRole('switch', { checked: false })],
    [main.locator('.qv-slider-fill'), main.locator('.qv-slider-track')],
    [sections.getByRole('link', { name: 'Ses ve Görüntü' }), sections.getByRole('link', { name: 'Dil' })],
  ] as const) {
    expect(await groundOf(chosen.first())).not.toBe(await groundOf(other.first()))
  }
  // Back to normal before the remaining steps, which do not concern the contrast theme.
  await page.emulateMedia({ forcedColors: 'none' })

  await sections.getByRole('link', { name: 'Dil' }).click()
  // The language stays, although the page is loaded again before an answer arrives.
  await controls.hold({ method: 'PATCH', path: '/users/@me/settings' })
  await page.getByRole('radio', { name: /^English/ }).click()
  await expect(page.getByRole('heading', { level: 1, name: 'Language' })).toBeVisible()
  // This page can learn of the change only through the server, so the request has got there even
  // though its answer is held back.
  await expect(other.getByRole('button', { name: 'User settings' })).toBeVisible()

  // Closing leads back to where the settings were opened, however many sections were visited.
  await page.getByRole('combobox', { name: 'Time zone' }).focus()
  // The focus is in a field here, and Escape has to close the settings all the same.
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/\/messages$/)
  await page.reload()
  await expect(page.getByRole('button', { name: 'User settings' })).toBeVisible()
  // Both changes must survive the reload: the language, whose answer was held back, and the theme
  // chosen long before it.
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'light')
})

test('a phone goes from the list to a section and back to where it came from, and signs out', async ({ visit }) => {
  const page = await visit('deniz', '/u/deniz', PHONE)
  await page.getByRole('button', { name: 'Ayarlar' }).click()
  await page.getByRole('link', { name: 'Gizlilik ve Güvenlik' }).click()
  const blocked = page.getByRole('list', { name: 'Engellenenler' })
  await blocked.getByRole('button', { name: /^Engeli kaldır/ }).click()
  // The seeded list has a single entry. With two, the click above would fail for matching more
  // than one button.
  await expect(page.getByText('Kimseyi engellemedin.')).toBeVisible()
  // From here on the page has no memory of its own of how it was reached, yet closing must still
  // find the profile.
  await page.reload()
  await page.getByRole('button', { name: 'Ayarlara dön' }).click()
  await page.getByRole('button', { name: 'Ayarları kapat' }).click()
  await expect(page).toHaveURL(/\/u\/deniz$/)

  // What stands above the linked part loads later.
  await page.goto('/settings/privacy')
  await page.getByRole('link', { name: 'Hesabım › Tehlikeli bölge' }).click()
  // Being visible would not be enough, since a button far below the edge of the screen counts as
  // visible too.
  await expect(page.getByRole('button', { name: 'Devre dışı bırak' })).toBeInViewport()

  await page.goto('/settings')
  await page.getByRole('button', { name: 'Çıkış yap' }).click()
  // The dialog's button has the same name as the one that opened it, so the search is limited to
  // the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Çıkış yap' }).click()
  await expect(page).toHaveURL(/\/login$/)
})

test('a channel is muted from its bell and set from its dialog, on every device', async ({ visit }) => {
  const page = await visit('deniz', '/c/1')
  await page.getByRole('button', { name: /^Kod Kahvesi/ }).click()
  // Both the sidebar and the community's home lead there.
  await page
    .getByRole('link', { name: /^genel/ })
    .first()
    .click()
  // Only the path is passed on, so the second page opens the very channel the first one reached by
  // clicking.
  const other = await visit('deniz', new URL(page.url()).pathname)
  await page.getByRole('button', { name: 'Bildirim ayarları' }).click()
  // A double click must not also hit the button that ends the mute.
  await page.getByRole('button', { name: '8 saat' }).dblclick()
  await expect(other.getByRole('button', { name: 'Bildirim ayarları (sessizde)' })).toBeVisible()

  await page.getByRole('button', { name: 'Tüm ayarlar' }).click()
  const dialog = page.getByRole('dialog', { name: 'Bildirim ayarları' })
  await expect(dialog.getByText('#genel · Kod Kahvesi')).toBeVisible()
  await dialog.getByRole('radio', { name: /^Yalnızca @bahsetmeler/ }).click()
  // The channel is muted at this point, so this click ends the mute.
  await dialog.getByRole('switch', { name: 'Sessize al' }).click()
  // The exact name matters: 'Bildirim ayarları (sessizde)' contains it, and a loose match would
  // pass while still muted.
  await expect(other.getByRole('button', { name: 'Bildirim ayarları', exact: true })).toBeVisible()
  await dialog.getByRole('button', { name: 'Varsayılana dön' }).click()
  await expect(dialog.getByRole('radio', { name: /^Varsayılan/ })).toBeChecked()
})
