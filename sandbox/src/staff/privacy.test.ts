// @vitest-environment node

import { DAY_MS } from '@kelva/contract/durations'
import type { LegalHolds, PrivacyRequestPage } from '@kelva/contract/staff/privacy'
import { expect, test } from 'vitest'
import { controls, names, sandbox, signInStaff } from '../testPlatform'
import type { Visitor } from '../visitor'

/**
 * Follows privacy requests from entry to closing and reopening, and legal holds from an account
 * kept past its deletion date to its release. The first test reaches the deadline by dating a
 * request back, the second by moving the sandbox's clock with inDays. Answers come from the staff
 * endpoints, while the log and the accounts are read from the sandbox's world.
 */
const inDays = (days: number) => controls.setClock(new Date(Date.now() + days * DAY_MS))

test('an answer is due thirty days after a request came, and only its length is logged', async () => {
  const [sude] = await signInStaff('sude')
  const list = async (filter: string) =>
    (await sude.call<PrivacyRequestPage>('GET', `/staff/privacy/requests?filter=${filter}`)).body
  // Taken before anything is added, so the later check does not depend on how many requests the
  // world starts with.
  const { counts } = await list('all')
  // Received 31 days ago with 30 days to answer, so the request is overdue by a day as soon as it
  // is entered.
  const given = {
    kind: 'ACCESS',
    channel: 'email',
    requesterName: 'Ada',
    requesterEmail: 'Ada@Posta.example',
    receivedAt: new Date(Date.now() - 31 * DAY_MS).toISOString(),
  }
  // An unknown username must leave nothing behind; otherwise the counts below would rise by two.
  expect((await sude.call('POST', '/staff/privacy/requests', { ...given, username: 'nobody' })).body).toMatchObject({
    code: 'UNKNOWN_USER',
  })
  await sude.call('POST', '/staff/privacy/requests', given)
  const overdue = await list('overdue')
  expect(overdue.counts).toEqual({ open: counts.open + 1, overdue: counts.overdue + 1 })
  const [request] = overdue.items
  // The address was sent with capitals and comes back in small letters.
  expect(request).toMatchObject({ requesterEmail: 'ada@posta.example', status: 'OPEN' })

  const change = (body: object) => sude.call('PATCH', `/staff/privacy/requests/${request!.id}`, body)
  expect((await change({})).body).toMatchObject({ message: 'Değişiklik yok.' })
  await change({ resolution: 'Gizli yanıt' })
  // Searches the whole log as text, so the answer would be found in whatever field it had slipped
  // into.
  expect(JSON.stringify(sandbox.platform.world.staff.audit)).not.toContain('Gizli yanıt')
  await change({ status: 'DONE' })
  expect((await list('closed')).items[0]).toMatchObject({ id: request!.id, closedAt: expect.any(String) })
  // Reopening has to clear closedAt, or the request would still count as closed.
  await change({ status: 'OPEN' })
  expect((await list('open')).items[0]).toMatchObject({ id: request!.id, closedAt: null })
})

test('an account that asked to be deleted is erased after thirty days, unless a legal hold keeps it', async () => {
  const { world } = sandbox.platform
  const account = (name: string) => world.accounts.get(names.users[name]!)!
  account('emre').deletionScheduledAt = world.iso()
  let [asli, kerem, sude] = await signInStaff('asli', 'kerem', 'sude')
  const holds = async () => (await sude.call<LegalHolds>('GET', '/staff/privacy/holds')).body
  // A deletion is scheduled for derya as for emre, so the hold is what sets the two apart.
  const hold = (await holds()).active.find(({ user }) => user.username === 'derya')!
  expect(hold).toMatchObject({ deletionScheduledAt: expect.any(String), pendingApproval: null })

  await inDays(31)
  // The record stays in the world under its identifier after the erasure, with its display name
  // replaced.
  expect(account('emre')).toMatchObject({ erasedAt: expect.any(String), user: { displayName: 'Silinmiş kullanıcı' } })
  expect(world.communitiesOf(names.users.emre!)).toEqual([])
  expect(account('derya')).toMatchObject({ erasedAt: null, user: { username: 'derya' } })

  ;[asli, kerem, sude] = await signInStaff('asli', 'kerem', 'sude')
  const release = (visitor: Visitor) =>
    visitor.call('POST', `/staff/privacy/holds/${hold.id}/release`, { reason: 'Dava bitti.' })
  expect((await release(sude)).body).toMatchObject({ code: 'MISSING_PERMISSIONS' })
  const { approval } = (await release(asli)).body as { approval: { id: string } }
  // A second request while the first one waits is a conflict.
  expect((await release(asli)).status).toBe(409)
  expect((await holds()).active[0]).toMatchObject({ id: hold.id, pendingApproval: { id: approval.id } })
  await kerem.call('POST', `/staff/approvals/${approval.id}/approve`)
  // The release is put down to asli, who asked for it, and not to kerem, who approved it.
  expect((await holds()).released[0]).toMatchObject({ id: hold.id, releasedBy: { username: 'asli' } })
  await inDays(32)
  // With the hold gone, the deletion scheduled long before goes ahead.
  expect(account('derya').erasedAt).not.toBeNull()
})
