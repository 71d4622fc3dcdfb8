/** What the staff do about money, prices and players, and what others see of it. */
import type { Page } from '@playwright/test'
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

/**
 * Fills in the reason, confirms, and returns only once no dialog is left on the page. The dialog
 * must already be open. asksForCode belongs to the first protected change on a page: later calls
 * for the same person leave it out, since the field would not appear and the fill would time out.
 */
async function decide(page: Page, reason: string, { asksForCode = false } = {}) {
  await page.getByRole('dialog').getByLabel('Gerekçe').fill(reason)
  await page.getByTestId('staff-confirm').click()
  if (asksForCode) {
    await page.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
    await page.keyboard.press('Enter')
  }
  await expect(page.getByRole('dialog')).toHaveCount(0)
}

test('an adjusted wallet and a refund reach their owner at once', async ({ visit, controls }) => {
  const { users } = await controls.world()
  // A fixed starting balance makes the sum predictable: 300 plus the 150 added below gives the 450
  // that both pages must show.
  await controls.setBalance('deniz', 300)
  // Opened before the adjustment and never reloaded, so the 450 on the wallet button has to reach
  // a page that is already open.
  const deniz = await visit('deniz', '/market')
  const asli = await visit('asli', `/staff/users/${users.deniz}`)
  await asli.getByTestId('staff-wallet-adjust').click()
  await asli.getByTestId('staff-wallet-amount').fill('150')
  await decide(asli, 'Etkinlik ödülü', { asksForCode: true })
  await expect(asli.getByTestId('staff-wallet-balance')).toHaveText('450')
  await expect(deniz.getByRole('button', { name: 'Cüzdanı aç · 450 ZEL' })).toBeVisible()

  await asli.goto('/staff/payments')
  // Refunds are refused from here until controls.refund(true), so the same helper meets first a
  // failure and then a success.
  await controls.refund(false)
  // Both attempts press the button in the first row. The second one works only because a failed
  // refund leaves the payment refundable.
  const refund = async () => {
    await asli.getByTestId('payment-refund').first().click()
    await decide(asli, 'Kod çalışmıyor')
  }
  await refund()
  await expect(asli.getByText('Sağlayıcı iadeyi yapmadı')).toBeVisible()
  await expect(asli.getByTestId('payment-row').first()).toContainText('Başarısız')
  await controls.refund(true)
  await refund()
  await expect(asli.getByTestId('payment-row').first()).toContainText('İade edildi')
})

test('a new price appears in the market, and players are excluded from the arena and readmitted', async ({ visit }) => {
  const asli = await visit('asli', '/staff/market')
  await asli
    .getByRole('row', { name: /Nane yeşili/ })
    .getByRole('button', { name: 'Düzenle' })
    .click()
  await asli.getByRole('dialog').getByLabel('Fiyat (ZEL)', { exact: true }).fill('77')
  await decide(asli, 'Hafta sonu indirimi', { asksForCode: true })
  // Visited only after the price is saved, so this checks a fresh load of the market, not an
  // update of an open page.
  const deniz = await visit('deniz', '/market?tab=cosmetics')
  await deniz.getByRole('radio', { name: 'Kozmetik' }).click()
  await expect(deniz.getByRole('listitem').filter({ hasText: 'Nane yeşili' })).toContainText('77')

  await asli.goto('/staff/arena')
  await asli.getByRole('radio', { name: 'İncelemeler' }).click()
  // Without exact, Playwright also accepts longer names that contain this word, and a click on
  // several matches fails.
  await asli.getByRole('button', { name: 'Kapat', exact: true }).click()
  await asli.getByRole('dialog').getByRole('radio', { name: '7 gün kısıt' }).click()
  // No code here: the price change above already asked for it on this page.
  await decide(asli, 'Üç takım şikâyet etti')
  await asli.getByRole('radio', { name: 'Kapandı' }).click()
  await expect(asli.getByText(/^Arena kısıtlı · /)).toBeVisible()
  await asli.getByRole('button', { name: 'Güven detayı' }).click()
  await asli.getByRole('button', { name: 'Kısıtı kaldır' }).click()
  // Filled in by hand because decide would also demand that no dialog is left, while here only the
  // end of the restriction counts.
  await asli.getByRole('dialog').getByLabel('Gerekçe').fill('İtirazı haklı')
  await asli.getByTestId('staff-confirm').click()
  await expect(asli.getByText(/^Arena kısıtlı/)).toHaveCount(0)
})

test('if two of the staff edit the same record at once, the changes of both stay', async ({ visit }) => {
  const [asli, kerem] = [await visit('asli', '/staff/market'), await visit('kerem', '/staff/market')]
  const item = asli.getByRole('row', { name: /Nane yeşili/ })
  // Her dialog must open before Kerem saves, so that it holds the record as it was before his
  // change.
  await item.getByRole('button', { name: 'Düzenle' }).click()
  await kerem
    .getByRole('row', { name: /Nane yeşili/ })
    .getByRole('button', { name: 'Düzenle' })
    .click()
  await kerem.getByRole('dialog').getByRole('switch', { name: 'Satışta' }).click()
  await decide(kerem, 'Rengi yanlış görünüyor', { asksForCode: true })
  await asli.getByRole('dialog').getByLabel('Fiyat (ZEL)', { exact: true }).fill('77')
  // She saves last, from a form that still shows the item on sale. If the whole form were written
  // back, Kerem's switch would be undone and the check for "Gizli" below would fail.
  await decide(asli, 'Hafta sonu indirimi', { asksForCode: true })
  await expect(item).toContainText('77 ZEL')
  await expect(item).toContainText('Gizli')

  const amountOf = (page: Page, rule: string) => page.getByRole('region', { name: rule }).getByLabel('Ödül (ZEL)')
  const setAmount = async (page: Page, rule: string, amount: string) => {
    await amountOf(page, rule).fill(amount)
    await page.getByRole('region', { name: rule }).getByRole('button', { name: 'Kaydet' }).click()
  }
  // Both load the rules before either changes one, so Kerem's page starts from the value that she
  // is about to replace.
  for (const page of [asli, kerem]) {
    await page.goto('/staff/economy')
    await page.getByRole('radio', { name: 'Kurallar' }).click()
  }
  await setAmount(asli, '7 günlük seri', '21')
  await decide(asli, 'Bütçeye göre')
  // Kerem has not seen her change, and is told before his own replaces it.
  await setAmount(kerem, '7 günlük seri', '22')
  // decide does not fit here: the first confirmation has to leave the dialog open with the
  // warning, and the second one saves 22 over her 21.
  await kerem.getByRole('dialog').getByLabel('Gerekçe').fill('Sezon')
  await kerem.getByTestId('staff-confirm').click()
  await expect(kerem.getByRole('alert')).toContainText('aynı alanı değiştirdi')
  await kerem.getByTestId('staff-confirm').click()
  await expect(kerem.getByRole('dialog')).toHaveCount(0)
  await setAmount(asli, 'Aktif davet', '23')
  await decide(asli, 'Bütçeye göre')
  // Saving another rule must not bring back her own 21; her field now shows Kerem's 22.
  await expect(amountOf(asli, '7 günlük seri')).toHaveValue('22')
  // 24 is only typed, not saved. Resetting returns to the stored 22, neither to this draft nor to
  // the 21 she once saved.
  await amountOf(asli, '7 günlük seri').fill('24')
  await asli.getByRole('region', { name: '7 günlük seri' }).getByRole('button', { name: 'Sıfırla' }).click()
  await expect(amountOf(asli, '7 günlük seri')).toHaveValue('22')
})
