/*
 * Tests two kinds of rules that staff look after: the words blocked in messages, and the handling
 * of data requests and legal holds. The first test goes from a trial on the staff page to a member
 * whose message is refused. The second passes through three people with different rights: one
 * records and answers, one asks for a hold to end, and one approves that.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

/**
 * Returns right after the click without waiting for the prompt to close, so callers check the
 * outcome themselves.
 */
async function giveCode(page: Page) {
  await page.getByRole('textbox', { name: 'Doğrulama kodu' }).fill(SAMPLE_CODE)
  await page.getByRole('button', { name: 'Doğrula' }).click()
}

test('a word is tried on the unsaved list, and once saved it blocks in every community', async ({ visit }) => {
  const nil = await visit('nil', '/staff/automod')
  // Picks the status element that holds one of the three possible verdicts, so other status
  // messages do not interfere.
  const verdict = nil.getByRole('status').filter({ hasText: /Geçer|Engellenir|Düzenli/ })
  await nil.getByRole('textbox', { name: 'Bir mesaj dene' }).fill('Bu akşam KIZILELMA getiriyorum')
  await expect(verdict).toHaveText('Geçer — eşleşme yok.')
  const words = nil.getByRole('textbox', { name: 'Engellenen kelimeler' })
  await words.fill('kızılelma')
  await words.press('Enter')
  // The trial message is in capitals and the list entry in small letters; both are reduced to the
  // same form, in which ı is written as i. Nothing has been saved yet.
  await expect(verdict).toHaveText('Engellenir: “kizilelma”')

  // An expression that takes too long is reported, and the page keeps its unsaved list.
  const expressions = nil.getByRole('textbox', { name: 'Düzenli ifadeler' })
  await expressions.fill('.*.*.*.*=')
  await expressions.press('Enter')
  // The text contains no equals sign, so the expression can never match. Before giving up, the
  // engine tries the countless ways to divide 2000 letters among its four wildcards.
  await nil.getByRole('textbox', { name: 'Bir mesaj dene' }).fill('a'.repeat(2000))
  await expect(verdict).toContainText('çok yavaş')
  // The slow expression is taken off before saving, so that only the word goes into the stored
  // list.
  await nil.getByRole('button', { name: /\.\*\.\*\.\*\.\*=/ }).click()
  await nil.getByRole('button', { name: 'Kaydet' }).click()
  await giveCode(nil)
  await expect(nil.getByText('Kaydedildi')).toBeVisible()

  const deniz = await visit('deniz', '/communities')
  await deniz
    .getByRole('link', { name: /Kuzey Işığı/ })
    .first()
    .click()
  await deniz.getByRole('link', { name: /oyun/ }).first().click()
  const composer = deniz.getByRole('textbox', { name: /oyun/ })
  await composer.fill('kızılelma var')
  await composer.press('Enter')
  await expect(deniz.getByText('Mesajın KELVA topluluk kuralları tarafından engellendi.').first()).toBeVisible()
})

test('a request about data keeps its deadline, and a hold ends with a second person’s word', async ({ visit }) => {
  const sude = await visit('sude', '/staff/privacy')
  await sude.getByRole('button', { name: 'Başvuru kaydet' }).click()
  await sude.getByRole('textbox', { name: 'Başvuranın adı' }).fill('Ada Güneş')
  await sude.getByRole('textbox', { name: 'Yanıt adresi' }).fill('ada@posta.example')
  await sude.getByRole('textbox', { name: /kullanıcı adı/ }).fill('@ada')
  await sude.keyboard.press('Enter')
  const request = sude.getByRole('listitem').filter({ hasText: 'Ada Güneş' })
  // Recorded just now, so the full 30 days remain.
  await expect(request).toContainText('30 gün kaldı')
  await request.getByRole('radio', { name: 'Yanıtlandı' }).click()
  // Answering moves the request out of the open list; the same locator finds it again among the
  // closed ones.
  await expect(request).toHaveCount(0)
  await sude.getByRole('radio', { name: 'Kapanan' }).click()
  await expect(request).toContainText('Sude Acar ilgileniyor')
  // Support sees the holds and changes none.
  await sude.getByRole('radio', { name: 'Yasal saklama' }).click()
  await expect(sude.getByText('Silme duraklatıldı')).toBeVisible()
  // The pattern covers both spellings of the first letter, and so the buttons for setting a hold
  // as well as for lifting one.
  await expect(sude.getByRole('button', { name: /[Ss]akla/ })).toHaveCount(0)

  const asli = await visit('asli', '/staff/privacy')
  await asli.getByRole('radio', { name: 'Yasal saklama' }).click()
  await asli.getByRole('button', { name: 'Saklamayı kaldır' }).click()
  await asli.getByRole('textbox', { name: 'Gerekçe' }).fill('Dava bitti')
  await asli.getByTestId('staff-confirm').click()
  await giveCode(asli)
  // The hold is not lifted yet: her confirmation only creates a request for Kerem.
  await expect(asli.getByRole('article')).toContainText('İkinci bir yetkilinin onayını bekliyor.')

  const kerem = await visit('kerem', '/staff/privacy')
  await kerem.getByRole('radio', { name: 'Yasal saklama' }).click()
  await kerem.getByRole('button', { name: 'Onayla' }).click()
  await kerem.getByTestId('staff-confirm').click()
  await giveCode(kerem)
  await expect(kerem.getByText('Etkin yasal saklama yok.')).toBeVisible()
  // The count of 2 includes one hold that had been lifted before this test.
  await expect(kerem.getByText('Kaldırılan yasal saklamalar (2)')).toBeVisible()
})
