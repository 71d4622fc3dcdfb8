import type { Page } from '@playwright/test'
import { changeSettings, expect, test } from './platform'

const row = (page: Page, name: string) => page.getByRole('main').getByRole('listitem').filter({ hasText: name })
const openTab = (page: Page, name: RegExp) => page.getByRole('tab', { name }).click()

test('friends are found, asked, accepted and blocked; a late answer undoes nothing of it', async ({
  visit,
  controls,
}) => {
  const deniz = await visit('deniz', '/friends?tab=add')
  await deniz.getByLabel('Kullanıcı adı').fill('@BURAK ')
  await deniz.keyboard.press('Enter')
  await expect(deniz.getByRole('status').getByText('@burak kullanıcısına arkadaşlık isteği gönderildi.')).toBeVisible()

  // On an enlarged page the list of friends needs the room of the panel beside it.
  const beside = deniz.getByRole('complementary', { name: 'Şu an aktif' })
  await expect(beside).toBeVisible()
  await changeSettings(controls.url, 'deniz', { zoom: 150 })
  await expect(beside).toBeHidden()

  const burak = await visit('burak', '/friends?tab=pending')
  const answer = await controls.hold({ method: 'PUT', path: '/users/@me/relationships/*', user: 'burak' })
  await burak.getByRole('button', { name: 'Deniz Aydın kişisinin isteğini kabul et' }).click()
  await answer.holding()
  await openTab(burak, /Tümü/)
  await expect(row(burak, 'Deniz Aydın')).toContainText('Çevrimiçi')

  await openTab(deniz, /Tümü/)
  await row(deniz, 'Burak Işık').getByRole('button', { name: 'Burak Işık için diğer seçenekler' }).click()
  await deniz.getByRole('menuitem', { name: 'Engelle' }).click()
  await deniz.getByRole('dialog').getByRole('button', { name: 'Engelle' }).click()
  await expect(row(deniz, 'Burak Işık')).toBeHidden()
  await expect(row(burak, 'Deniz Aydın')).toBeHidden()
  const answered = burak.waitForResponse(/relationships/)
  await answer.remove()
  await answered

  await openTab(deniz, /Engellenen/)
  await row(deniz, 'Burak Işık').getByRole('button', { name: 'Engeli kaldır' }).click()
  await expect(deniz.getByText('Burak Işık kişisinin engeli kaldırıldı.')).toBeVisible()
  await expect(row(deniz, 'Burak Işık')).toBeHidden()
  await expect(row(burak, 'Deniz Aydın')).toBeHidden()

  // Enlarged, a community's name still fits on its line.
  await deniz.goto(`/discover/c/${(await controls.world()).communities['Kuzey Işığı']!.slug}`)
  const name = deniz.getByRole('heading', { name: 'Kuzey Işığı', level: 1 })
  await expect(name).toBeVisible()
  expect((await name.boundingBox())!.height).toBeLessThan(80)
})
