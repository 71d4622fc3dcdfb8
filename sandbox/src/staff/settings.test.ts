// @vitest-environment node

import type { MarketItem } from '@kelva/contract/market'
import { expect, test } from 'vitest'
import { controls, names, north, sandbox, signIn, signInAll } from '../testPlatform'
import { SAMPLE_PASSWORD } from '../world'

async function knock(path: string, body: object) {
  const answer = await fetch(`${sandbox.url}/api/v1/auth/${path}`, { method: 'POST', body: JSON.stringify(body) })
  return { status: answer.status, body: (await answer.json()) as Record<string, unknown> }
}

test('newcomers meet the closed door with its message, and the age that is asked for', async () => {
  const newcomer = {
    email: 'yeni@kelva.test',
    displayName: 'Yeni',
    username: 'yeni',
    password: 'uzun-bir-parola-1',
    acceptTerms: true,
    dateOfBirth: { year: new Date().getFullYear() - 17, month: 1 },
  }
  const closedMessage = { tr: 'Yarın gel.', en: 'Come tomorrow.' }
  await controls.changeSetting('registration', { open: false, closedMessage })
  const [deniz] = await signInAll('deniz')
  expect((await deniz!.call('GET', '/config/public')).body).toMatchObject({ registrationClosedMessage: closedMessage })
  expect(await knock('register', newcomer)).toMatchObject({
    status: 403,
    body: { code: 'REGISTRATION_CLOSED', details: { message: closedMessage } },
  })
  await controls.changeSetting('registration', { open: true })
  await controls.changeSetting('signupAge', { minAge: 18 })
  expect(await knock('register', newcomer)).toMatchObject({ body: { code: 'UNDERAGE', details: { minAge: 18 } } })
  await controls.changeSetting('signupAge', { minAge: 17 })
  expect(await knock('register', newcomer)).toMatchObject({ body: { kind: 'session' } })
})

test('a new device needs no approval once that is switched off', async () => {
  const selin = { login: 'selin', password: SAMPLE_PASSWORD }
  await controls.changeSetting('mailSender', { name: 'KELVA Güvenlik' })
  expect(await knock('login', selin)).toMatchObject({ body: { kind: 'device-verification' } })
  expect(await controls.mails()).toMatchObject([{ from: 'KELVA Güvenlik <merhaba@kelva.test>', kind: 'verify-device' }])
  await controls.changeSetting('deviceVerification', { enabled: false })
  expect(await knock('login', selin)).toMatchObject({ body: { kind: 'session' } })
})

test('what is switched off is refused for everybody, and open salons close', async () => {
  const deniz = await signIn('deniz')
  const { id, channels } = north()
  const attempts = {
    gifs: ['GET', '/gifs/trending'],
    boards: ['GET', `/communities/${id}/boards`],
    voice: ['POST', '/voice/join', { channelId: channels.Lobi, selfMute: true, selfDeaf: false }],
    arena: ['GET', '/arena/games'],
    communityCreation: ['POST', '/communities', { name: 'Yeni yer' }],
  } as const
  for (const [feature, [method, path, body]] of Object.entries(attempts)) {
    await controls.changeSetting('features', { [feature]: false })
    expect(await deniz.call(method, path, body), feature).toMatchObject({
      status: 403,
      body: { code: 'FEATURE_DISABLED' },
    })
    await controls.changeSetting('features', { [feature]: true })
    expect((await deniz.call(method, path, body)).status, feature).toBeLessThan(300)
  }
  const salonId = Object.values(names.salons)[0]!
  await controls.changeSetting('features', { cinema: false })
  await expect.poll(() => sandbox.platform.world.salons.get(salonId)?.endedAt).toBeTruthy()
})

test('lowered limits count from the next request on', async () => {
  const deniz = await signIn('deniz')
  await controls.changeSetting('limits', { messageFileMb: 1, communitiesOwned: 1, communitiesJoined: 10 })
  const declare = (size: number, purpose: string) =>
    deniz.call('POST', '/attachments', { filename: 'a.png', contentType: 'image/png', size, purpose })
  expect(await declare(1024 * 1024 + 1, 'message')).toMatchObject({ body: { code: 'TOO_LARGE' } })
  expect((await declare(1024 * 1024, 'message')).status).toBe(200)
  expect((await declare(2 * 1024 * 1024, 'avatar')).status).toBe(200)
  const found = () => deniz.call('POST', '/communities', { name: 'Yeni yer' })
  expect(await found()).toMatchObject({ body: { code: 'LIMIT_REACHED', details: { limit: 1 } } })
})

test('a community comes to Discover once it is as old and as large as the staff ask for', async () => {
  const deniz = await signIn('deniz')
  const { id } = north()
  const list = (discoverable: boolean) => deniz.call('PATCH', `/communities/${id}`, { discoverable })
  await list(false)
  await controls.changeSetting('discovery', { minMembers: 100 })
  const { requirements } = (await deniz.call('GET', `/communities/${id}/discovery-requirements`)).body
  expect(requirements).toContainEqual(expect.objectContaining({ id: 'members', met: false, required: 100 }))
  expect((await list(true)).status).toBe(403)
  await controls.changeSetting('discovery', { minMembers: 3 })
  expect((await list(true)).status).toBe(200)
})

test('the economy pays within its caps, and nothing without a budget; codes for ZEL close before it is used up', async () => {
  const deniz = await signIn('deniz')
  const paid = async () => (await controls.reward('can', 'streak_7')).reward?.amount
  await controls.changeSetting('economy', { monthlyRewardBudgetTry: 0 })
  expect(await paid()).toBeUndefined()
  await controls.changeSetting('economy', { monthlyRewardBudgetTry: 5000, userDailyCap: 12 })
  expect(await paid()).toBe(12)

  const reasons = async () => {
    const { items } = (await deniz.call<{ items: MarketItem[] }>('GET', '/market/catalog?type=epin')).body
    return items.map(({ blocked }) => blocked?.reason)
  }
  expect(await reasons()).not.toContain('budget-lock')
  await controls.changeSetting('economy', { monthlyRewardBudgetTry: 1 })
  expect(await reasons()).toContain('budget-lock')
})

test('the arena runs by its settings', async () => {
  const deniz = await signIn('deniz')
  const regions = [{ code: 'TR', label: { tr: 'Türkiye', en: 'Türkiye' } }]
  await controls.changeSetting('arena', { regions, listingMinutes: 30 })
  expect((await deniz.call('GET', '/arena/games')).body).toMatchObject({ regions, limits: { listingMinutes: 30 } })
})
