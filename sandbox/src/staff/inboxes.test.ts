// @vitest-environment node

import type { FeedbackItem, HelpVoteTally } from '@kelva/contract/staff/inboxes'
import { expect, test } from 'vitest'
import { names, sandbox, signInAll } from '../testPlatform'
import type { Visitor } from '../visitor'

/**
 * Plays the staff inboxes through from both ends: a member sends feedback, the staff read it,
 * change its state and find it logged, and contact messages and help votes are read in the same
 * way. The order of calls matters, because the tests compare a list filtered by NEW before and
 * after a change. `Page` is the form of the paged answers, and its `next` goes back as `before` to
 * get the following page.
 */
interface Page<Item> {
  items: Item[]
  next: string | null
}

test('what people send reaches the staff with its sender and page, and the staff set its state', async () => {
  const [ece, sude, bora] = (await signInAll('ece', 'sude', 'bora')) as [Visitor, Visitor, Visitor]
  const send = (message: string, more = {}) => ece.call('POST', '/feedback', { kind: 'IDEA', message, ...more })
  expect((await send('Selam çıkartması olsun', { context: { route: '/home', viewport: '390x844' } })).status).toBe(204)
  expect((await send('Az')).status).toBe(400)
  // An attachment that is not the sender's own is answered as not found.
  expect((await send('Başkasının resmiyle', { attachmentId: '1' })).status).toBe(404)

  expect((await bora.call('GET', '/staff/feedback')).status).toBe(403)
  // With one item to a page, the newest feedback fills the first page alone, and the second has to
  // come through the cursor.
  const read = async (query: string) =>
    (await sude.call<Page<FeedbackItem>>('GET', `/staff/feedback?limit=1&status=NEW${query}`)).body
  const { items, next } = await read('')
  const item = {
    message: 'Selam çıkartması olsun',
    context: { route: '/home', viewport: '390x844' },
    user: { id: names.users.ece },
    attachment: null,
  }
  expect(items).toMatchObject([item])
  // `attachment: {}` matches any object but not null, so this asks that the older item has an
  // attachment.
  expect((await read(`&before=${next}`)).items).toMatchObject([{ user: { username: 'elif' }, attachment: {} }])

  const answer = await sude.call('PATCH', `/staff/feedback/${items[0]!.id}`, { status: 'RESOLVED' })
  expect(answer.body).toMatchObject({ ...item, status: 'RESOLVED' })
  // Once resolved, the item no longer fits the NEW filter.
  expect((await read('')).items).not.toMatchObject([item])
  expect(sandbox.platform.world.staff.audit.at(-1)).toMatchObject({
    action: 'FEEDBACK_UPDATE',
    details: { old: 'NEW', new: 'RESOLVED' },
  })
})

test('a contact message remembers who looked after it, and votes are counted for the asked days only', async () => {
  const [sude] = (await signInAll('sude')) as [Visitor]
  const read = () => sude.call<Page<{ id: string }>>('GET', '/staff/contact?status=NEW')
  const [message] = (await read()).body.items
  await sude.call('PATCH', `/staff/contact/${message!.id}`, { status: 'IN_PROGRESS' })
  expect((await read()).body.items.map(({ id }) => id)).not.toContain(message!.id)
  const { body } = await sude.call<Page<object>>('GET', '/staff/contact')
  expect(body.items[0]).toMatchObject({ id: message!.id, handledBy: { username: 'sude' } })

  const votes = async (days: number) =>
    (await sude.call<{ items: HelpVoteTally[] }>('GET', `/staff/help-votes?days=${days}`)).body.items[0]!
  const [week, quarter] = [await votes(7), await votes(90)]
  // Ninety days hold twelve full weeks (12 × 7 = 84), and twelve times the week's votes are
  // expected. `toEqual` also asks that everything else in the tally is the same.
  expect(quarter).toEqual({ ...week, yes: week.yes * 12, no: week.no * 12 })
})
