import type { Page } from '@playwright/test'
import { expect, PHONE, test } from './platform'

const ringing = (page: Page) => page.getByRole('region', { name: 'Gelen arama' })

test('a call rings on every device until one answers, and the two see each other', async ({ visit }) => {
  // Three browsers, and two of them encode and decode pictures.
  test.slow()
  const [caller, settings, phone] = await Promise.all([
    visit('ece', '/messages'),
    visit('deniz', '/settings/appearance'),
    visit('deniz', '/home', PHONE),
  ])
  await caller.evaluate(() => localStorage.setItem('kelva.voice.prejoin', 'granted'))
  await caller.getByRole('main').getByRole('link', { name: /Deniz/ }).click()
  await caller.getByRole('button', { name: 'Görüntülü arama başlat' }).click()
  await expect(ringing(phone)).toContainText('Ece Yıldız seni arıyor')
  await ringing(settings).getByRole('button', { name: 'Kabul et' }).click()
  await expect(ringing(phone)).toBeHidden()
  await phone.close()

  await settings.getByRole('dialog').getByRole('button', { name: 'Devam et' }).click()
  const call = settings.getByRole('region', { name: 'Arama', exact: true })
  await expect(call).toContainText(/Aramadasın00:\d\d/)
  // The time runs from when both have a place in the call; on a busy machine the connection takes much longer.
  await settings.getByText('Ses bağlı').waitFor()
  await expect
    .poll(() => call.locator('video').evaluateAll((videos: HTMLVideoElement[]) => videos[0]?.videoWidth ?? 0))
    .toBeGreaterThan(0)
})
