import { expect, test } from './platform'

test('one click enters a room; what is watched or shared there stays in sight on other pages', async ({
  visit,
  controls,
}) => {
  test.slow()
  const { id, channels } = (await controls.world()).communities['Kod Kahvesi']!
  await controls.joinVoice('baran', channels.Mola!, { screen: true })
  const page = await visit('deniz', `/c/${id}/${channels.genel}`)
  await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  const room = page.getByRole('link', { name: /^Mola.*ses kanalı/ })
  const other = page.getByRole('link', { name: /^genel/ })
  const panel = page.getByRole('region', { name: 'Ses bağlantısı' })
  const preview = page.getByRole('region', { name: 'Mini yayın' })
  const pictureWidth = () => preview.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth)

  await room.click()
  await expect(panel).toContainText('Ses bağlı')
  await expect(page).toHaveURL(new RegExp(`${channels.genel}$`))
  await room.click()
  await page.getByText('Baran Çelik yayınını izliyorsun').waitFor({ state: 'attached' })
  await other.click()
  await expect.poll(pictureWidth).toBeGreaterThan(0)
  await controls.leaveVoice('baran')
  await expect(preview).toBeHidden()

  await panel.getByRole('button', { name: 'Ekran paylaş' }).click()
  await page.getByRole('button', { name: 'Yayına başla' }).click()
  await expect.poll(pictureWidth).toBeGreaterThan(0)
  await preview.getByRole('button', { name: 'Paylaşımı durdur' }).click()
  await expect(preview).toBeHidden()
  await panel.getByRole('button', { name: 'Bağlantıyı kes' }).click()
  await expect(panel).toBeHidden()
})
