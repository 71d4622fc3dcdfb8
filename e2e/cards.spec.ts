/** One card of a task board, worked on by two people at once. */
import type { Page } from '@playwright/test'
import { expect, test } from './platform'

const TITLE = 'Dördüncü takımı tamamla'

/**
 * The helpers below search inside the first open dialog, so they need the card to be open on that
 * page. Names match exactly, which keeps "Açıklama" apart from longer names such as "Açıklama
 * ekle".
 */
const dialog = (page: Page) => page.getByRole('dialog').first()
const field = (page: Page, name: string) => dialog(page).getByRole('textbox', { name, exact: true })
const press = (page: Page, name: string) => dialog(page).getByRole('button', { name, exact: true }).click()

test('two people work on a card, and a refused save keeps every word', async ({ visit, controls }) => {
  const [deniz, ece] = await Promise.all([visit('deniz', '/tasks'), visit('ece', '/tasks')])
  for (const page of [deniz, ece]) await page.getByRole('button', { name: TITLE }).click()

  await press(deniz, 'Açıklama ekle')
  await field(deniz, 'Açıklama').fill('Kaptanı **Ece** arıyor.')
  // The fault must be in place before the save and is limited to one request. The first "Kaydet"
  // gets the 503, and the second sends the same draft without it being typed again.
  await controls.refuse({ method: 'PATCH', path: '/boards/*', times: 1 }, 503)
  await press(deniz, 'Kaydet')
  await expect(deniz.getByText('Kaydedilemedi')).toBeVisible()
  await expect(field(deniz, 'Açıklama')).toHaveValue('Kaptanı **Ece** arıyor.')
  await press(deniz, 'Kaydet')
  // Ece's open card shows the text rendered, so the asterisks that were in Deniz's field are gone
  // here.
  await expect(dialog(ece).getByText('Kaptanı Ece arıyor.')).toBeVisible()

  await field(deniz, 'Yeni madde').fill('Forma seç')
  await field(deniz, 'Yeni madde').press('Enter')
  await dialog(ece).getByRole('checkbox', { name: 'Forma seç' }).click()
  await expect(dialog(deniz).getByRole('checkbox', { name: 'Forma seç' })).toBeChecked()

  const notes = { name: 'kadro.txt', mimeType: 'text/plain', buffer: Buffer.from('Ece, Deniz, Ada') }
  await dialog(deniz).locator('input[type=file]').setInputFiles([notes])
  // The file arrives as a link on the other person's card, so this covers the upload and its live
  // update together.
  await expect(dialog(ece).getByRole('link', { name: 'kadro.txt' })).toBeVisible()

  // If sending a comment fails after the card was closed, the text is there when the card is opened again.
  await controls.cut({ method: 'POST', path: '*/comments', times: 1 })
  await field(ece, 'Yorum yaz…').fill('Burak’a sordum, geliyor.')
  await press(ece, 'Yorum yap')
  // Closing the card right after sending leaves no field to hold the text, so it must be kept
  // outside the dialog.
  await ece.keyboard.press('Escape')
  await expect(ece.getByText('Kaydedilemedi')).toBeVisible()
  await ece.getByRole('button', { name: TITLE }).click()
  await expect(field(ece, 'Yorum yaz…')).toHaveValue('Burak’a sordum, geliyor.')
  await press(ece, 'Yorum yap')
  await expect(dialog(deniz).getByText('Burak’a sordum, geliyor.')).toBeVisible()
})
