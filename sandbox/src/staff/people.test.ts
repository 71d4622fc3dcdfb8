// @vitest-environment node

import type { StaffNote, StaffUserDetail, StaffUserRow } from '@kelva/contract/staff/accounts'
import type { ApprovalRequest, StaffPage } from '@kelva/contract/staff/governance'
import { expect, test } from 'vitest'
import { controls, names, sandbox, signIn, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE, SAMPLE_PASSWORD } from '../world'

/**
 * Sends requests as signed-in staff and users to the sandbox and checks what staff may see of
 * accounts and do to them. A test usually signs its visitors in, calls an endpoint under userPath,
 * and then compares the answer, the detail from detailOf or the sandbox's own world. Tests of the
 * actions on accounts go through withCodes first, which also sends the sudo code, while those on
 * reports about colleagues and on notes sign in without it. Some tests change the stored account
 * directly to set up a case.
 */
const reason = 'Destek talebi 4711'
const id = (name: string) => names.users[name]!
const userPath = (name: string, action = '') => `/staff/users/${id(name)}${action}`
/**
 * Meant for toMatchObject, so the message in the body may be anything while status and code must
 * fit.
 */
const refused = (code: string) => ({ status: 403, body: { code } })
const giveCode = (visitor: Visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })
const detailOf = async (visitor: Visitor, name: string) =>
  (await visitor.call<StaffUserDetail>('GET', userPath(name))).body

/**
 * The cast promises three visitors however many logins are given, so taking more than were named
 * yields undefined without a type error.
 */
async function withCodes(...logins: string[]) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map(giveCode))
  return visitors as [Visitor, Visitor, Visitor]
}

test('people are found by part of a name, or by the whole of an address or identifier', async () => {
  const sude = await signIn('sude')
  const find = async (query: string) => {
    const { body } = await sude.call<StaffPage<StaffUserRow>>('GET', `/staff/users?${query}`)
    return { found: body.items.map(({ user }) => user.username), next: body.next }
  }
  // A handle with its at-sign, a name in small letters, an address in mixed case and an identifier
  // must each find ada and nobody else. Encoding keeps the at-sign and the Turkish letters intact
  // in the query.
  for (const text of ['@ada', 'güneş', 'ADA@kelva.test', id('ada')]) {
    expect((await find(`q=${encodeURIComponent(text)}`)).found, text).toEqual(['ada'])
  }
  // Part of an address finds nothing, so a search cannot be used to work out an address piece by
  // piece.
  expect((await find('q=ada%40kelva')).found).toEqual([])
  expect((await find('filter=suspended')).found).toEqual(['tolga'])
  // Six people are on the team, so a limit of 4 gives pages of four and two. The cursor from next
  // goes back as before, and null marks the last page. Sorting leaves the order within the pages
  // out of the check.
  const first = await find('filter=staff&limit=4')
  const second = await find(`filter=staff&limit=4&before=${first.next}`)
  expect([...first.found, ...second.found].sort()).toEqual(['asli', 'bora', 'kerem', 'nil', 'pelin', 'sude'])
  expect(second.next).toBeNull()
})

test('an address is shown only for a reason, and only owners may act on colleagues', async () => {
  const [asli, sude] = await withCodes('asli', 'sude')
  expect((await detailOf(sude, 'ece')).emailMasked).toBe('e•••@kelva.test')
  const reveal = (visitor: Visitor, name: string) => visitor.call('POST', userPath(name, '/email'), { reason })
  expect((await reveal(sude, 'ece')).body).toEqual({ email: 'ece@kelva.test' })
  // Reads the newest log entry, so this has to stand before the next request that could add one.
  expect(sandbox.platform.world.staff.audit.at(-1)).toMatchObject({ action: 'USER_EMAIL_VIEW', reason })
  // Both sude and nil are on the team, which is refused to anybody but an owner. As an owner asli
  // gets past that rule, but not past the one about one's own account.
  expect(await reveal(sude, 'nil')).toMatchObject(refused('HIERARCHY'))
  expect((await reveal(asli, 'nil')).status).toBe(200)
  expect(await reveal(asli, 'asli')).toMatchObject(refused('FORBIDDEN'))
})

test('signing somebody out ends every device, and badges show on the profile', async () => {
  const [asli] = await withCodes('asli')
  const [ece, deniz] = await signInAll('ece', 'deniz')
  // The count is taken before the revocation, because the answer must name exactly as many
  // sessions as were active until then.
  const { sessions } = await detailOf(asli, 'ece')
  const { body } = await asli.call('POST', userPath('ece', '/sessions/revoke'), { reason })
  expect(body).toEqual({ revoked: sessions.active })
  // The visitor from before the revocation gets 401, which shows that the session itself has ended
  // and not just the count.
  expect((await ece!.call('GET', '/users/@me')).status).toBe(401)

  // Badges are sent as CREATOR, VERIFIED and come back as VERIFIED, CREATOR. Arrays are compared
  // in order, so the profile must use an order of its own and not that of the request.
  await asli.call('PUT', userPath('deniz', '/badges'), { badges: ['CREATOR', 'VERIFIED'], reason })
  const profile = await deniz!.call('GET', `/users/${id('deniz')}/profile`)
  expect(profile.body).toMatchObject({ badges: ['VERIFIED', 'CREATOR'] })
})

