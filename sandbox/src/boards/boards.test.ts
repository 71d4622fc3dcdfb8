// @vitest-environment node

import {
  type BoardDetail,
  type BoardSummary,
  type CardDetail,
  compareCardPosition,
  type MyCardsPage,
} from '@kelva/contract/boards'
import type { UserNotification } from '@kelva/contract/records'
import { expect, test } from 'vitest'
import { controls, names, north, signIn } from '../testPlatform'
import type { Visitor } from '../visitor'

/**
 * Finds the board through the list that this visitor gets, so undefined means that the visitor is
 * not shown it. Each call loads the board again, which the tests rely on to see the effect of a
 * change.
 */
async function boardNamed(visitor: Visitor, name: string) {
  const { body } = await visitor.call<BoardSummary[]>('GET', `/communities/${north().id}/boards`)
  const id = body.find((board) => board.name === name)?.id
  return id ? (await visitor.call<BoardDetail>('GET', `/boards/${id}`)).body : undefined
}
/**
 * The detail of a board brings its cards unsorted and for all columns together, so one column has
 * to be picked by its index and sorted here.
 */
const order = (detail: BoardDetail, column: number) =>
  detail.cards.filter((card) => card.listId === detail.lists[column]!.id).sort(compareCardPosition)

test('cards stay where they are put, also after the room between them is used up', async () => {
  const deniz = await signIn('deniz')
  const { board, lists, ...detail } = (await boardNamed(deniz, 'Bahar Turnuvası'))!
  // The test needs at least three cards in the first column, since rest[0] is moved as well.
  const [first, second, ...rest] = order({ board, lists, ...detail }, 0)
  // There has to be room at the start, or the loop would not show that it gets used up.
  expect(second!.position - first!.position).toBeGreaterThan(1)
  // Each of the two is put between the first card and the other one, again and again.
  for (let i = 0; i < 41; i++) {
    // Even rounds move the third card and odd rounds the second, each time to index 1. The last
    // round is i = 40, an even one, so the third card ends up ahead of the second.
    const card = i % 2 ? second! : rest[0]!
    await deniz.call('POST', `/boards/${board.id}/cards/${card.id}/move`, { listId: lists[0]!.id, index: 1 })
  }
  const after = (await boardNamed(deniz, 'Bahar Turnuvası'))!
  const [third, ...others] = rest
  expect(order(after, 0).map(({ id }) => id)).toEqual([first, third, second, ...others].map((card) => card!.id))
  // An index far beyond the end stands for the last place of the column.
  const last = { listId: lists[1]!.id, index: 10_000 }
  await deniz.call('POST', `/boards/${board.id}/cards/${first!.id}/move`, last)
  expect(order((await boardNamed(deniz, 'Bahar Turnuvası'))!, 1).at(-1)?.id).toBe(first!.id)
})

test('people who lose access to a board are told; assignees may still change their own cards', async () => {
  const [deniz, ece] = await Promise.all([signIn('deniz'), signIn('ece')])
  const { board, cards, lists } = (await boardNamed(ece, 'Bahar Turnuvası'))!
  expect(await boardNamed(ece, 'Ekip içi')).toBeUndefined()

  // With nobody but managers allowed to edit, Ece is left with what takePart gives her.
  await deniz.call('PATCH', `/boards/${board.id}`, { editAll: false, editRoleIds: [] })
  const own = cards.find((card) => card.assigneeIds.includes(names.users.ece!))!
  // A card that is not Ece's, to show that her rights as an assignee end with her own cards.
  const foreign = cards.find((card) => !card.assigneeIds.includes(names.users.ece!))!
  const status = async (method: string, path: string, body?: unknown) =>
    (await ece.call(method, `/boards/${board.id}/cards/${path}`, body)).status
  // Ticking off and moving one's own card and commenting on any card are allowed. Changing the
  // title, touching another's date and archiving need the right to edit, even on one's own card.
  expect([
    await status('PATCH', own.id, { dueDone: true }),
    await status('POST', `${own.id}/move`, { listId: lists[2]!.id, index: 0 }),
    await status('POST', `${foreign.id}/comments`, { content: 'Güzel.' }),
    await status('PATCH', own.id, { title: 'Benim' }),
    await status('PATCH', foreign.id, { dueDone: true }),
    await status('POST', `${own.id}/archive`),
  ]).toEqual([200, 200, 200, 403, 403, 403])

  // Events of the requests above have to arrive before they are counted, or they would be taken
  // for later ones.
  await ece.settle()
  const told = ece.events('BOARD_UPDATE').length
  await deniz.call('PATCH', `/boards/${board.id}`, { viewAll: false, viewRoleIds: [] })
  await ece.settle()
  await deniz.settle()
  // Ece no longer sees the board, yet hears of this change, as her client has to drop it.
  expect(ece.events('BOARD_UPDATE')).toHaveLength(told + 1)
  expect(deniz.events('BOARD_UPDATE').at(-1)).toEqual({ communityId: north().id, boardId: board.id })
  // A board that is out of sight answers 404 and not 403, so the answer does not reveal that the
  // card exists.
  expect(await status('GET', own.id)).toBe(404)

  await deniz.call('PATCH', `/boards/${board.id}`, { viewAll: true })
  await deniz.call('DELETE', `/communities/${north().id}/members/${names.users.ece}`)
  await ece.settle()
  // Three events since the count was taken: the board was hidden, shown again, and lost with the
  // membership.
  expect(ece.events('BOARD_UPDATE')).toHaveLength(told + 3)
  expect(
    (await ece.call<MyCardsPage>('GET', '/boards/@me/cards')).body.cards.map((card) => card.boardId),
  ).not.toContain(board.id)
})

