// @vitest-environment node

import type { StaffIntegration } from '@kelva/contract/staff/integrations'
import { expect, test } from 'vitest'
import { sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Tests the staff's provider settings: entering credentials, changing payment providers with a
 * second person's consent, and switching a provider off. `withCodes` signs people in and has each
 * confirm with the sample code before they change anything. A held change answers with an
 * approval, whose id kerem then uses to agree to what asli asked for. `shown` reads a provider
 * back from the list, so the tests see what the staff would see.
 */
async function withCodes(...logins: string[]) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map((visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })))
  return visitors as [Visitor, Visitor]
}

const reason = 'Yeni sözleşme'
async function shown(visitor: Visitor, provider: string) {
  const { integrations } = (await visitor.call('GET', '/staff/integrations')).body
  return (integrations as StaffIntegration[]).find((one) => one.provider === provider)!
}

test('a credential can be set and never be read again, not even in the log', async () => {
  const [kerem] = await withCodes('kerem')
  const set = (values: unknown) => kerem.call('PUT', '/staff/integrations/iyzico/credentials', { values, reason })
  // A name that the provider does not have and a value of blanks only are both refused.
  expect(await set({ password: 'x' })).toMatchObject({ status: 400 })
  expect(await set({ secretKey: '  ' })).toMatchObject({ status: 400 })
  await set({ secretKey: 'çok-gizli' })
  // The second write adds to the first. Together with the `apiKey` that `connectProviders` enters,
  // that makes the set complete, but it does not switch the provider on.
  const answer = await set({ baseUrl: 'https://example.com' })
  expect(answer.body).toMatchObject({ provider: 'iyzico', complete: true, active: false })
  // Fields come in the order of the contract, and `secretKey` is the second.
  const [, secretKey] = (await shown(kerem, 'iyzico')).fields
  expect(secretKey).toMatchObject({ name: 'secretKey', secret: true, set: true, setBy: { username: 'kerem' } })
  const { audit, integrations } = sandbox.platform.world.staff
  // A Map turns into `{}` in JSON, so the credentials are spread into arrays first. Otherwise this
  // search would pass whatever they held.
  expect(JSON.stringify([audit, [...integrations.values()].map((one) => [...one.credentials])])).not.toContain('gizli')
  expect(audit.at(-1)).toMatchObject({ action: 'INTEGRATION_CREDENTIALS_SET', reason })
})

test('real payments and a new provider for them need a second person; going back to test payments does not', async () => {
  const [asli, kerem] = await withCodes('asli', 'kerem')
  const change = (provider: string, body: object) =>
    asli.call('POST', `/staff/integrations/${provider}`, { ...body, reason })
  // Takes the whole answer of a held change and approves it as the second person.
  const approve = async ({ body }: { body: unknown }) =>
    kerem.call('POST', `/staff/approvals/${(body as { approval: { id: string } }).approval.id}/approve`)
  // Credentials of iyzico are still missing, hence 409. The next call gets 400 because nvi takes
  // no payments and so has no test mode.
  expect(await change('iyzico', { active: true })).toMatchObject({ status: 409 })
  expect(await change('nvi', { live: true })).toMatchObject({ status: 400 })

  const held = await change('paytr', { live: true })
  // The same wish cannot be held twice, and until somebody approves it, paytr goes on in test
  // mode.
  expect(await change('paytr', { live: true })).toMatchObject({ status: 409 })
  expect(await shown(asli, 'paytr')).toMatchObject({ active: true, live: false })
  await approve(held)
  expect(await shown(asli, 'paytr')).toMatchObject({ live: true })
  // No approval follows here: the answer itself already shows the change.
  expect((await change('paytr', { live: false })).body).toMatchObject({ live: false })

  // Adds the two missing credentials, as switching on is refused until all are there.
  await asli.call('PUT', '/staff/integrations/iyzico/credentials', { values: { secretKey: 'a', baseUrl: 'b' }, reason })
  await approve(await change('iyzico', { active: true }))
  expect(await shown(asli, 'iyzico')).toMatchObject({ active: true })
  // Nobody switched paytr off by hand; it went off when iyzico took over, as both are for
  // payments.
  expect(await shown(asli, 'paytr')).toMatchObject({ active: false })
})

test('without its provider a check is no longer offered', async () => {
  const [asli, kerem] = await withCodes('asli', 'kerem')
  const offered = async (what: string) => (await asli.call('GET', `/users/@me/${what}`)).body
  expect(await offered('phone')).toMatchObject({ available: true })
  const { body } = await asli.call('POST', '/staff/integrations/netgsm', { active: false, reason })
  await kerem.call('POST', `/staff/approvals/${(body as { approval: { id: string } }).approval.id}/approve`)
  expect(await offered('phone')).toMatchObject({ available: false })
  // Age checks depend on another kind of provider, so they stay on offer.
  expect(await offered('age-verification')).toMatchObject({ available: true })
  // The route refuses as well, so a client that ignores `available` gets no further.
  expect(await asli.call('POST', '/users/@me/phone', { phone: '0532 111 22 33' })).toMatchObject({ status: 503 })
})
