/*
 * Drives the account settings in a browser and checks what becomes of a change on another open
 * page, after a lost answer, or when a phone is turned. `visit` gives the signed-in pages,
 * `controls` loses the answers, and small helpers press buttons and confirm dialogs with a
 * password. The steps of a test build on one another, so a password or backup code from one step
 * is needed in a later one.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, PHONE, test } from './platform'

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const dialog = (page: Page) => page.getByRole('dialog')

/**
 * Sends the dialog's whole form with Enter, including fields filled before, and does not wait for
 * the outcome: the caller has to expect it.
 */
async function prove(page: Page, password = SAMPLE_PASSWORD) {
  await dialog(page).getByLabel('Mevcut şifre').fill(password)
  await page.keyboard.press('Enter')
}

/** A click right after the codes have appeared counts as the second one of a double click. */
const closeCodes = (page: Page) =>
  expect(async () => {
    const done = dialog(page).getByRole('button', { name: 'Tamam' })
    if (await done.isVisible()) await done.click({ timeout: 1000 })
    // If the click was ignored, this fails and `toPass` runs the block again; once the button is
    // gone, the click is skipped.
    await expect(done).toBeHidden({ timeout: 1000 })
  }).toPass()

test('a new name, a second step and a new password count everywhere at once', async ({ visit }) => {
  const page = await visit('deniz', '/settings/account')
  // Never reloaded or clicked, so what it shows later must have reached it by itself.
  const elsewhere = await visit('deniz', '/settings/account')

  await page.getByRole('button', { name: 'Düzenle', description: 'Kullanıcı adı' }).click()
  // Differs from the account `ece` only in case. The wrong password is reported first, and the
  // name is called taken only once the right one is given.
  await page.getByRole('textbox', { name: 'Kullanıcı adı' }).fill('Ece')
  await press(page, 'Kaydet')
  await prove(page, 'yanlış')
  await expect(dialog(page).getByRole('alert')).toHaveText('Şifre hatalı.')
  // A dialog that is opened again must not contain the password.
  await page.keyboard.press('Escape')
  await press(page, 'Kaydet')
  await expect(dialog(page).getByLabel('Mevcut şifre')).toHaveValue('')
  await prove(page)
  await expect(page.getByRole('alert')).toHaveText('Bu kullanıcı adı alınmış.')
  await page.getByRole('textbox', { name: 'Kullanıcı adı' }).fill('Kaptan.Deniz')
  await page.keyboard.press('Enter')
  await prove(page)
  await expect(elsewhere.getByText('@kaptan.deniz')).toBeVisible()

  await press(page, 'İki adımlı doğrulamayı aç')
  await prove(page)
  await dialog(page).getByLabel('Kod', { exact: true }).fill('123456')
  await page.keyboard.press('Enter')
  // Read before the dialog closes, since the last step enters it in place of a code.
  const backupCode = await dialog(page).getByRole('listitem').first().innerText()
  await closeCodes(page)
  await expect(elsewhere.getByText(/^Açık — girişlerde/)).toBeVisible()

  await press(page, 'Şifreyi değiştir')
  await dialog(page).getByLabel('Mevcut şifre').fill('yanlış')
  await dialog(page).getByLabel('Yeni şifre').fill('bambaşka bir şifre')
  await page.keyboard.press('Enter')
  await expect(dialog(page).getByLabel('Mevcut şifre')).toBeFocused()
  // Only the current password is filled again; the new one must have stayed in its field after the
  // refusal.
  await prove(page)
  await expect(page.getByText(/^Şifren güncellendi/)).toBeVisible()
  await expect(elsewhere).toHaveURL(/\/login/)

  await press(page, 'Devre dışı bırak')
  await dialog(page).getByLabel('Kod', { exact: true }).fill(backupCode)
  await prove(page, 'bambaşka bir şifre')
  await expect(page).toHaveURL(/\/login/)
  await expect(page.getByText(/^Hesabın devre dışı bırakıldı/)).toBeVisible()
})

