/** Buying in the market: one price is paid once, whatever happens between the button and the answer. */
import type { Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

const ORDERS = { method: 'POST', path: '/market/orders' }

const wallet = (page: Page, balance: string) => page.getByRole('button', { name: `Cüzdanı aç · ${balance} ZEL` })

test('a cosmetic is bought once although its answer is lost, and is worn at once', async ({ visit, controls }) => {
  await controls.setBalance('deniz', 1000)
  const deniz = await visit('deniz', '/market')
  await expect(wallet(deniz, '1.000')).toBeVisible()
  await deniz.getByRole('radio', { name: 'Kozmetik' }).click()
  const mint = deniz.getByRole('listitem').filter({ hasText: 'Nane yeşili' })
  const dialog = deniz.getByRole('dialog', { name: 'Nane yeşili satın alınsın mı?' })

  await mint.getByRole('button', { name: 'Satın al' }).click()
  await expect(dialog.getByText('Sonra bakiyen: 820 ZEL')).toBeVisible()
  await controls.cut({ ...ORDERS, times: 1 }, 'answer')
  await dialog.getByRole('button', { name: '180 ZEL öde' }).dblclick()
  await expect(dialog.getByRole('alert')).toBeVisible()
  await expect(dialog.getByText('Sonra bakiyen: 820 ZEL')).toBeVisible()
  await dialog.getByRole('button', { name: '180 ZEL öde' }).click()
  await expect(deniz.getByText('Nane yeşili artık senin.')).toBeVisible()
  await expect(wallet(deniz, '820')).toBeVisible()

  await controls.cut({ method: 'POST', path: '*/equip', times: 1 }, 'answer')
  await mint.getByRole('button', { name: 'Kuşan' }).click()
  await expect(mint.getByText('Kuşanılı')).toBeVisible()
  await deniz.reload()
  await expect(mint.getByRole('button', { name: 'Çıkar' })).toBeVisible()
  await expect(wallet(deniz, '820')).toBeVisible()
  await wallet(deniz, '820').click()
  const movements = deniz.getByRole('dialog', { name: 'Cüzdan' }).getByRole('listitem')
  await expect(movements.nth(0)).toContainText('-180 ZEL')
  await expect(movements.nth(1)).not.toContainText('-180 ZEL')
})

test('a page that is reloaded before the answer leads to the existing order, not to a second one', async ({
  visit,
  controls,
}) => {
  await controls.setBalance('deniz', 1000)
  const deniz = await visit('deniz', '/market/games/gokyuzu-adalari', PHONE)
  const buy = async () => {
    await deniz
      .getByRole('listitem')
      .filter({ hasText: '80 Kristal' })
      .getByRole('button', { name: 'ZEL ile al' })
      .click()
    await deniz.getByRole('button', { name: '350 ZEL öde' }).click()
  }
  const held = await controls.hold(ORDERS)
  await buy()
  await held.holding()
  await deniz.reload()
  await held.remove()
  await expect(wallet(deniz, '650')).toBeVisible()
  await buy()
  await expect(deniz).toHaveURL(/\/market\/orders\/\d+$/)
  await deniz.goto('/market?tab=orders')
  await expect(wallet(deniz, '650')).toBeVisible()
  await expect(deniz.getByRole('link', { name: 'Gökyüzü Adaları kesesi' })).toHaveCount(1)
})
