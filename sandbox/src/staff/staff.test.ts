// @vitest-environment node

import { SettingRegistry } from '@kelva/contract/staff/settingRegistry'
import { SETTING_DEFAULTS, type SettingKey } from '@kelva/contract/staff/settings'
import { expect, test } from 'vitest'
import { controls, names, sandbox, signIn, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Every test that changes a setting sends this first, because a change is refused unless the same
 * sign-in has given a valid code within the last ten minutes.
 */
const giveCode = (visitor: Visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
const save = (visitor: Visitor, key: string, value: unknown) => visitor.call('PUT', `/staff/settings/${key}`, { value })
/**
 * For toMatchObject: only the status and the machine-readable code count, so the wording of a
 * refusal may change freely.
 */
const refused = (code: string) => ({ status: 403, body: expect.objectContaining({ code }) })

/**
 * Codes are remembered per sign-in, so each visitor has to give one of their own.
 */
async function withCodes(...logins: string[]) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map(giveCode))
  // The cast promises three visitors whatever the number of logins. With a single login the other
  // two are undefined at run time, so take out only as many as were named.
  return visitors as [Visitor, Visitor, Visitor]
}

// The role is checked before the second step, and both before the fresh code. Bora has given no
// code here and still gets MISSING_PERMISSIONS, not STAFF_SUDO_REQUIRED.
test('the console is closed to others, to accounts without a second step, and to roles without the right', async () => {
  const [deniz, pelin, bora] = await signInAll('deniz', 'pelin', 'bora')
  expect(await deniz!.call('GET', '/staff/approvals')).toMatchObject(refused('MISSING_PERMISSIONS'))
  expect(await pelin!.call('GET', '/staff/settings')).toMatchObject(refused('STAFF_MFA_REQUIRED'))
  expect((await bora!.call('GET', '/staff/settings')).status).toBe(200)
  expect(await save(bora!, 'feedback', { enabled: false })).toMatchObject(refused('MISSING_PERMISSIONS'))
})

test('a change asks for a fresh code, which serves for ten minutes', async () => {
  const asli = await signIn('asli')
  const change = () => save(asli, 'cinema', { maxCommunityMembers: 300 })
  expect(await change()).toMatchObject(refused('STAFF_SUDO_REQUIRED'))
  expect(await asli.call('POST', '/staff/sudo', { code: '000000' })).toMatchObject(refused('INVALID_MFA_CODE'))
  await giveCode(asli)
  expect((await change()).status).toBe(200)
  // Eleven minutes is just past the ten for which the code counted, so the same change that went
  // through a moment ago is refused again.
  await controls.setClock(new Date(Date.now() + 11 * 60_000))
  expect(await change()).toMatchObject(refused('STAFF_SUDO_REQUIRED'))
})

test('a banner and a switched-off feature reach everybody who has the application open', async () => {
  const [asli] = await withCodes('asli')
  const deniz = await signIn('deniz')
  const message = { tr: 'Bakım var.', en: 'Maintenance.' }
  // An enabled banner with an empty English text is refused before anything is stored.
  expect(
    (await save(asli, 'maintenanceBanner', { enabled: true, tone: 'warning', message: { tr: 'x', en: '' } })).body,
  ).toMatchObject({ message: 'Bant açıkken iki dilde de mesaj gerekli.' })
  await save(asli, 'maintenanceBanner', { enabled: true, tone: 'warning', message })
  // Saving replaces the whole value, so the other flags have to be sent along.
  await save(asli, 'features', { ...SETTING_DEFAULTS.features, boards: false })
  await deniz.settle()
  // Each update carries the complete configuration, so the last one, caused by the features, must
  // still contain the banner saved before it.
  expect(deniz.events('PLATFORM_CONFIG_UPDATE').at(-1)).toMatchObject({
    announcement: { tone: 'warning', message },
    features: { boards: false },
  })
  expect((await deniz.call('GET', '/config/public')).body).toMatchObject({ announcement: { message } })
})