test('a change whose answer got lost counts, and trying again is not refused', async ({ controls, visit, page }) => {
  // With `times: 1` only the next matching request loses its answer, so the attempt after it gets
  // through. Each loss is set up before the click that needs it.
  const lose = (method: string, path: string) => controls.cut({ method, path, times: 1 }, 'answer')
  await lose('POST', '/auth/register')
  await page.goto('/register')
  await page.getByLabel('E-posta').fill('yeni@ornek.test')
  await page.getByLabel('Görünen ad').fill('Yeni Biri')
  await page.getByLabel('Şifre').fill(SAMPLE_PASSWORD)
  await page.getByLabel('Ay', { exact: true }).selectOption('6')
  await page.getByLabel('Yıl', { exact: true }).selectOption('1999')
  await page.getByRole('checkbox').check()
  await press(page, 'Hesap oluştur')
  await expect(page.getByRole('alert')).toBeVisible()
  await press(page, 'Hesap oluştur')
  await expect(page).toHaveURL(/onboarding/)

  const deniz = await visit('deniz', '/settings/account')
  await lose('POST', '/users/@me/mfa/enable')
  await press(deniz, 'İki adımlı doğrulamayı aç')
  await prove(deniz)
  await dialog(deniz).getByLabel('Kod', { exact: true }).fill('123456')
  await deniz.keyboard.press('Enter')
  await expect(dialog(deniz).getByText(/yedek kodların sana ulaşmadı/)).toBeVisible()
  await dialog(deniz).getByLabel('Kod', { exact: true }).fill('123456')
  await prove(deniz)
  // The form before this one also has a field `Kod`, so without waiting for the picture the code
  // could be typed into the old form.
  await dialog(deniz).getByRole('img', { name: 'İki adımlı doğrulama' }).waitFor()
  await dialog(deniz).getByLabel('Kod', { exact: true }).fill('123456')
  await deniz.keyboard.press('Enter')
  await expect(dialog(deniz).getByRole('listitem')).toHaveCount(8)
  await closeCodes(deniz)

  await lose('PATCH', '/users/@me/password')
  await press(deniz, 'Şifreyi değiştir')
  await dialog(deniz).getByLabel('Yeni şifre').fill('bambaşka bir şifre')
  await prove(deniz)
  await expect(dialog(deniz).getByRole('alert')).toBeVisible()
  // The form is sent again as it stands, still with the old password as the current one, and has
  // to succeed.
  await press(deniz, 'Kaydet')
  await expect(deniz.getByText(/^Şifren güncellendi/)).toBeVisible()
})

test('the phone signs out another device, and adds an account of another service to the profile', async ({ visit }) => {
  const computer = await visit('ece')
  const phone = await visit('ece', '/settings', PHONE)
  await phone.getByRole('link', { name: 'Cihazlar' }).click()
  await phone.getByRole('listitem').filter({ hasText: 'Chrome' }).getByRole('button', { name: 'Çıkış yap' }).click()
  await expect(computer).toHaveURL(/\/login/)

  await press(phone, 'Ayarlara dön')
  await phone.getByRole('link', { name: 'Bağlantılar' }).click()
  await phone.getByRole('button', { name: 'Ekle', description: 'Spotify' }).click()
  await phone.getByLabel('Kullanıcı adı').fill('ece.dinliyor')
  // In landscape the phone has room for the list of sections too; the typed text stays.
  await phone.setViewportSize({ width: 844, height: 390 })
  // Shows that the wide layout has taken over; otherwise the next line could pass before anything
  // had changed.
  await expect(phone.getByRole('navigation', { name: 'Kullanıcı ayarları' })).toBeVisible()
  await expect(phone.getByLabel('Kullanıcı adı')).toHaveValue('ece.dinliyor')
  await phone.keyboard.press('Enter')
  await expect(phone.getByRole('link', { name: 'ece.dinliyor' })).toHaveAttribute('href', /^https:\/\/open\.spotify/)
})
