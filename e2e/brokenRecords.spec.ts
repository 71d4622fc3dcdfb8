/** Records that cannot be rendered: one of them must not make a page useless for everybody who opens it. */
import type { Page } from '@playwright/test'
import { expect, test } from './platform'

const GONE = 'Bu içerik gösterilemiyor.'

/** Empties a field in every answer of the platform, in its first `count` records or in all. */
const empty = (page: Page, path: string, field: string, count = Number.POSITIVE_INFINITY) =>
  page.route(`**/api/v1${path}`, async (route) => {
    const response = await route.fetch()
    let emptied = 0
    const body = JSON.parse(await response.text(), (key, value) => (key === field && emptied++ < count ? null : value))
    await route.fulfill({ response, json: body })
  })

test('a record that cannot be drawn says so in its place, and everything around it stays', async ({
  visit,
  controls,
}) => {
  const { id, channels, events } = (await controls.world()).communities['Kuzey Işığı']!
  const page = await visit('deniz', '/404')

  await empty(page, '/channels/*/messages*', 'attachments', 1)
  await page.goto(`/c/${id}/${channels.genel}`)
  await page.locator('.qv-msg').first().waitFor()
  await page.locator('.qv-chatscroll').press('Home')
  await expect(page.getByText(GONE)).toHaveCount(1)

  await empty(page, '/users/@me/home*', 'interestedSample')
  await page.goto('/home')
  await page.getByText(GONE).first().waitFor()

  await empty(page, '/discovery*', 'tags', 1)
  await page.goto('/discover')
  await page.getByText(GONE).first().waitFor()
  await page.getByRole('listitem').getByRole('button').first().waitFor()

  // A game without its modes cannot be searched for; all others can.
  await empty(page, '/arena/games*', 'modes', 1)
  await page.goto('/arena')
  await expect(page.getByText(GONE)).toHaveCount(1)
  await page.locator('.arena-game').nth(1).click()
  await page.getByRole('button', { name: 'Takım bul' }).waitFor()
  await expect(page.getByText(GONE)).toHaveCount(0)

  // A fault that concerns the whole page leaves the frame and its navigation working.
  await empty(page, '/events/*', 'community')
  await page.goto(`/c/${id}/events/${events['Akşam Lobisi']}`)
  await page.getByText('Sunucu hatası').waitFor()
  await page.locator('.csb').getByRole('link', { name: 'genel', exact: true }).click()
  await page.locator('.qv-msg').first().waitFor()
})

test('the console’s lists keep their other rows too', async ({ visit }) => {
  const page = await visit('kerem', '/404')
  await empty(page, '/staff/audit*', 'hash', 1)
  await page.goto('/staff/audit')
  await expect(page.getByText(GONE)).toHaveCount(1)
  await page.locator('.staff-audit-row').first().waitFor()
})

test('impossible dates are left out, and everything else can be read', async ({ visit, controls }) => {
  const { id, channels } = (await controls.world()).communities['Kuzey Işığı']!
  const page = await visit('deniz', '/404')
  await page.route('**/api/v1/**', async (route) => {
    const response = await route.fetch()
    const body = (await response.text()).replace(/"(createdAt|startsAt)":"[^"]*"/g, '"$1":"asla"')
    await route.fulfill({ response, body })
  })
  await page.goto(`/c/${id}/${channels.oyun}`)
  await page.locator('.qv-msg').getByText('bu akşam takımda mısınız?').waitFor()
  await page.goto('/events')
  await page.getByRole('article', { name: 'Akşam Lobisi' }).first().waitFor()
  await expect(page.getByText(GONE)).toHaveCount(0)
})
