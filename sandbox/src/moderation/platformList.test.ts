// @vitest-environment node
import { DAY_MS } from '@kelva/contract/durations'
import { expect, test } from 'vitest'
import { controls, north, sandbox, signIn, signInStaff } from '../testPlatform'

test('the platform’s own list blocks owners too, in every community and nowhere else, and is counted by the day', async () => {
  let [nil] = await signInStaff('nil')
  const deniz = await signIn('deniz')
  const { world } = sandbox.platform
  const general = north().channels.genel!
  // A conversation belongs to no community, so the same words that are blocked in the channel must
  // pass there.
  const conversation = world.conversationsOf(world.accountByName('deniz')!.user.id)[0]!.id
  const write = (content: string, place = general) => deniz.call('POST', `/channels/${place}/messages`, { content })
  const blocked = async () => ((await nil.call('GET', '/staff/automod')).body as { blocked: object }).blocked

  expect((await write('Buradan SATILIK HESAPLAR')).body).toMatchObject({
    code: 'AUTOMOD_BLOCKED',
    details: { message: { en: 'Your message was blocked by the KELVA community guidelines.' } },
  })
  expect((await write('https://www.kelva-hediye.example/x')).status).toBe(403)
  expect((await write('Buradan satılık hesaplar', conversation)).status).toBe(200)
  // The two refusals above make today's 2; the 3 of yesterday was there before this test wrote
  // anything.
  expect(await blocked()).toEqual({ today: 2, yesterday: 3 })

  // An expression that takes too long lets the text pass, and not the link beside it.
  const value = { ...world.staff.setting('globalAutomod'), keywords: [], regexes: ['.*.*.*.*='] }
  // The empty English text falls back to the default one, while the Turkish text replaces the
  // message.
  await nil.call('PUT', '/staff/settings/globalAutomod', { value: { ...value, message: { tr: 'Olmaz.', en: '' } } })
  // There is no '=' in it, so the expression tries every way to divide 1500 letters among its four
  // `.*` before it can fail.
  const slow = 'a'.repeat(1500)
  expect((await write(slow)).status).toBe(200)
  expect((await write(`kelva-hediye.example/x ${slow}`)).body).toMatchObject({ message: 'Olmaz.' })

  await nil.call('PUT', '/staff/settings/globalAutomod', { value: { ...value, enabled: false } })
  expect((await write('kelva-hediye.example/x')).status).toBe(200)

  await controls.setClock(new Date(Date.now() + DAY_MS))
  ;[nil] = await signInStaff('nil')
  // Yesterday's 3 is no longer the earlier one: it is the 2 from above and the blocked link beside
  // the slow text.
  expect(await blocked()).toEqual({ today: 0, yesterday: 3 })
})
