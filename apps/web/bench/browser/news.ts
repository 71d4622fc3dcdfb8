/** Measures the share of its time that a page spends on events while a large community is just open. */
import type { GatewayEventName, GatewayEvents } from '@kelva/contract/gatewayEvents'
import type { Community, PresenceStatus, Snowflake } from '@kelva/contract/records'
import { chromium } from '@playwright/test'
import { createSandbox, SAMPLE_PASSWORD } from '../../../../sandbox/src/index'
import { DIST, findChromium } from '../../../../scripts/prepare.mjs'
import { serverMessage } from '../../src/core/messages/fixtures'
import { channelOf, communityOf, memberOf, userOf } from '../../src/core/realtime/fixtures'
import { busyTimeOf, median } from '../parts/busyTime'

const MEMBERS = 5000
const COMMUNITIES = 200
const STATUSES: readonly PresenceStatus[] = ['online', 'idle', 'dnd', 'offline']
const RUN_MS = 3000
const RUNS = 3
const REST_MS = 1000
const SETTLING_S = 30
/** A page that works less than this in a second is at rest. */
const QUIET_MS = 100

const { platform, url, close } = await createSandbox({ port: 0, staticDir: DIST, testControls: true })
const browser = await chromium.launch({ executablePath: findChromium() ?? undefined })

try {
  const context = await browser.newContext({ baseURL: url, locale: 'tr-TR', viewport: { width: 1440, height: 900 } })
  const answer = await context.request.post('/api/v1/auth/login', {
    data: { login: 'deniz', password: SAMPLE_PASSWORD },
  })
  const { accessToken, user: me } = await answer.json()
  const crowd: Community = await (
    await context.request.post('/api/v1/communities', {
      data: { name: 'Kalabalık' },
      headers: { authorization: `Bearer ${accessToken}` },
    })
  ).json()
  const channelId = crowd.channels.find(({ type }) => type === 'TEXT')!.id
  const page = await context.newPage()
  await page.goto(`/c/${crowd.id}/${channelId}`)
  await page.locator('.qv-member').first().waitFor()

  const send = <Name extends GatewayEventName>(name: Name, data: GatewayEvents[Name]) =>
    platform.gateway.send([me.id], name, data)
  const presenceOf = (userId: Snowflake, turn: number) => ({
    userId,
    status: STATUSES[turn % STATUSES.length]!,
    customStatus: null,
    activities: [],
  })
  const people = Array.from({ length: MEMBERS }, (_, index) => userOf(String(10_000 + index)))
  const communities = Array.from({ length: COMMUNITIES }, (_, index) => String(50_000 + index))
  send('COMMUNITY_MEMBERS_CHUNK', {
    communityId: crowd.id,
    members: people.map((user) => memberOf(crowd.id, user)),
    presences: people.map(({ id }, index) => presenceOf(id, index)),
  })
  for (const id of communities) {
    const channels = Array.from({ length: 20 }, (_, position) => channelOf(id, `${id}${100 + position}`, { position }))
    send('COMMUNITY_CREATE', communityOf(id, { channels, member: memberOf(id, me) }))
  }

  const busy = await busyTimeOf(page)
  // For each new community the page requests data of others from the server.
  for (let second = 0, before = Number.NEGATIVE_INFINITY; second < SETTLING_S; second++) {
    const now = await busy()
    if (now - before < QUIET_MS) break
    before = now
    await page.waitForTimeout(1000)
  }

  /** The share in percent while this many events arrive every second, evenly spread, and until they are handled. */
  async function shareOf(perSecond: number, tell: (turn: number) => void): Promise<number> {
    const shares: number[] = []
    let turn = 0
    for (let run = 0; run < RUNS; run++) {
      const before = await busy()
      const start = performance.now()
      const first = turn
      while (performance.now() - start < RUN_MS) {
        while (turn - first < ((performance.now() - start) / 1000) * perSecond) tell(turn++)
        await new Promise((resolve) => setTimeout(resolve, 1))
      }
      await page.waitForTimeout(REST_MS)
      shares.push(((await busy()) - before) / RUN_MS)
    }
    return median(shares) * 100
  }
  const report = (what: string, share: number) =>
    console.log(`${what} keep a page with ${MEMBERS} members busy for ${share.toFixed(0)} % of its time.`)

  // Successive events come from people who are far apart in the list of members.
  const anyone = (turn: number) => people[(turn * 997) % MEMBERS]!
  const message = (id: Snowflake, communityId: Snowflake) => (turn: number) =>
    send(
      'MESSAGE_CREATE',
      serverMessage(0, {
        id: String((BigInt(Date.now()) << 22n) | BigInt(turn % 4096)),
        channelId: id,
        communityId,
        author: anyone(turn),
        content: `mesaj ${turn}`,
        createdAt: new Date().toISOString(),
      }),
    )
  report(
    '200 changes of presence a second',
    await shareOf(200, (turn) => send('PRESENCE_UPDATE', presenceOf(anyone(turn).id, turn))),
  )
  report(
    '100 joins a second elsewhere',
    await shareOf(100, (turn) => {
      const id = communities[turn % COMMUNITIES]!
      send('COMMUNITY_MEMBER_ADD', memberOf(id, userOf(String(100_000 + turn))))
    }),
  )
  report('50 messages a second elsewhere', await shareOf(50, message(`${communities[3]}105`, communities[3]!)))
  report('50 messages a second in its channel', await shareOf(50, message(channelId, crowd.id)))
} finally {
  await browser.close()
  await close()
}
