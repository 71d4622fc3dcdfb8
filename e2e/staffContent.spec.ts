/*
 * Checks how staff deal with what people write: a moderator searches for a message and removes it,
 * and a private conversation is opened with the consent of two people. Each test keeps the pages
 * of several people open and looks on one for the effect of a step on another. Both helpers expect
 * the code prompt to appear, so they suit only a person's first protected step; confirm gives the
 * reason and then hands over to giveCode.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

/** A change asks for a reason, and the first one for a code too. */
async function confirm(page: Page, reason: string) {
  // The field is called a reason in some dialogs and a note in others; last() takes the one latest
  // in the document if several match.
  await page
    .getByRole('textbox', { name: /^(Gerekçe|Not)/ })
    .last()
    .fill(reason)
  await page.getByTestId('staff-confirm').click()
  await giveCode(page)
}

async function giveCode(page: Page) {
  await page.getByRole('textbox', { name: 'Doğrulama kodu' }).fill(SAMPLE_CODE)
  await page.getByRole('button', { name: 'Doğrula' }).click()
}

test('the staff find a message, see it in its place and take it away for everybody', async ({ visit }) => {
  const deniz = await visit('deniz', '/communities')
  await deniz
    .getByRole('link', { name: /Kuzey Işığı/ })
    .first()
    .click()
  await deniz.getByRole('link', { name: /oyun/ }).first().click()
  const message = deniz.getByText('Kristal mağarasını geçemiyorum, taktik?')
  // Seen first, so that its absence later means removal and not a page that never loaded it.
  await expect(message).toBeVisible()

  const nil = await visit('nil', '/staff/content?tab=private')
  // Moderators may search, but not ask for private conversations.
  await expect(nil.getByRole('radio', { name: 'Özel içerik' })).toHaveCount(0)
  // Capitals with the Turkish dotted İ must still find "Kristal".
  await nil.getByRole('searchbox', { name: 'Sözcükler' }).fill('KRİSTAL')
  await nil.keyboard.press('Enter')
  await nil.getByRole('button', { name: 'Konuşmada göster' }).click()
  const context = nil.getByRole('dialog', { name: 'Konuşmadaki yeri' })
  const found = context.getByRole('listitem').filter({ hasText: 'Aranan mesaj' })
  await found.getByRole('button', { name: 'Kaldır' }).click()
  // Escape may close only the removal prompt. The next click needs the surrounding conversation to
  // be still open.
  await nil.keyboard.press('Escape')
  await found.getByRole('button', { name: 'Kaldır' }).click()
  await confirm(nil, 'Kurallara aykırı')
  // Staff keep a marked entry in its place, while the open page of deniz loses the message
  // altogether.
  await expect(found).toContainText('Kaldırılmış mesaj')
  await expect(message).toHaveCount(0)
  await nil.keyboard.press('Escape')
  await expect(nil.getByText('Sonuç yok')).toBeVisible()
})

test('a private conversation opens once a second person agrees, and closes by itself', async ({ visit, controls }) => {
  const asli = await visit('asli', '/staff/content?tab=private')
  await asli.getByRole('textbox', { name: 'Kullanıcı adı ya da kimlik' }).fill('@elif')
  await asli.getByRole('button', { name: 'Listele' }).click()
  await asli.getByRole('row', { name: /@ece/ }).getByRole('button', { name: 'Seç' }).click()
  const now = new Date()
  // The field takes local time without a zone, but toISOString writes UTC. At UTC+3 the offset is
  // -180 minutes, so subtracting it turns 09:00 into 12:00; 16 characters keep the date, hours and
  // minutes.
  const local = new Date(now.getTime() - now.getTimezoneOffset() * 60_000).toISOString().slice(0, 16)
  await asli.getByLabel('Tarih ve saat').fill(local)
  await asli.getByRole('textbox', { name: 'Resmî talep numarası' }).fill('2027/12')
  await asli.getByRole('textbox', { name: 'Gerekçe' }).fill('Mahkemenin sorusu')
  await asli.getByRole('button', { name: 'Erişim iste' }).click()
  await giveCode(asli)
  await expect(asli.getByText('İstek açıldı; ikinci bir yetkilinin onayı bekleniyor.')).toBeVisible()
  await expect(asli.getByRole('textbox', { name: 'Gerekçe' })).toHaveValue('')

  const kerem = await visit('kerem', '/staff/approvals')
  const request = kerem.getByRole('article').filter({ hasText: 'Mahkemenin sorusu' })
  await request.getByRole('button', { name: 'Onayla' }).click()
  await kerem.getByTestId('staff-confirm').click()
  await giveCode(kerem)
  await expect(request).toHaveCount(0)

  // Installed before the reload, so that the timers of the reloaded page can be moved by
  // fastForward.
  await asli.clock.install()
  await asli.reload()
  const card = asli.getByRole('article').filter({ hasText: '2027/12' })
  await card.getByRole('button', { name: 'Konuşmayı aç' }).click()
  const view = asli.getByRole('dialog', { name: /Özel konuşma/ })
  await expect(view).toContainText('Film listesini gönderdim.')
  // The platform's clock and the browser's both advance by 3601 seconds, an hour and a second. The
  // platform goes first, so that a request made when the page's timer fires already meets the
  // later time.
  await controls.setClock(new Date(Date.now() + 3_601_000))
  await asli.clock.fastForward(3_601_000)
  await expect(view).toHaveCount(0)
  await expect(asli.getByText('Film listesini gönderdim.')).toHaveCount(0)
})
