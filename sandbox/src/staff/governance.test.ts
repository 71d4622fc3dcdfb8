// @vitest-environment node

import type { Announcement, EmailPreview, EmailTemplates } from '@kelva/contract/staff/announcements'
import { ANNOUNCEMENT_SEGMENTS } from '@kelva/contract/staff/choices'
import type { AuditEntry, MaybeHeld, StaffPage, StaffTeam } from '@kelva/contract/staff/governance'
import { expect, test, vi } from 'vitest'
import { controls, names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'
import { SAMPLE_CODE } from '../world'

/**
 * Signs everybody in and confirms the code for each, which the staff requests below build on. The
 * result is typed as a pair even for a single login, so a test must not take more visitors out of
 * it than it named.
 */
async function withCodes(...logins: string[]) {
  const visitors = await signInAll(...logins)
  await Promise.all(visitors.map((visitor) => visitor.call('POST', '/staff/sudo', { code: SAMPLE_CODE })))
  return visitors as [Visitor, Visitor]
}

/**
 * Meant for answers that were held for approval. For a change that took effect at once there is no
 * approval, and the test would fail later, where its id is read.
 */
const heldBy = (answer: { body: unknown }) => (answer.body as MaybeHeld).approval!
const approve = (visitor: Visitor, { id }: { id: string }) => visitor.call('POST', `/staff/approvals/${id}/approve`)

const content = {
  title: { tr: 'Bakım bitti', en: 'Maintenance is over' },
  body: { tr: 'Her şey yerinde.', en: 'Everything is in its place.' },
  url: '/discover',
}

test('an announcement waits for a second person, then reaches everybody in their own language', async () => {
  const [kerem, asli] = await withCodes('kerem', 'asli')
  const [deniz, ece] = (await signInAll('deniz', 'ece')) as [Visitor, Visitor]
  // Has to come before the announcement is sent, because the assertions at the end expect Ece's
  // copy in English.
  await ece.call('PATCH', '/users/@me/settings', { locale: 'en' })
  const heard = (visitor: Visitor) => visitor.events('NOTIFICATION_CREATE').map(({ extra }) => extra)

  const send = (segment: string) =>
    kerem.call('POST', '/staff/announcements', { ...content, segment, reason: 'Duyuru' })
  const approval = heldBy(await send('all'))
  const latest = async () =>
    (await kerem.call<StaffPage<Announcement>>('GET', '/staff/announcements')).body.items.find(
      ({ id }) => id === approval.targetId,
    )!
  expect(await latest()).toMatchObject({ status: 'PENDING', delivered: 0, sentAt: null })
  expect((await approve(asli, approval)).status).toBe(204)
  // The approval answers before the delivery is finished, so the status is polled until it says
  // SENT, with the clock control called ahead of each look.
  await vi.waitUntil(async () => {
    await controls.setClock(null)
    return (await latest()).status === 'SENT'
  })
  // Comparing the two numbers alone would also pass with 0 and 0, so the audience must be above 20
  // as well.
  const { audience, delivered } = await latest()
  expect([delivered, audience > 20]).toEqual([audience, true])
  await Promise.all([deniz.settle(), ece.settle()])
  expect(heard(deniz)).toEqual([{ title: 'Bakım bitti', body: 'Her şey yerinde.', url: '/discover' }])
  expect(heard(ece)).toMatchObject([{ title: 'Maintenance is over' }])

  // The team tries its wording alone, without asking anybody.
  expect((await send('staff')).body).toMatchObject({ status: 'QUEUED', audience: 6 })
})

test('a withdrawn announcement reaches nobody, and each audience is counted correctly', async () => {
  const [kerem] = await withCodes('kerem')
  const answer = await kerem.call('POST', '/staff/announcements', { ...content, segment: 'owners', reason: 'Deneme' })
  await kerem.call('POST', `/staff/approvals/${heldBy(answer).id}/cancel`, { note: 'Yanlış kitle' })
  const { items } = (await kerem.call<StaffPage<Announcement>>('GET', '/staff/announcements')).body
  expect(items[0]).toMatchObject({ segment: 'owners', status: 'CANCELLED' })

  const counts = await Promise.all(
    ANNOUNCEMENT_SEGMENTS.map(async (segment) => {
      const { body } = await kerem.call<{ audience: number }>('GET', `/staff/announcements/audience?segment=${segment}`)
      return [segment, body.audience] as const
    }),
  )
  // The segments without a name here stay in `parts`. The two locales must add up to everybody,
  // which fails if a person is counted twice or left out, and a week's activity must be strictly
  // smaller than a month's.
  const { all, staff, owners, ...parts } = Object.fromEntries(counts)
  expect(staff).toBe(6)
  expect(owners).toBeLessThan(all!)
  expect(parts['locale-tr']! + parts['locale-en']!).toBe(all)
  expect(parts['active-7']).toBeLessThan(parts['active-30']!)
})

test('small roles change at once, high ones with a second person, and the last owner stays', async () => {
  const [asli, kerem] = await withCodes('asli', 'kerem')
  const { nil, deniz, sude } = names.users
  const setRole = (userId: string, role: string | null) =>
    asli.call('PUT', `/staff/team/${userId}`, { role, reason: 'Görev değişti' })
  const roles = async () => {
    const { members } = (await asli.call<StaffTeam>('GET', '/staff/team')).body
    return Object.fromEntries(members.map(({ user, role }) => [user.username, role]))
  }

  // The capital letter is deliberate: the later checks find the role under `deniz`. The empty body
  // means that nothing was held for a second person.
  expect(await asli.call('POST', '/staff/team', { username: 'Deniz', role: 'ANALYST', reason: 'Yeni' })).toMatchObject({
    status: 200,
    body: {},
  })
  await setRole(sude!, null)
  expect(await roles()).toMatchObject({ deniz: 'ANALYST' })
  expect(await roles()).not.toHaveProperty('sude')

  const toOwner = heldBy(await setRole(deniz!, 'OWNER'))
  // Asking again after a lost answer still needs only one decision.
  expect((await setRole(deniz!, 'OWNER')).status).toBe(409)
  // The role must not move while the request is waiting; it becomes OWNER after Kerem's approval.
  expect(await roles()).toMatchObject({ deniz: 'ANALYST' })
  await approve(kerem, toOwner)
  expect(await roles()).toMatchObject({ deniz: 'OWNER' })

  // Two requests that were each allowed when made must not leave the team without an owner.
  const away = heldBy(await setRole(deniz!, 'SUPPORT'))
  // Set directly, past the requests, so that Deniz is the last owner by the time the approval
  // arrives. It is refused with 409 and the request stays PENDING instead of being used up.
  sandbox.platform.account(names.users.asli!).user.staffRole = 'ADMIN'
  expect((await approve(kerem, away)).status).toBe(409)
  expect(sandbox.platform.world.staff.approvals.get(away.id)?.status).toBe('PENDING')

  // Kerem could approve above, yet may not set roles himself, whether by changing a member or by
  // adding one.
  const refusals = [
    await kerem.call('PUT', `/staff/team/${nil}`, { role: 'SUPPORT', reason: 'Deneme' }),
    await kerem.call('POST', '/staff/team', { username: 'deniz', role: 'SUPPORT', reason: 'Deneme' }),
  ]
  expect(refusals.map(({ status }) => status)).toEqual([403, 403])
})

test('a request for a higher role is void once the person has another one, and adding somebody takes nothing away', async () => {
  const [asli, kerem] = await withCodes('asli', 'kerem')
  const sude = names.users.sude!
  const setRole = (role: string | null) => asli.call('PUT', `/staff/team/${sude}`, { role, reason: 'Görev değişti' })
  const toAdmin = heldBy(await setRole('ADMIN'))
  // Taking the role away is immediate and changes what the waiting request was based on, so
  // approving it gives 409 and Sude stays without a role.
  await setRole(null)
  expect((await approve(kerem, toAdmin)).status).toBe(409)
  expect(sandbox.platform.account(sude).user.staffRole).toBeNull()

  // Nil is already a MODERATOR, so adding him as SUPPORT would lower his role. The answer is 409
  // and the role stays.
  const add = { username: 'nil', role: 'SUPPORT', reason: 'Yeni' }
  expect((await asli.call('POST', '/staff/team', add)).status).toBe(409)
  expect(sandbox.platform.account(names.users.nil!).user.staffRole).toBe('MODERATOR')
})

test('the log pages back in time, answers its filters, and writes down who checked it', async () => {
  const [asli] = await withCodes('asli')
  // Sixty entries are more than one page of 50, so the second read has something to return.
  for (let round = 0; round < 60; round++) sandbox.platform.staff.log(null, 'APPROVAL_EXPIRE')
  const read = async (query: string) => (await asli.call<StaffPage<AuditEntry>>('GET', `/staff/audit?${query}`)).body
  const first = await read('')
  const second = await read(`before=${first.next}`)
  const sequence = [...first.items, ...second.items].map(({ seq }) => seq)
  expect(first.items).toHaveLength(50)
  // Newest first, falling by exactly one across both pages: 120, 119, 118 and so on. An entry
  // repeated or skipped where the pages meet would break the row.
  expect(sequence).toEqual(sequence.map((_, place) => sequence[0]! - place))

  const sude = names.users.sude!
  expect((await read(`targetType=USER&targetId=${sude}`)).items).toMatchObject([
    { action: 'STAFF_ROLE_SET', targetLabel: 'Sude Acar', details: { old: null, new: 'SUPPORT' } },
  ])
  expect((await asli.call('GET', '/staff/audit?action=NOTHING')).status).toBe(400)

  expect((await asli.call('GET', '/staff/audit/verify')).body).toMatchObject({ ok: true })
  // Changes the second entry behind the log's back; the next check must name that very place.
  // Checks are logged too, so the newest AUDIT_VERIFY entry carries the name of Asli, who asked.
  await controls.alterAuditEntry(2)
  expect((await asli.call('GET', '/staff/audit/verify')).body).toMatchObject({ ok: false, brokenAt: 2 })
  expect((await read('action=AUDIT_VERIFY')).items[0]).toMatchObject({ actor: { username: 'asli' } })
})

test('every template renders in both languages with nothing left to fill in, and none lets a text become a tag', async () => {
  const [bora] = await withCodes('bora')
  const { templates, testAddress } = (await bora.call<EmailTemplates>('GET', '/staff/emails')).body
  expect(templates).toHaveLength(14)
  for (const { name } of templates) {
    const previews = await Promise.all(
      ['tr', 'en'].map(
        async (locale) => (await bora.call<EmailPreview>('GET', `/staff/emails/${name}/preview?locale=${locale}`)).body,
      ),
    )
    for (const { subject, html, text } of previews) {
      // Catches a placeholder that was not filled and a value that was missing; the second
      // argument names the template in the failure message.
      expect(`${subject}${html}${text}`, name).not.toMatch(/{{|undefined/)
      // Looks at the HTML alone, because the text version rightly keeps the brackets of the
      // sample.
      expect(html, name).not.toContain('<spam>')
    }
    // Equal subjects would mean that the locale was ignored or a subject was left untranslated.
    expect(previews[0]!.subject, name).not.toBe(previews[1]!.subject)
  }
  expect((await bora.call('POST', '/staff/emails/dm-digest/test', { locale: 'en' })).body).toEqual({ to: testAddress })
  expect(await controls.mails()).toMatchObject([{ to: 'bora@kelva.test', subject: 'You have 3 unread messages' }])
})