test('a date of birth is corrected once, opens a blocked account, and stays out of the log', async () => {
  const [sude] = await withCodes('sude')
  const year = new Date().getFullYear()
  // The year is counted back from the current one and the month is January, so the age is reached
  // whatever month the test runs in.
  const correct = (age: number) =>
    sude.call('POST', userPath('ece', '/birth-date'), { dateOfBirth: { year: year - age, month: 1 }, reason })
  const ece = sandbox.platform.account(id('ece'))
  // Sets the block on the stored account directly, so that the first correction has one to lift.
  ece.ageBlock = { deleteAt: new Date().toISOString() }
  expect((await correct(16)).status).toBe(204)
  expect(await detailOf(sude, 'ece')).toMatchObject({ ageBlock: null, minor: true })
  expect(ece.settings.privacy.minor).toBe(true)
  // The second correction is a conflict although 30 would be a valid age: what counts is that one
  // was already made.
  expect((await correct(30)).status).toBe(409)
  const entry = sandbox.platform.world.staff.audit.findLast(({ action }) => action === 'USER_BIRTH_DATE_CORRECT')
  // An exact comparison, so a year or month of birth anywhere in the details would fail the test.
  expect(entry?.details).toEqual({ old: { blocked: true, minor: false }, new: { blocked: false, minor: true } })
})

test('a suspension for good is carried out days later, but not on somebody who has joined the team meanwhile', async () => {
  const [nil, kerem] = await withCodes('nil', 'kerem')
  const ask = async (name: string) => {
    const answer = await nil.call<{ approval: ApprovalRequest }>('POST', userPath(name, '/suspend'), {
      duration: 'permanent',
      reason,
    })
    return answer.body.approval
  }
  const [first, second] = [await ask('ece'), await ask('deniz')]
  // Asking changes nothing yet: the account stays active and merely shows the waiting approval.
  expect(await detailOf(nil, 'ece')).toMatchObject({ state: 'active', pendingApproval: { id: first.id } })

  await controls.setClock(new Date(Date.now() + 2 * 86_400_000))
  const [later] = await withCodes('kerem')
  // Uses the visitor who signed in and gave the code after the clock moved on, not the kerem from
  // the start of the test.
  const approve = (approval: ApprovalRequest) => later.call('POST', `/staff/approvals/${approval.id}/approve`)
  expect((await approve(first)).status).toBe(204)
  expect(await detailOf(later, 'ece')).toMatchObject({
    state: 'suspended',
    suspendedUntil: null,
    pendingApproval: null,
  })
  // The body decides whose login this is, so kerem's visitor can try it for ece.
  const logIn = await kerem.call('POST', '/auth/login', { login: 'ece', password: SAMPLE_PASSWORD, platform: 'web' })
  expect(logIn).toMatchObject({ status: 403, body: { code: 'ACCOUNT_SUSPENDED', details: { reason } } })

  // The role changes after the request and before its approval, so the refusal below proves that
  // the target is checked again at approval.
  sandbox.platform.account(id('deniz')).user.staffRole = 'SUPPORT'
  expect(await approve(second)).toMatchObject(refused('HIERARCHY'))
  // A refused approval is not used up; it stays PENDING.
  expect(sandbox.platform.world.staff.approvals.get(second.id)?.status).toBe('PENDING')
})

test('nobody on the team sees reports about themselves', async () => {
  const [ece, nil, kerem] = await signInAll('ece', 'nil', 'kerem')
  await ece!.call('POST', '/reports', { targetType: 'USER', targetId: id('nil'), reason: 'HARASSMENT' })
  // The same account is read by two viewers: kerem sees the one open report, while nil gets zeros
  // and no error that would hint at it.
  expect((await detailOf(kerem!, 'nil')).reportsAbout).toEqual({ total: 1, open: 1 })
  expect((await detailOf(nil!, 'nil')).reportsAbout).toEqual({ total: 0, open: 0 })
})

test('notes are read by the team and taken back by their writers or those who lead it', async () => {
  const [sude, nil, asli] = (await signInAll('sude', 'nil', 'asli')) as [Visitor, Visitor, Visitor]
  const subject = { targetType: 'USER', targetId: id('ece') }
  const read = async (visitor: Visitor) => {
    const query = new URLSearchParams(subject)
    return (await visitor.call<{ items: StaffNote[] }>('GET', `/staff/notes?${query}`)).body.items
  }
  expect((await sude.call('POST', '/staff/notes', { ...subject, body: '   ' })).body).toMatchObject({
    message: 'Not boş olamaz.',
  })
  // Written one after the other, not in parallel, so that it is certain which note is the newest.
  for (const body of ['  Uyarıldı  ', 'Hesabı çalınmıştı'])
    await sude.call('POST', '/staff/notes', { ...subject, body })
  const [newest, oldest] = await read(nil)
  // The list starts with the newest note, and the spaces around the other text are gone. As nil
  // wrote neither, canDelete is false.
  expect([newest, oldest]).toMatchObject([
    { body: 'Hesabı çalınmıştı', canDelete: false },
    { body: 'Uyarıldı', author: { username: 'sude' } },
  ])
  const remove = (visitor: Visitor, note = newest!) => visitor.call('DELETE', `/staff/notes/${note.id}`)
  expect((await remove(nil)).status).toBe(403)
  // Here sude removes a note of their own, and asli removes one that sude wrote.
  expect([(await remove(sude)).status, (await remove(asli, oldest)).status]).toEqual([204, 204])
  expect(await read(nil)).toEqual([])
})
