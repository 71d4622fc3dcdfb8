/*
 * Changes two platform settings as staff and checks who notices. The announcement must appear on a
 * page that is already open, the closed registration on one loaded afterwards. Only the first save
 * asks for the code.
 */
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

// The visitor is Playwright's own page, which never goes through visit and so belongs to nobody.
test('settings of the staff reach open pages at once, and new visitors', async ({ visit, page: visitor }) => {
  const deniz = await visit('deniz')
  const page = await visit('asli', '/staff/settings')
  const card = (name: string) => page.getByRole('region', { name })

  const banner = card('Bakım ve duyuru bandı')
  await banner.getByRole('switch', { name: 'Bandı göster' }).click()
  await banner.getByRole('textbox', { name: 'Mesaj (Türkçe)' }).fill('Gece yarısı kısa bir bakım var.')
  await banner.getByRole('textbox', { name: 'Mesaj (İngilizce)' }).fill('A short maintenance at midnight.')
  await page.getByRole('button', { name: 'Kaydet' }).first().click()
  const proof = page.getByRole('dialog', { name: 'Kimliğini doğrula' })
  await proof.getByRole('textbox').fill(SAMPLE_CODE)
  await page.keyboard.press('Enter')
  await expect(page.getByText('Aslı Korkmaz değiştirdi: şimdi')).toBeVisible()
  await expect(deniz.getByText('Gece yarısı kısa bir bakım var.')).toBeVisible()

  const signUps = card('Yeni kayıtlar')
  await signUps.getByRole('switch', { name: 'Kayıtlar açık' }).click()
  await signUps.getByRole('textbox', { name: /Türkçe/ }).fill('Pazartesi yeniden açılıyoruz.')
  // Several cards have a save button; this one is found by being the only one enabled.
  await page.getByRole('button', { name: 'Kaydet', disabled: false }).click()
  // One such line for each of the two cards saved.
  await expect(page.getByText('Aslı Korkmaz değiştirdi: şimdi')).toHaveCount(2)
  await visitor.goto('/register')
  await expect(visitor.getByText('Pazartesi yeniden açılıyoruz.')).toBeVisible()
})