test('loosening a safeguard needs a second person, who may not be the one it concerns', async () => {
  const [asli, kerem, sude] = await withCodes('asli', 'kerem', 'sude')
  // Sets the starting point: 17 applies at once, and going from 17 to 15 is then a loosening,
  // which is held.
  await save(asli, 'signupAge', { minAge: 17 })
  const { approval } = (await save(asli, 'signupAge', { minAge: 15 })).body as { approval: { id: string } }
  expect(approval).toMatchObject({
    action: 'SETTING_RELAX',
    targetId: 'signupAge',
    canApprove: false,
    wouldBeSolo: true,
  })

  const approve = (visitor: Visitor) => visitor.call('POST', `/staff/approvals/${approval.id}/approve`)
  // Asli asked for it herself and Kerem could decide, so she is turned away. Sude fails earlier,
  // for want of the right to decide.
  expect((await approve(asli)).body).toMatchObject({ details: { reason: 'SECOND_PERSON_REQUIRED' } })
  expect(await approve(sude)).toMatchObject(refused('MISSING_PERMISSIONS'))
  // Refused approvals leave the request open and the old age in force. Only Kerem's approval
  // carries the change out, and a second one meets a request that is no longer pending, hence 409.
  expect(sandbox.platform.world.staff.setting('signupAge')).toEqual({ minAge: 17 })
  expect((await approve(kerem)).status).toBe(204)
  expect(sandbox.platform.world.staff.setting('signupAge')).toEqual({ minAge: 15 })
  expect((await approve(kerem)).status).toBe(409)
})

test('if nobody else could decide, one person may, and the log says so; a request expires after three days', async () => {
  // Takes the right to decide from the others, which must leave Asli as the only one who has it;
  // otherwise canApprove would be false.
  for (const name of ['kerem', 'nil']) sandbox.platform.account(names.users[name]!).user.staffRole = 'ANALYST'
  const [asli] = await withCodes('asli')
  const relax = async () =>
    ((await save(asli, 'deviceVerification', { enabled: false })).body as { approval: { id: string } }).approval
  const first = await relax()
  expect(first).toMatchObject({ canApprove: true, wouldBeSolo: true })
  await asli.call('POST', `/staff/approvals/${first.id}/approve`, { note: 'Tek kişiyim' })
  const { audit, approvals } = sandbox.platform.world.staff
  expect(audit.find(({ action }) => action === 'APPROVAL_APPROVE')).toMatchObject({ details: { solo: true } })

  // Tightening needs no approval. Without this step the setting would already be off, and the
  // second request would loosen nothing and return no approval.
  await save(asli, 'deviceVerification', { enabled: true })
  const second = await relax()
  // 73 hours is one more than three days. Moving the clock is what makes pending requests expire,
  // without their change being carried out.
  await controls.setClock(new Date(Date.now() + 73 * 3_600_000))
  expect(approvals.get(second.id)?.status).toBe('EXPIRED')
  expect(sandbox.platform.world.staff.setting('deviceVerification')).toEqual({ enabled: true })
})

test('the log proves that nothing in it was changed, and finds what was', async () => {
  const [asli] = await withCodes('asli')
  for (const minAgeDays of [2, 3, 4]) await save(asli, 'discovery', { minAgeDays, minMembers: 3 })
  const { staff, world } = sandbox.platform
  expect(staff.verifyLog()).toEqual({ ok: true, checked: world.staff.audit.length })
  // Not the newest entry, so the check is also shown to name the changed entry itself and not the
  // end of the log. Its stored hash stays as it was and no longer fits the new details.
  const entry = world.staff.audit.at(-2)!
  entry.details = { ...entry.details, new: { minAgeDays: 30, minMembers: 3 } }
  expect(staff.verifyLog()).toMatchObject({ ok: false, brokenAt: entry.seq })
})

test('every default is a value that the platform itself would accept', () => {
  for (const key of Object.keys(SETTING_DEFAULTS) as SettingKey[]) {
    // Comparing the result with the input also catches a schema that accepts a default but alters
    // it. The key is passed along to name the setting that fails.
    expect(SettingRegistry[key].parse(SETTING_DEFAULTS[key]), key).toEqual(SETTING_DEFAULTS[key])
  }
})
