/** Records that cannot be drawn: whoever sends one must not close a page to everybody who opens it. */
import type { Page } from '@playwright/test'
import { expect, test } from './platform'

const GONE = 'Bu içerik gösterilemiyor.'

/** Makes the dates in a field impossible, in every answer of the platform: of the first records, or of all. */
const breakDates = (page: Page, path: string, field: string, count = Number.POSITIVE_INFINITY) =>
  page.route(`**/api/v1${path}`, async (route) => {
    const response = await route.fetch()
    let broken = 0
    const body = JSON.parse(await response.text(), (key, value) => (key === field && broken++ < count ? 'asla' : value))
    await route.fulfill({ response, json: body })
  })

test('a record that cannot be drawn says so in its place, and everything around it stays', async ({
  visit,
  controls,
}) => {
  const { id, channels, events } = (await controls.world()).communities['Kuzey Işığı']!
  const page = await visit('deniz', '/404')

  await breakDates(page, '/channels/*/messages*', 'createdAt', 1)
  await page.goto(`/c/${id}/${channels.genel}`)
  await page.locator('.qv-msg').first().waitFor()
  await page.locator('.qv-chatscroll').press('Home')
  await expect(page.getByText(GONE)).toHaveCount(1)

  await breakDates(page, '/users/@me/home*', 'startsAt')
  await page.goto('/home')
  await page.getByText(GONE).first().waitFor()

  // What fills the whole page leaves the frame standing, and the way to the others.
  await breakDates(page, '/events/*', 'startsAt')
  await page.goto(`/c/${id}/events/${events['Akşam Lobisi']}`)
  await page.getByText('Sunucu hatası').waitFor()
  await page.locator('.csb').getByRole('link', { name: 'genel', exact: true }).click()
  await page.locator('.qv-msg').first().waitFor()
})
