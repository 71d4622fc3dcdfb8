/*
 * Checks voice rooms and stages with real media: a picture counts as shown only when its video
 * advances, and a device as closed only when its tracks have ended. The first test follows deniz
 * through a room in which others turn cameras and screens on and off, then leaves and counts the
 * devices still open. The second follows a listener on a stage from a closed microphone to an open
 * one. The device count has to be set up before the page joins, since it sees nothing that was
 * opened earlier.
 */
import type { Page } from '@playwright/test'
import { sitDown } from './mediaClient'
import { expect, test } from './platform'

/** How far the picture in somebody's tile has run; 0 while there is none. */
const pictureTime = (page: Page, tile: string) =>
  page
    .getByRole('group', { name: tile })
    .locator('video')
    .evaluateAll((videos) =>
      Math.max(0, ...(videos as HTMLVideoElement[]).map((video) => video.videoWidth && video.currentTime)),
    )

/**
 * One reading above 0 shows that a frame has arrived, but a picture frozen there would pass as
 * well. So a second reading has to exceed the first: after 0.4, for example, another 0.4 is not
 * enough.
 */
async function expectRunningPicture(page: Page, tile: string) {
  await expect.poll(() => pictureTime(page, tile)).toBeGreaterThan(0)
  const before = await pictureTime(page, tile)
  await expect.poll(() => pictureTime(page, tile)).toBeGreaterThan(before)
}

/** Counts from now on how many microphones and cameras the page keeps open. */
async function watchDevices(page: Page) {
  // The tracks stay in the page, and only a handle to their array comes back, because live tracks
  // cannot be sent to the test as plain values. Loading the page anew would lose both the array
  // and the replaced function.
  const captures = await page.evaluateHandle(() => {
    const tracks: MediaStreamTrack[] = []
    // Bound to its object, as the browser refuses the call without it.
    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (wish) => {
      const stream = await open(wish)
      tracks.push(...stream.getTracks())
      return stream
    }
    return tracks
  })
  // A stopped track reports 'ended' and drops out of the count, though it stays in the array. The
  // count is therefore what is open now, not what was ever opened.
  return () => captures.evaluate((tracks) => tracks.filter(({ readyState }) => readyState === 'live').length)
}

test('people who join a room see the others and what they share, enlarge it, and leave no device open', async ({
  browser,
  platform,
  visit,
  controls,
}) => {
  const { communities } = await controls.world()
  const { id, channels } = communities['Kod Kahvesi']!
  const room = channels.Mola!
  const ece = await sitDown(browser, platform.url, 'ece', room)
  // As in Firefox, which sends its tracks under other names than it announced.
  await ece.evaluate(() => {
    // The browser's own getter is kept before it is replaced; reading the id inside the new getter
    // would call itself without end. A track with the id abc now reads as "announced abc", in
    // ece's page alone.
    const { get } = Object.getOwnPropertyDescriptor(MediaStreamTrack.prototype, 'id')!
    Object.defineProperty(MediaStreamTrack.prototype, 'id', {
      get(this: MediaStreamTrack) {
        return `announced ${get!.call(this)}`
      },
    })
  })
  // The wish is passed as an argument because the callback runs in the page, where the test's
  // variables do not exist.
  const switchCamera = (isOn: boolean) => ece.evaluate((on) => window.room.localParticipant.setCameraEnabled(on), isOn)
  await switchCamera(true)
  const page = await visit('deniz', `/c/${id}/${room}`)
  await page.getByText('Odada 1 kişi var.').waitFor()
  const openDevices = await watchDevices(page)
  await page.getByRole('button', { name: 'Sese katıl' }).click()
  await page.getByRole('button', { name: 'Devam et' }).click()
  await expectRunningPicture(page, 'Ece Yıldız')
  await switchCamera(false)
  // The tile may stay when the camera goes off, but its picture may not.
  await expect(page.getByRole('group', { name: 'Ece Yıldız' }).locator('video')).toBeHidden()
  await switchCamera(true)
  await expectRunningPicture(page, 'Ece Yıldız')

  await controls.joinVoice('baran', room, { screen: true })
  const stream = 'Baran Çelik'
  await expectRunningPicture(page, stream)
  const shown = page.getByRole('group', { name: stream })
  // A newcomer sees who is watching already.
  const newcomer = await visit('mert', `/c/${id}/${room}`)
  await newcomer.getByRole('button', { name: 'Sese katıl' }).click()
  await newcomer.getByRole('button', { name: 'Yalnızca dinle' }).click()
  await expect(newcomer.getByText(/2 izleyici/)).toBeVisible()
  await newcomer.close()
  await shown.dblclick()
  await page.getByRole('heading', { name: 'Diğer katılımcılar' }).waitFor()
  await expectRunningPicture(page, stream)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name: 'Diğer katılımcılar' })).toBeHidden()
  const isOnWholeScreen = () => page.evaluate(() => document.fullscreenElement !== null)
  await page.locator('header').getByRole('button', { name: 'Tam ekran', exact: true }).click()
  // The browser enters and leaves full screen some time after the click, so the state is polled.
  await expect.poll(isOnWholeScreen).toBe(true)
  await page.getByRole('button', { name: 'Tam ekrandan çık' }).click()
  await expect.poll(isOnWholeScreen).toBe(false)

  const players = page.locator('audio')
  // Makes the later count of 0 mean something, as it would also hold if no player had ever
  // existed.
  expect(await players.count()).toBeGreaterThan(0)
  await controls.leaveVoice('baran')
  await expect(shown).toBeHidden()
  // On iPhones, a player that has come to rest counts as sound that was taken away.
  await expect(players).toHaveCount(0)

  const dock = page.getByRole('toolbar', { name: 'Arama kontrolleri' })
  await dock.getByRole('button', { name: 'Kamera', exact: true }).click()
  await expectRunningPicture(page, 'Deniz Aydın (sen)')
  // One microphone and one camera. Whatever was opened on the way in must have been stopped by
  // now, or the count would be higher.
  expect(await openDevices()).toBe(2)
  await dock.getByRole('button', { name: 'Ayrıl' }).click()
  await page.getByRole('button', { name: 'Sese katıl' }).waitFor()
  // Polled, since the button to join can be back before the last track has ended.
  await expect.poll(openDevices).toBe(0)
  await ece.close()
})

test('a listener who presses the microphone is told why it is closed, and is heard once on the stage', async ({
  visit,
  controls,
}) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const path = `/c/${id}/${channels['Turnuva Sahnesi']}`
  const ece = await visit('ece', path)
  await ece.getByRole('button', { name: 'Sahneye katıl' }).click()
  await ece.getByRole('button', { name: 'Devam et' }).click()
  const microphone = ece
    .getByRole('toolbar', { name: 'Arama kontrolleri' })
    .getByRole('button', { name: 'Mikrofonu kapat' })
  // The button keeps its name in both states and tells them apart by aria-pressed, where 'true'
  // means closed. The same locator therefore still fits at the end of the test.
  await expect(microphone).toHaveAttribute('aria-pressed', 'true')
  await microphone.click()
  await expect(ece.getByText('konuşmak için el kaldırabilirsin')).toBeVisible()

  const deniz = await visit('deniz', path)
  await deniz.getByRole('button', { name: 'Sahneye katıl' }).click()
  await deniz.getByRole('button', { name: 'Yalnızca dinle' }).click()
  await deniz.getByRole('button', { name: 'Konuşmacı yap' }).click()
  // ece presses nothing after being made a speaker: the microphone has to open by itself.
  await expect(microphone).toHaveAttribute('aria-pressed', 'false')
})
