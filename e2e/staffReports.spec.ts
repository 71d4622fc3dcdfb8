/*
 * Covers the queue of reports: closing several at once, acting on a reported message or its
 * author, and returning cinema rights to a community. Many steps depend on what a colleague did in
 * between, so the tests open both pages first and then let one fall behind the other. In each of
 * these tests a person's first protected step asks for the code, while closing reports does not.
 */
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

test('two colleagues work off one queue: what the one closes the other no longer changes', async ({ visit }) => {
  const nil = await visit('nil', '/staff/reports')
  const kerem = await visit('kerem', '/staff/reports')
  const queue = nil.getByRole('list', { name: /rapor/i })
  await expect(queue.getByRole('listitem')).toHaveCount(3)
  // Selects the 3 open reports counted above. The selection has to outlast opening one report and
  // coming back.
  await nil.getByRole('checkbox', { name: 'Ekrandaki açık şikayetlerin tümünü seç' }).click()
  await expect(nil.getByTestId('staff-bulk')).toContainText('3 şikayet seçildi')

  // She looks into one, comes back, and a colleague decides on another meanwhile.
  const message = queue.getByRole('listitem', { name: /Kimliğe bürünme/ })
  await message.getByRole('button', { name: 'İncele' }).click()
  await expect(nil.getByRole('heading', { name: 'Rapor: Kimliğe bürünme' })).toBeVisible()
  await nil.getByRole('button', { name: 'Kuyruğa dön' }).click()
  const community = kerem.getByRole('listitem', { name: /Diğer/ })
  await community.getByRole('button', { name: 'Reddet' }).click()
  // Limited to the dialog, because the buttons in the list behind it have the same name.
  await kerem.getByRole('dialog').getByRole('button', { name: 'Reddet' }).click()
  // She has done nothing herself: the report Kerem closed drops out of her selection, from 3 to 2.
  await expect(nil.getByTestId('staff-bulk')).toContainText('2 şikayet seçildi')

  await nil.getByRole('button', { name: 'İşlem yapıldı yap' }).click()
  await nil.getByLabel('Sonuç notu (isteğe bağlı)').fill('Uyarıldı')
  await nil.getByTestId('staff-confirm').click()
  // Only the 2 still open are updated. The third keeps Kerem's decision and is found under the
  // rejected ones below.
  await expect(nil.getByText('2 şikayet güncellendi.', { exact: true })).toBeVisible()
  await expect(nil.getByTestId('staff-bulk')).toHaveCount(0)
  await nil.getByRole('radio', { name: 'Reddedildi' }).click()
  await expect(nil.getByRole('listitem', { name: /Diğer/ })).toBeVisible()
})

test('a reported message goes for everybody, after a fresh code, and its author is kept out', async ({ visit }) => {
  const nil = await visit('nil', '/staff/reports')
  // Opened beforehand, so that the suspension at the end has to sign out an open page.
  const burak = await visit('burak', '/messages')
  await nil
    .getByRole('listitem', { name: /Kimliğe bürünme/ })
    .getByRole('button', { name: 'İncele' })
    .click()
  await nil.getByLabel('Sonuç notu').fill('Oltalama')
  await nil.getByTestId('staff-remove-message').click()
  // The note already written is offered as the reason for the removal.
  await expect(nil.getByLabel('Gerekçe')).toHaveValue('Oltalama')
  await nil.getByTestId('staff-confirm').click()
  await nil.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await nil.getByRole('button', { name: 'Doğrula' }).click()
  await expect(nil.getByText('Mesaj kaldırıldı')).toBeVisible()
  await expect(nil.getByText('Sonuç notu: Oltalama')).toBeVisible()

  // Removing the message has closed the report, yet its author can still be suspended from here,
  // now without a second code.
  await expect(nil.getByText('Şikayet kapalı; yine de şikayet edilen hesabı askıya alabilirsin.')).toBeVisible()
  await nil.getByTestId('staff-report-suspend-user').click()
  await nil.getByLabel('Kişiye gösterilecek gerekçe').fill('Hesap çalmaya çalışıyor')
  await nil.getByTestId('staff-confirm').click()
  await expect(nil.getByText('Burak Işık askıya alındı')).toBeVisible()
  await expect(burak).toHaveURL(/\/login/)
})

