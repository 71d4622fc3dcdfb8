/*
 * Follows messages to the staff from sending to handling. One person sends feedback with a
 * picture, and a staff member finds it with the sender's name and page and marks it as solved. The
 * same staff page then leads to the contact form's inbox, where the reply is a mail link.
 */
import { fileURLToPath } from 'node:url'
import { expect, test } from './platform'

/**
 * Resolved from this spec's own location, so the working directory of the test run does not
 * matter.
 */
const PICTURE = fileURLToPath(new URL('../apps/web/public/favicon-128x128.png', import.meta.url))

test('what somebody sends from the bubble reaches the staff with its picture and the page it was sent from', async ({
  visit,
}) => {
  const ece = await visit('ece', '/friends')
  await ece.getByRole('button', { name: 'Geri bildirim', exact: true }).click()
  const dialog = ece.getByRole('dialog')
  await dialog.getByRole('textbox').fill('Arkadaş listesi açılmıyor')
  await dialog.locator('input[type=file]').setInputFiles(PICTURE)
  await dialog.getByRole('button', { name: 'Gönder' }).click()
  await expect(dialog).toHaveCount(0)

  const sude = await visit('sude', '/staff/feedback')
  const entry = sude.getByRole('listitem').filter({ hasText: 'Arkadaş listesi açılmıyor' })
  await expect(entry).toContainText('Ece Yıldız')
  await expect(entry).toContainText('/friends · web')
  const picture = entry.getByRole('img', { name: 'Ekran görüntüsü' })
  // naturalWidth is 0 until an image has loaded, hence the polling. 128 is the width of the
  // uploaded file, so a broken link or an empty frame would not pass.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(128)
  await entry.getByRole('radio', { name: 'Çözüldü' }).click()
  await expect(entry.getByRole('radio', { name: 'Çözüldü' })).toBeChecked()

  // Messages from the contact form work the same way, but answering them opens the mail program.
  await sude.getByRole('link', { name: 'İletişim formu' }).click()
  const letter = sude.getByRole('listitem').filter({ hasText: 'Arda Polat' })
  // The subject has to be percent-encoded: its spaces become %20 and the colon after "Re" becomes
  // %3A.
  await expect(letter.getByRole('link', { name: 'Yanıtla' })).toHaveAttribute(
    'href',
    `mailto:arda+kelva@posta.example?subject=${encodeURIComponent('Re: KELVA — Destek')}`,
  )
  await letter.getByRole('radio', { name: 'İnceleniyor' }).click()
  // With its new state the letter leaves the list shown here.
  await expect(letter).toHaveCount(0)
})
