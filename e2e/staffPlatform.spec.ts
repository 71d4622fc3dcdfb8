/*
 * Walks through the staff's overview chart and then through raising the lowest desktop version
 * allowed. The chart is used by keyboard and compared with its own table. The version goes from
 * one person's request to another's approval, and each of them gives a code.
 */
import { SAMPLE_CODE } from '../sandbox/src/index'
import { expect, test } from './platform'

test('from the numbers of the platform to a minimum version that two people agree on', async ({ visit }) => {
  const asli = await visit('asli', '/staff')
  const chart = asli.getByTestId('staff-trend-messages.new')
  await asli.getByRole('radio', { name: '7 gün' }).click()
  await expect(chart.getByRole('group', { name: /son 7 günün/ })).toBeVisible()
  await chart.getByRole('group', { name: /Gönderilen mesaj/ }).focus()
  // Home jumps to the oldest day, which is the last row of the table.
  await asli.keyboard.press('Home')
  const day = await chart.locator('[aria-live]').textContent()
  await chart.getByText('Tabloyu göster').click()
  const oldest = await chart.getByRole('row').last().getByRole('cell').allTextContents()
  // The announced text must equal that row's cells joined by a colon, in the form "day: number".
  expect(day).toBe(oldest.join(': '))

  await asli.getByRole('link', { name: 'Masaüstü sürümleri' }).click()
  await asli.getByLabel('Yeni en düşük sürüm').fill('0.0.9')
  await asli.keyboard.press('Enter')
  await asli.getByLabel('Gerekçe').fill('Eski sürümde güvenlik açığı var')
  await asli.getByTestId('staff-confirm').click()
  await asli.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await asli.keyboard.press('Enter')
  await expect(asli.getByText('Masaüstü en düşük sürüm: 0.0.9')).toBeVisible()
  // While a request waits, there is no field for entering another version; it returns below once
  // Kerem has approved.
  await expect(asli.getByLabel('Yeni en düşük sürüm')).toHaveCount(0)
  // The focus moves to the request that has taken the field's place.
  await expect(asli.getByRole('article').locator(':focus')).toHaveCount(1)

  const kerem = await visit('kerem', '/staff/releases')
  await kerem.getByRole('button', { name: 'Onayla' }).click()
  await kerem.getByTestId('staff-confirm').click()
  await kerem.getByLabel('Doğrulama kodu').fill(SAMPLE_CODE)
  await kerem.keyboard.press('Enter')
  await expect(kerem.getByText('Panelden')).toBeVisible()
  await expect(kerem.getByLabel('Yeni en düşük sürüm')).toBeVisible()
})
