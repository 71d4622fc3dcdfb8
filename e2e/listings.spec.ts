import { expect, test } from './platform'

test('a player opens a listing, another asks to join, and both meet in the voice of their room', async ({
  visit,
  controls,
}) => {
  await controls.fillTeams(false)
  const deniz = await visit('deniz', '/arena')
  await deniz.getByRole('button', { name: 'İlan aç' }).click()
  await deniz.getByLabel('Kısa açıklama').fill('Akşam maçları')
  await deniz.getByRole('button', { name: 'İlanı aç' }).click()
  await deniz.getByRole('article', { name: 'Akşam maçları' }).getByRole('button', { name: 'İstek yok' }).waitFor()

  const ece = await visit('ece', '/arena')
  await ece.getByRole('article', { name: 'Akşam maçları' }).getByRole('button', { name: 'Katıl' }).click()
  await ece.getByText('Katılma isteğin gönderildi.').waitFor()

  await deniz.getByRole('button', { name: '1 istek' }).click()
  await deniz.getByRole('group', { name: 'Ece Yıldız' }).getByRole('button', { name: 'Kabul et' }).click()
  await deniz.getByText('Ece Yıldız takıma katıldı.').waitFor()
  await deniz.keyboard.press('Escape')
  await deniz.getByRole('button', { name: 'Odaya git' }).click()

  for (const page of [ece, deniz]) {
    await page.waitForURL(/\/arena\/team\/\d+$/)
    await page.getByRole('button', { name: 'Devam et' }).click()
  }
  for (const page of [ece, deniz]) {
    await page.getByRole('toolbar', { name: 'Arama kontrolleri' }).waitFor()
    await expect(page.getByRole('heading', { name: 'Odada olmayanlar' })).toBeHidden()
    await expect(page.getByRole('group', { name: /^(Deniz Aydın|Ece Yıldız)/ })).toHaveCount(2)
  }
})
