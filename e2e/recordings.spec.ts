import { expect, test } from './platform'

test('nobody enters a recorded room unasked, and the recording plays afterwards', async ({ visit, controls }) => {
  // Two browsers that talk, and a film in the making.
  test.slow()
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const [host, guest] = await Promise.all(
    ['deniz', 'ece'].map(async (name) => {
      const page = await visit(name, `/c/${id}/${channels['Takım 1']}`)
      await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
      return page
    }),
  )
  if (!host || !guest) throw new Error('Both are needed')
  await host.getByRole('button', { name: 'Sese katıl' }).click()
  await host.getByRole('button', { name: 'Kaydet', exact: true }).click()
  await host.getByRole('menuitem', { name: 'Ses ve görüntü' }).click()
  await expect(host.getByText('Odadaki herkes kaydı görüyor.')).toBeVisible()

  await guest.getByRole('button', { name: 'Sese katıl' }).click()
  const notice = guest.getByRole('dialog', { name: 'Bu kanal kaydediliyor' })
  await expect(notice).toContainText('Deniz Aydın bu kanalı')
  await notice.getByRole('button', { name: 'Anladım, katıl' }).click()
  await expect(guest.getByRole('main')).toContainText('Ece Yıldız (sen)')

  await host.getByRole('button', { name: 'Kaydı durdur' }).click()
  await host.getByRole('dialog').getByRole('button', { name: 'Kaydı durdur' }).click()
  await expect(guest.getByText('Kayıt durdu')).toBeVisible()
  await host.getByRole('button', { name: 'Kayıtlar' }).click()
  const film = host.getByRole('listitem').filter({ hasText: 'Hazır' })
  await film.getByRole('button', { name: 'Oynat' }).click()
  await expect
    .poll(() => film.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth))
    .toBeGreaterThan(0)
})
