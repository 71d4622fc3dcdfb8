// @vitest-environment node
import { expect, test } from 'vitest'
import { names, north, sandbox, signIn, signInAll } from '../testPlatform'
import { SAMPLE_PASSWORD } from '../world'
import {
  liftAccountSuspension,
  liftCommunitySuspension,
  suspendAccount,
  suspendCommunity,
  suspensionOf,
} from './suspensions'

const account = (name: string) => sandbox.platform.account(names.users[name]!)
/**
 * Kerem can act as the second person because both requests approved below were made by nil.
 */
const approve = (id: string) => sandbox.platform.staff.decide(id, account('kerem'), 'approve', null)

test('a suspended person is signed out and stays out until the end, which no later decision shortens', async () => {
  const { platform } = sandbox
  const ece = await signIn('ece')
  suspendAccount(platform, account('nil'), account('ece'), { duration: '30d', reason: 'Dolandırıcılık' })
  // Read before the second decision, so that the later checks can show that this end has not
  // moved.
  const { until } = account('ece').suspension!
  expect((await ece.call('GET', '/users/@me')).status).toBe(401)
  const logIn = () => ece.call('POST', '/auth/login', { login: 'ece', password: SAMPLE_PASSWORD, platform: 'web' })
  expect(await logIn()).toMatchObject({ status: 403, body: { details: { until, reason: 'Dolandırıcılık' } } })

  // One day from now ends before the 30 days already set, so `suspendAccount` keeps the first
  // suspension with its reason, yet still signs the person out, sends the mail and logs the
  // decision.
  suspendAccount(platform, account('kerem'), account('ece'), { duration: '1d', reason: 'Hakaret' })
  expect(account('ece').suspension).toMatchObject({ until, reason: 'Dolandırıcılık' })
  liftAccountSuspension(platform, account('nil'), account('ece'), 'Hesabı çalınmış')
  expect(platform.mails.at(-1)).toMatchObject({ to: account('ece').email, kind: 'account-reinstated' })
  expect((await logIn()).status).toBe(200)
})

test('a suspension for good takes a second person, and colleagues cannot be suspended', () => {
  const { platform } = sandbox
  const lasting = { duration: 'permanent', reason: 'Tehdit' } as const
  const { approval } = suspendAccount(platform, account('nil'), account('ece'), lasting)
  // The request only waits: `carryOut` has not run, so the account is untouched until the
  // approval.
  expect(suspensionOf(account('ece'), platform.now())).toBeNull()
  // `suspendAccount` does not look for a waiting request itself; this refusal comes from
  // `staff.hold`.
  expect(() => suspendAccount(platform, account('kerem'), account('ece'), lasting)).toThrow('zaten')
  approve(approval!.id)
  // A null `until` counts as an infinite end, so the suspension is in force at any time.
  expect(suspensionOf(account('ece'), platform.now())).toMatchObject({ until: null })
  // The role is checked before anything is held, so no request is left behind.
  expect(() => suspendAccount(platform, account('asli'), account('nil'), lasting)).toThrow('ekip rolünü kaldır')
})

test('a suspended community is gone for its members, and comes back as it was', async () => {
  const { platform } = sandbox
  const [deniz, ece] = await signInAll('deniz', 'ece')
  // Taken before the approval, which removes the community from this map; lifting the suspension
  // needs the same object to put back.
  const community = platform.world.communities.get(north().id)!
  const { approval } = suspendCommunity(platform, account('nil'), community, { reason: 'Korsan yayın' })
  expect((await ece!.call('GET', `/communities/${north().id}`)).status).toBe(200)
  approve(approval!.id)
  await deniz!.settle()
  expect(deniz!.events('COMMUNITY_DELETE')).toEqual([{ id: north().id, reason: 'suspended' }])
  expect((await ece!.call('GET', `/communities/${north().id}`)).status).toBe(404)

  // Lifting needs no second person and takes effect at once.
  liftCommunitySuspension(platform, account('kerem'), community, 'İtiraz haklı')
  await ece!.settle()
  // The view is built for each recipient, so ece finds her own membership in it.
  expect(ece!.events('COMMUNITY_CREATE').at(-1)).toMatchObject({
    id: north().id,
    member: { user: { username: 'ece' } },
  })
  expect((await ece!.call('GET', `/communities/${north().id}`)).status).toBe(200)
})
