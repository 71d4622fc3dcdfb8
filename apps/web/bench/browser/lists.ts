/** Measures what opening a community costs as its member panel and its channel list grow. */

import type { Community, Snowflake } from '@kelva/contract/records'
import { chromium, type Page } from '@playwright/test'
import { createSandbox, SAMPLE_PASSWORD, TestClient } from '../../../../sandbox/src/index'
import { DIST, findChromium } from '../../../../scripts/prepare.mjs'
import { memberOf, userOf } from '../../src/core/realtime/fixtures'
import { busyTimeOf, median } from '../parts/busyTime'

const MEMBERS = [50, 5000] as const
const CHANNELS = [20, 500] as const
const CHANNELS_PER_CATEGORY = 50
const OPENINGS = 7
/** Far longer than the work in the background after an opening. */
const REST_MS = 1000

const platform = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
const controls = new TestClient(platform.url)
const browser = await chromium.launch({ executablePath: findChromium() ?? undefined })

/** The median time in ms for which a community's opening keeps the page busy, whatever else the machine does. */
async function openingTime(page: Page, name: string): Promise<number> {
  const busy = await busyTimeOf(page)
  const times: number[] = []
  for (let opening = 0; opening <= OPENINGS; opening++) {
    await page.getByRole('button', { name: 'Ana Sayfa' }).click()
    await page.waitForTimeout(REST_MS)
    const before = await busy()
    await page.getByRole('button', { name: new RegExp(`^${name}`) }).click()
    await page.locator('.qv-member').first().waitFor()
    await page.waitForTimeout(REST_MS)
    times.push((await busy()) - before)
  }
  // The first one warms up.
  return median(times.slice(1))
}

try {
  const context = await browser.newContext({
    baseURL: platform.url,
    locale: 'tr-TR',
    viewport: { width: 1440, height: 900 },
  })
  const answer = await context.request.post('/api/v1/auth/login', {
    data: { login: 'deniz', password: SAMPLE_PASSWORD },
  })
  const { accessToken } = await answer.json()
  const post = async <T>(path: string, data: object): Promise<T> =>
    (await context.request.post(`/api/v1${path}`, { data, headers: { authorization: `Bearer ${accessToken}` } })).json()

  const crowd = await post<Community>('/communities', { name: 'Kalabalık' })
  const maze = await post<Community>('/communities', { name: 'Labirent' })
  const page = await context.newPage()
  // A community opens at the channel that was read last in it.
  for (const { id, channels } of [crowd, maze]) {
    await page.goto(`/c/${id}/${channels.find(({ type }) => type === 'TEXT')!.id}`)
    await page.locator('.qv-member').first().waitFor()
  }

  const growMembers = async (from: number, to: number) => {
    const users = Array.from({ length: to - from }, (_, index) => userOf(String(10_000 + from + index)))
    await controls.event(
      'COMMUNITY_MEMBERS_CHUNK',
      {
        communityId: crowd.id,
        members: users.map((user) => memberOf(crowd.id, user)),
        presences: users.map(({ id }) => ({ userId: id, status: 'online', activities: [] })),
      },
      'deniz',
    )
  }
  let parentId: Snowflake | null = null
  /** Categories count as channels, as on the server. */
  const growChannels = async (from: number, to: number) => {
    for (let index = Math.max(from, maze.channels.length); index < to; index++) {
      const isCategory = parentId === null || index % CHANNELS_PER_CATEGORY === 0
      const kind = isCategory ? { name: `Bölüm ${index}`, type: 'CATEGORY' } : { name: `oda-${index}`, parentId }
      const { id } = await post<{ id: Snowflake }>(`/communities/${maze.id}/channels`, kind)
      if (isCategory) parentId = id
    }
  }

  const report = async (
    what: string,
    name: string,
    [few, many]: readonly [number, number],
    grow: typeof growMembers,
  ) => {
    await grow(0, few)
    const small = await openingTime(page, name)
    await grow(few, many)
    const large = await openingTime(page, name)
    console.log(
      `Opening a community with ${many} ${what} keeps the page busy for ${large.toFixed(0)} ms, ${(large / small).toFixed(1)} times as long as with ${few}.`,
    )
  }
  await report('members', 'Kalabalık', MEMBERS, growMembers)
  await report('channels', 'Labirent', CHANNELS, growChannels)
} finally {
  await browser.close()
  await platform.close()
}