test('assignees are notified of their card, of comments, and of its date, a day before and when it comes', async () => {
  const [deniz, ece] = await Promise.all([signIn('deniz'), signIn('ece')])
  const { board, lists } = (await boardNamed(deniz, 'Bahar Turnuvası'))!
  const { body: card } = await deniz.call<CardDetail>('POST', `/boards/${board.id}/cards`, {
    listId: lists[0]!.id,
    title: ' Kupa ',
  })
  const path = `/boards/${board.id}/cards/${card.id}`
  // Thirty days ahead is well outside the last day, so assigning the card sets off no reminder
  // yet.
  const dueAt = new Date(Date.now() + 30 * 86_400_000)
  await deniz.call('PATCH', path, { assigneeIds: [names.users.deniz, names.users.ece], dueAt: dueAt.toISOString() })
  await deniz.call('POST', `${path}/comments`, { content: 'Kupayı kim alıyor?' })
  // The clock stops an hour before the date and again a second after it. A single jump past the
  // date would bring only the overdue notice.
  await controls.setClock(new Date(dueAt.getTime() - 3_600_000))
  await controls.setClock(new Date(dueAt.getTime() + 1000))
  await ece.settle()
  const news: UserNotification[] = ece.events('NOTIFICATION_CREATE')
  // Moving the clock by a month can make other cards due too, so only news of this card is
  // compared.
  const about = news.filter(({ extra }) => extra.cardId === card.id)
  expect(about.map(({ type, extra }) => [type, extra.phase])).toEqual([
    ['BOARD_ASSIGNED', undefined],
    ['BOARD_COMMENT', undefined],
    ['BOARD_DUE', 'soon'],
    ['BOARD_DUE', 'overdue'],
  ])
  // The title was sent with spaces around it and comes back trimmed.
  expect(about[0]?.extra).toEqual({ boardId: board.id, boardName: board.name, cardId: card.id, cardTitle: 'Kupa' })
})

test('one’s own cards come page by page, by date, those without one last', async () => {
  const deniz = await signIn('deniz')
  const all = (await deniz.call<MyCardsPage>('GET', '/boards/@me/cards')).body.cards
  const paged: string[] = []
  // An empty cursor adds nothing to the first query. Later rounds pass on nextCursor until there
  // is none.
  let cursor: string | null | undefined = ''
  do {
    const query: string = cursor && `&cursor=${cursor}`
    const { body } = await deniz.call<MyCardsPage>('GET', `/boards/@me/cards?limit=1${query}`)
    paged.push(...body.cards.map(({ id }) => id))
    cursor = body.nextCursor
  } while (cursor)
  // With one card on a page, any card skipped or repeated at a page border would show here.
  expect(paged).toEqual(all.map(({ id }) => id))
  expect(all.length).toBeGreaterThan(2)
  // Cards without a date count as infinitely late, which puts them at the end of the expected
  // order.
  const dates = all.map(({ dueAt }) => (dueAt ? Date.parse(dueAt) : Number.POSITIVE_INFINITY))
  expect(dates).toEqual(dates.toSorted((a, b) => a - b))
  const { body } = await deniz.call<MyCardsPage>('GET', '/boards/@me/cards?done=1')
  expect(body.cards.filter(({ dueDone }) => dueDone)).not.toEqual([])
  expect(all.some(({ dueDone }) => dueDone)).toBe(false)
})
