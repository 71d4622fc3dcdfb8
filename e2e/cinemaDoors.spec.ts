import { expect, test } from './platform'

test('a film is opened from a conversation, found there by the other, and gone from it when it ends', async ({
  visit,
  controls,
}) => {
  const { conversations } = await controls.world()
  const both = conversations.find(({ members }) => members.length === 2 && members.join() === 'deniz,ece')!
  const path = `/messages/${both.id}`
  const [deniz, ece] = [await visit('deniz', path), await visit('ece', path)]

  await deniz.getByRole('button', { name: 'Sinema salonu aç' }).click()
  const dialog = deniz.getByRole('dialog', { name: 'Sinema salonu aç' })
  const link = dialog.getByRole('textbox', { name: 'YouTube bağlantısı' })
  await link.fill('https://example.com/film')
  await expect(dialog.getByText('Bu bir YouTube video bağlantısı değil.')).toBeVisible()
  await expect(dialog.getByRole('button', { name: 'Salonu aç' })).toBeDisabled()
  await link.fill('https://www.youtube.com/watch?v=aB3_dE-6gH9')
  await dialog.getByText('Deniz Feneri · 0:42:57').waitFor()
  await dialog.getByRole('button', { name: 'Salonu aç' }).click()
  await expect(deniz).toHaveURL(/\/cinema\/\d+$/)

  await expect(ece.getByText('Sinema salonu açık · 1 kişi izliyor')).toBeVisible()
  await ece.getByRole('button', { name: 'Katıl', exact: true }).click()
  await expect(ece).toHaveURL(deniz.url())
  await ece.getByRole('main').getByRole('button', { name: /atıl/ }).click()
  await deniz.goto(path)
  await expect(deniz.getByText('Sinema salonu açık · 2 kişi izliyor')).toBeVisible()
  await deniz.getByRole('button', { name: 'Salona dön' }).click()

  await deniz.getByRole('button', { name: 'Salon ayarları' }).click()
  await deniz.getByRole('button', { name: 'Salonu herkes için kapat' }).click()
  await deniz.getByRole('button', { name: 'Salonu kapat' }).click()
  await expect(deniz).toHaveURL(path)
  await expect(deniz.getByRole('button', { name: 'Sinema salonu aç' })).toBeVisible()
  await expect(deniz.getByText('Sinema salonu açık')).toBeHidden()
  await expect(ece.getByRole('heading', { name: 'Salon kapandı' })).toBeVisible()
})
