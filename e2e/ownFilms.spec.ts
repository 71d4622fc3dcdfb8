/*
 * Lets two people watch together from files on their own devices, and checks that the salon
 * compares what is in the files and not what they are called. The films are recorded in the
 * browsers first and handed to the file input as buffers. Each choice by one person is awaited on
 * the other's page, and the film starts only after both have the same.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './platform'

/** A film of a few seconds, as the browser records it: without its length, as such files are. */
async function recordFilm(page: Page, hue: number) {
  const bytes = await page.evaluate(async (start) => {
    const canvas = document.createElement('canvas')
    const paint = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(25), { mimeType: 'video/webm' })
    const parts: Blob[] = []
    recorder.ondataavailable = ({ data }) => parts.push(data)
    recorder.start()
    // 75 frames with 40 milliseconds between them give about three seconds, at the 25 frames a
    // second of the stream.
    for (let frame = 0; frame < 75; frame++) {
      paint.fillStyle = `hsl(${start + frame} 60% 40%)`
      paint.fillRect(0, 0, canvas.width, canvas.height)
      await new Promise((resolve) => setTimeout(resolve, 40))
    }
    // Recording without a time slice delivers its data when it stops, and before `onstop`. Waiting
    // for that event keeps `parts` from being read empty.
    await new Promise((resolve) => {
      recorder.onstop = resolve
      recorder.stop()
    })
    // A plain array of numbers, because a Blob cannot be handed from the page to the test.
    return [...new Uint8Array(await new Blob(parts).arrayBuffer())]
  }, hue)
  return Buffer.from(bytes)
}

const pick = (page: Page, name: string, buffer: Buffer) =>
  page.getByLabel('Film dosyasını seç').setInputFiles({ name, mimeType: 'video/webm', buffer })

test('two people watch a film from their own files, once both have the same', async ({ visit, controls }) => {
  test.slow()
  const { conversations } = await controls.world()
  const { id: channelId } = conversations.find(({ members }) => members.join() === 'deniz,ece')!
  const salonId = await controls.openSalon('deniz', {
    channelId,
    type: 'duo',
    sourceType: 'local_file',
    title: 'Son Vapur',
  })
  await controls.joinSalon('ece', salonId, 'waiting')
  const [deniz, ece] = [await visit('deniz', `/cinema/${salonId}`), await visit('ece', `/cinema/${salonId}`)]
  // Hues half a circle apart, 0 and 180, give the two films different contents.
  const [film, otherFilm] = await Promise.all([recordFilm(deniz, 0), recordFilm(ece, 180)])

  await ece.getByRole('button', { name: 'Bu dosya bende yok' }).click()
  await expect(deniz.getByText('Ece Yıldız bu dosyanın kendisinde olmadığını söyledi.')).toBeVisible()
  await pick(deniz, 'vapur.webm', film)
  await expect(ece.getByText(/^Deniz Aydın "Son Vapur" filmini seçti/)).toBeVisible()
  await pick(ece, 'başka.webm', otherFilm)
  const seat = (page: Page) => page.getByRole('list', { name: 'Salondakiler' }).getByRole('listitem')
  await expect(seat(deniz).filter({ hasText: 'Ece' })).toContainText('Farklı film')
  // The same bytes under another name have to count as the same file.
  await pick(ece, 'benim.webm', film)
  await expect(seat(deniz).filter({ hasText: 'Ece' })).toContainText('Aynı dosya')

  // Whoever looks elsewhere and comes back still has the film.
  await ece.getByRole('button', { name: 'Salondan ayrıl' }).click()
  // Waits until the other browser has seen the departure, so that the later match comes from the
  // return and is not left over.
  await expect(seat(deniz)).toHaveCount(1)
  await ece.goBack()
  await ece.getByRole('button', { name: 'Salona katıl' }).click()
  await expect(seat(deniz).filter({ hasText: 'Ece' })).toContainText('Aynı dosya')

  await deniz.getByRole('button', { name: 'Filmi başlat' }).click()
  for (const page of [deniz, ece]) {
    const time = () =>
      page
        .getByRole('main')
        .locator('video')
        .evaluate((video: HTMLVideoElement) => video.currentTime)
    await expect.poll(time).toBeGreaterThan(0.5)
  }
})
