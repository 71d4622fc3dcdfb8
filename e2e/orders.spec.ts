/** From a pack in the market over the payment page to the code, which only its buyer sees. */
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, test } from './platform'

/**
 * Four groups of four characters, joined by hyphens. "K7QM-22XZ-ABCD-9999" fits, while a 0 or a 1
 * anywhere does not.
 */
const CODE = /^[A-Z2-9]{4}(-[A-Z2-9]{4}){3}$/

test('a code is bought for lira, shown only with the password, and lost to no failure', async ({ visit, controls }) => {
  const page = await visit('deniz', '/market/games/kiyi-ligi')
  await page.getByRole('button', { name: 'TL ile al' }).click()
  const order = page.getByRole('dialog')
  await order.getByRole('checkbox').first().click()
  await order.getByRole('checkbox').last().click()
  await order.getByRole('button', { name: /Ödeme yükümlülüğü/ }).click()

  await expect(page.getByRole('heading', { name: 'Deneme ödemesi' })).toBeVisible()
  await page.getByRole('button', { name: 'Ödemeyi onayla' }).click()
  await expect(page).toHaveURL(/\/market\/orders\/\d+$/)
  await expect(page.getByText('Kodun hazır.')).toBeVisible()

  const code = page.getByRole('code')
  const proof = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Kodu göster' }).click()
  await proof.getByLabel('Şifre').fill('yanlış')
  await proof.getByLabel('Şifre').press('Enter')
  await expect(proof.getByRole('alert')).toHaveText('Şifre hatalı.')
  // A wrong password leaves the dialog open with its error, and no code may be in the page, not
  // even an empty element.
  await expect(code).toHaveCount(0)

  // The page's request after the password was proven fails, and the code stays in view.
  const failure = await controls.refuse({ method: 'GET', path: '/market/orders/*' }, 500)
  await proof.getByLabel('Şifre').fill(SAMPLE_PASSWORD)
  await proof.getByLabel('Şifre').press('Enter')
  await expect(code).toHaveText(CODE)
  // At least three failed requests, so the page has asked again after the first failure. The
  // longer timeout leaves room for the pauses between its attempts.
  await expect.poll(async () => (await failure.counts()).hits, { timeout: 15_000 }).toBeGreaterThan(2)
  await expect(code).toHaveText(CODE)

  await failure.remove()
  // The refusal has to go first, or the reloaded page could not fetch the order. The code is not
  // shown again by itself, although the order counts as viewed.
  await page.reload()
  await expect(page.getByText('Görüntülendi')).toBeVisible()
  await expect(code).toHaveCount(0)
})