test('the note about a report is stored with a suspension, whose reason the person reads', async ({ visit }) => {
  const nil = await visit('nil', '/staff/reports')
  await nil
    .getByRole('listitem', { name: /Kimliğe bürünme/ })
    .getByRole('button', { name: 'İncele' })
    .click()
  await nil.getByLabel('Sonuç notu').fill('Üçüncü kez')
  await nil.getByTestId('staff-report-suspend-user').click()
  // Unlike a removal, a suspension does not take over the note: the person concerned will read
  // this text, and the note is meant for colleagues.
  await expect(nil.getByLabel('Kişiye gösterilecek gerekçe')).toHaveValue('')
  await nil.getByLabel('Kişiye gösterilecek gerekçe').fill('Hesap çalmaya çalışıyor')
  await nil.getByTestId('staff-confirm').click()
  await nil.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await nil.getByRole('button', { name: 'Doğrula' }).click()
  // The stored note joins both texts, the reason shown to the person first and the internal note
  // after it.
  await expect(nil.getByText('Sonuç notu: Hesap çalmaya çalışıyor Üçüncü kez')).toBeVisible()
})

test('people who act on a report that a colleague has closed meanwhile are told so first', async ({ visit }) => {
  const nil = await visit('nil', '/staff/reports')
  const kerem = await visit('kerem', '/staff/reports')
  // Both have the report open before anything is decided.
  for (const page of [nil, kerem]) {
    await page
      .getByRole('listitem', { name: /Kimliğe bürünme/ })
      .getByRole('button', { name: 'İncele' })
      .click()
  }
  // Her dialog opens before Kerem rejects the report, so what she is about to confirm rests on an
  // outdated state.
  await nil.getByTestId('staff-remove-message').click()
  await nil.getByLabel('Gerekçe').fill('Oltalama')
  await kerem.getByRole('button', { name: 'Reddet' }).click()
  await expect(kerem.getByText('Rapor reddedildi.')).toBeVisible()
  // This confirmation only brings up the notice. She has to confirm again, and only then does the
  // code prompt come.
  await nil.getByTestId('staff-confirm').click()
  await expect(nil.getByRole('dialog')).toContainText('Bu şikayet bu arada kapatıldı: Reddedildi.')

  await nil.getByTestId('staff-confirm').click()
  await nil.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await nil.getByRole('button', { name: 'Doğrula' }).click()
  await expect(nil.getByText('Mesaj kaldırıldı')).toBeVisible()
})

test('a bulk change of reports shows although its answer got lost, even if no gateway event tells of it', async ({
  visit,
  controls,
}) => {
  const nil = await visit('nil', '/staff/reports?scope=all')
  await nil.getByRole('checkbox', { name: 'Ekrandaki açık şikayetlerin tümünü seç' }).click()
  // The request arrives and takes effect, but the page never receives the answer and must show an
  // error.
  await controls.cut({ method: 'POST', path: '/staff/reports/bulk' }, 'answer')
  await nil.getByRole('button', { name: 'İşlem yapıldı yap' }).click()
  await nil.getByTestId('staff-confirm').click()
  await expect(nil.getByRole('dialog')).toContainText('Sunucuya ulaşılamıyor')
  await nil.getByRole('button', { name: 'Vazgeç' }).click()
  // After cancelling, the list itself is gone, not just shorter: the page has learned that no
  // report is left although it was told of a failure.
  await expect(nil.getByRole('list', { name: /rapor/i })).toHaveCount(0)
  await expect(nil.getByTestId('staff-bulk')).toHaveCount(0)
})

test('a community that lost its salons gets them back for a reason', async ({ visit }) => {
  const nil = await visit('nil', '/staff/cinema')
  const suspended = nil.getByRole('list', { name: 'Salon izni askıda olan topluluklar' })
  // Works only while exactly one community is listed, as two such buttons would make the click
  // fail. That is also why the list is empty afterwards.
  await suspended.getByRole('button', { name: 'İzni geri ver' }).click()
  await nil.getByLabel('Gerekçe').fill('Yalnızca kendi filmlerini gösterecekler')
  await nil.getByTestId('staff-confirm').click()
  await nil.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await nil.getByRole('button', { name: 'Doğrula' }).click()
  await expect(nil.getByText(/^Askıda topluluk yok/)).toBeVisible()
})
