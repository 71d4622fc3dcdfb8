/*
 * Runs a shared cinema between deniz and ece, each on a page of their own, and checks on one page
 * what was done on the other. The first test steers a simulated film: jumps are sent as commands
 * through the controls, and the position is read from the page's text. A chat message made at one
 * moment must later bring both viewers back to it. The second test sends a shared screen over the
 * salon's voice, so both pages have to join that before the picture can pass.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './platform'

/** The position of a page's simulated film, in seconds. */
const filmSeconds = async (page: Page) => {
  const text = await page.getByTestId('cinema-test-film').innerText()
  // Works from the left, multiplying by 60 at each colon: 0:01:30 becomes 0, then 1, then 1 * 60 +
  // 30 = 90.
  return text.split(':').reduce((sum, part) => sum * 60 + Number(part), 0)
}

test('a message of the chat keeps the moment of the film, and leads everybody back to it', async ({
  visit,
  controls,
}) => {
  const { conversations } = await controls.world()
  // The whole list of members is compared, so a group that holds these two and others does not
  // match.
  const { id: channelId } = conversations.find(({ members }) => members.join() === 'deniz,ece')!
  const salonId = await controls.openSalon('deniz', {
    channelId,
    type: 'duo',
    sourceType: 'youtube',
    sourceRef: 'abcdefghijk',
  })
  await controls.joinSalon('ece', salonId)
  const [deniz, ece] = [await visit('deniz', `/cinema/${salonId}`), await visit('ece', `/cinema/${salonId}`)]
  await expect(ece.getByRole('heading', { name: 'Herkes hazır mı?' })).toBeVisible()
  await deniz.getByRole('button', { name: 'Filmi başlat' }).click()
  await expect(ece.getByText('Deniz Aydın filmi başlattı', { exact: true })).toBeVisible()
  await controls.inSalon('ece', salonId, { t: 'command', type: 'seek', positionMs: 90_000 })
  // The film keeps running after the jump, so the position is at least 90 seconds and seldom
  // exactly that.
  await expect.poll(() => filmSeconds(deniz)).toBeGreaterThanOrEqual(90)

  const chat = deniz.getByRole('complementary', { name: 'Salon sohbeti' })
  await chat.getByRole('button', { name: 'Mesaja filmin bu anını ekle' }).click()
  await chat.getByRole('textbox').fill('Kapıya bak!')
  await chat.getByRole('textbox').press('Enter')
  // Moves the film far away from the message's moment, so that the way back can be told from
  // standing still.
  await controls.inSalon('deniz', salonId, { t: 'command', type: 'seek', positionMs: 400_000 })
  await expect.poll(() => filmSeconds(ece)).toBeGreaterThanOrEqual(400)

  // The last digit is left open, which gives the message 90 to 99 seconds, as the film ran on
  // while it was being written.
  await expect(ece.getByRole('button', { name: /^Deniz Aydın.* 0:01:3\d/ })).toBeVisible()
  await ece
    .getByRole('complementary', { name: 'Salon sohbeti' })
    .getByRole('button', { name: /0:01:3\d/ })
    .click()
  await expect(deniz.getByText(/^Ece Yıldız 0:01:3\d'\S+ sardı$/).first()).toBeVisible()
  // ece clicked, but deniz's film is read. It stood at 400 or more, so a value below 200 can only
  // come from the jump back.
  await expect.poll(() => filmSeconds(deniz)).toBeLessThan(200)

  await ece.getByRole('button', { name: 'Salondan ayrıl' }).click()
  // Leaving leads to the conversation for which the salon was opened.
  await expect(ece).toHaveURL(`/messages/${channelId}`)
})

test('a shared screen is watched in the salon, by everybody who joins its voice', async ({ visit, controls }) => {
  // Triples the time the test may take.
  test.slow()
  const { channels } = (await controls.world()).communities['Kuzey Işığı']!
  const salonId = await controls.openSalon('deniz', {
    channelId: channels.Lobi!,
    type: 'friends',
    sourceType: 'screen',
  })
  const pages = [await visit('deniz', `/cinema/${salonId}`), await visit('ece', `/cinema/${salonId}`)]
  const [deniz, ece] = pages as [Page, Page]
  // Stored before anybody joins the voice, and only after the pages have loaded, because the
  // storage belongs to the site's address. Below, 'Sese katıl' is then pressed with no further
  // question answered.
  for (const page of pages) await page.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await ece.getByRole('button', { name: 'Salona katıl' }).click()
  await deniz.getByRole('button', { name: 'Hazır olanlarla başla' }).click()
  const stage = (page: Page) => page.getByRole('region', { name: /^Perde/ })
  for (const page of pages) await stage(page).getByRole('button', { name: 'Sese katıl' }).click()

  await stage(deniz).getByRole('button', { name: 'Ekranımı paylaş' }).click()
  await deniz.getByRole('button', { name: 'Yayına başla' }).click()
  const pictureWidth = () =>
    stage(ece)
      .locator('video')
      .evaluate((video: HTMLVideoElement) => video.videoWidth)
  // The width stays 0 until a first frame has been decoded, so an empty video element does not
  // pass.
  await expect.poll(pictureWidth).toBeGreaterThan(0)
  await stage(deniz).hover()
  await stage(deniz).getByRole('button', { name: 'Yayını bitir' }).click()
  await expect(stage(ece).getByText('Deniz Aydın henüz ekranını paylaşmadı')).toBeVisible()
})
