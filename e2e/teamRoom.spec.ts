/*
 * Plays one team's whole course with two people: queueing, accepting, chatting, finishing the
 * match and rating. The way into the team goes through requests to the platform, and the browser
 * pages take over once the session exists. From then on the test breaks the connection on purpose
 * and checks that a draft and the ratings survive.
 */
import type { Page } from '@playwright/test'
import { SAMPLE_PASSWORD } from '../sandbox/src/index'
import { expect, test } from './platform'

/** Asks the platform in somebody's name, for what other journeys do on the screen. */
async function asking(page: Page, login: string) {
  const data = { login, password: SAMPLE_PASSWORD, platform: 'web' }
  const { accessToken } = await (await page.request.post('/api/v1/auth/login', { data })).json()
  const headers = { authorization: `Bearer ${accessToken}` }
  return async (method: string, path: string, body?: object) => {
    const answer = await page.request.fetch(`/api/v1/arena${path}`, { method, headers, data: body })
    return answer.json().catch(() => null)
  }
}

test('a team holds together while the connection does not, and rates each other once when the match is over', async ({
  controls,
  visit,
}) => {
  await controls.fillTeams(false)
  const [deniz, ece] = await Promise.all([visit('deniz', '/friends'), visit('ece', '/friends')])
  const people = await Promise.all([asking(deniz, 'deniz'), asking(ece, 'ece')])
  const { games } = await people[0]('GET', '/games')
  const search = { gameId: games[0].id, mode: 'CASUAL', teamSize: 2, region: games[0].regions[0], hasMic: true }
  // Both must be queued before anyone waits for a proposal: a team of 2 cannot form while the
  // second person is still outside.
  for (const ask of people) await ask('POST', '/queue', search)
  for (const ask of people) {
    // Until there is a proposal, the expression gives null and the polling goes on.
    await expect.poll(async () => (await ask('GET', '/queue')).proposal?.id ?? null).not.toBeNull()
    const { proposal } = await ask('GET', '/queue')
    await ask('POST', `/proposals/${proposal.id}/respond`, { accept: true })
  }
  // Read only after both have accepted, since the session comes out of their agreement.
  const { activeSessionId } = await people[0]('GET', '/games')
  for (const page of [deniz, ece]) await page.goto(`/arena/team/${activeSessionId}`)

  // A new gateway session loads everything again, and here these requests fail.
  const message = ece.getByRole('textbox', { name: 'Takımına yaz…' })
  await message.fill('Geliyorum, bir')
  const failing = await controls.refuse({ path: '/arena/sessions/*' }, 503)
  await controls.closeSockets({ user: 'ece', forget: true })
  // At least one reload must really have failed; otherwise the untouched draft below would prove
  // nothing.
  await expect.poll(async () => (await failing.counts()).hits).toBeGreaterThan(0)
  await expect(message).toHaveText('Geliyorum, bir')
  await failing.remove()

  await deniz.getByRole('textbox', { name: 'Oyun içi parti kodu' }).fill('KALE-77')
  await deniz.keyboard.press('Enter')
  await expect(ece.getByText('KALE-77')).toBeVisible()
  // The draft is not only still visible, it can also be sent after the reconnection.
  await message.press('Enter')
  await expect(deniz.getByText('Geliyorum, bir')).toBeVisible()

  await deniz.getByRole('button', { name: 'Maç bitti, değerlendir' }).click()
  await deniz.getByRole('button', { name: 'Maçı bitir' }).click()
  await expect(ece.getByText('Maç bitti', { exact: true })).toBeVisible()
  const ratings = deniz.getByRole('dialog', { name: 'Takımın nasıldı?' })
  await ratings.getByRole('button', { name: 'Tekrar oynarım' }).click()
  // The platform stores the ratings, but its answer gets lost.
  const lost = await controls.cut({ method: 'POST', path: '/arena/sessions/*/ratings' }, 'answer')
  await ratings.getByRole('button', { name: 'Gönder' }).click()
  await expect(deniz.getByText('Sunucuya ulaşılamıyor. Bağlantını kontrol et.')).toBeVisible()
  await lost.remove()
  // Sending the same ratings again must succeed although they are stored already; otherwise the
  // dialog would stay open.
  await ratings.getByRole('button', { name: 'Gönder' }).click()
  await expect(ratings).toBeHidden()
  await deniz.getByRole('button', { name: 'Değerlendir' }).click()
  // Opened again, the dialog shows the choice that was stored.
  await expect(ratings.getByRole('button', { name: 'Tekrar oynarım' })).toHaveAttribute('aria-pressed', 'true')
})
