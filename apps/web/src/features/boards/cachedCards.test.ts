import { type BoardDetail, compareCardPosition } from '@kelva/contract/boards'
import { QueryClient } from '@tanstack/react-query'
import { beforeEach, expect, test } from 'vitest'
import { userOf } from '../../core/realtime/fixtures'
import { boardKeys } from './api'
import { dropCard, writeCard } from './cachedCards'
import { dueStatus } from './dueStatus'
import { boardCard, boardDetail, cardDetail } from './fixtures'

let cache: QueryClient
const board = () => cache.getQueryData<BoardDetail>(boardKeys.board('7'))!
const order = () =>
  board()
    .cards.toSorted(compareCardPosition)
    .map(({ id }) => id)

beforeEach(() => {
  cache = new QueryClient()
})

test('an archived card leaves its board at once and comes back to its place', () => {
  const cards = [
    boardCard({ position: 10 }),
    boardCard({ id: '2', position: 20 }),
    boardCard({ id: '3', position: 30 }),
  ]
  cache.setQueryData(boardKeys.board('7'), boardDetail({ cards, users: [userOf('8', { displayName: 'Ada' })] }))
  const card = cardDetail({ id: '2', position: 20, users: [userOf('8', { displayName: 'Ada Güneş' }), userOf('9')] })
  writeCard(cache, { ...card, archivedAt: '2027-01-01T00:00:00Z' })
  expect(order()).toEqual(['1', '3'])
  writeCard(cache, card)
  expect(order()).toEqual(['1', '2', '3'])
  expect(board().users).toEqual([userOf('8', { displayName: 'Ada' }), userOf('9')])
  expect(board().cards[2]).toEqual(boardCard({ id: '2', position: 20 }))
})

test('a change to a card does not make it jump on a board that has numbered its cards itself', () => {
  const answer = cardDetail({ id: '2', position: 2048 })
  writeCard(cache, answer)
  expect(cache.getQueryData(boardKeys.board('7'))).toBeUndefined()
  const cards = ['1', '2', '3'].map((id, position) => boardCard({ id, position }))
  cache.setQueryData(boardKeys.board('7'), boardDetail({ cards }))
  writeCard(cache, { ...answer, title: 'Yeni ad' })
  expect(order()).toEqual(['1', '2', '3'])
  writeCard(cache, { ...answer, position: 4096 })
  expect(order()).toEqual(['1', '3', '2'])
})

test('a read that began before a change neither undoes it nor brings a deleted card back', async () => {
  const old = cardDetail({ title: 'Eski' })
  cache.setQueryData(boardKeys.card('1'), old)
  cache.setQueryData(boardKeys.board('7'), boardDetail({ cards: [boardCard({ title: 'Eski' })] }))
  const answers: (() => void)[] = []
  const read = (queryKey: readonly unknown[], data: unknown) =>
    cache.fetchQuery({ queryKey, staleTime: 0, queryFn: () => new Promise((done) => answers.push(() => done(data))) })
  const reads = [
    read(boardKeys.card('1'), old).catch(() => {}),
    read(boardKeys.board('7'), boardDetail({ cards: [boardCard({ title: 'Eski' })] })),
  ]
  writeCard(cache, cardDetail({ title: 'Yeni' }))
  for (const answer of answers) answer()
  await Promise.all(reads)
  expect(cache.getQueryData(boardKeys.card('1'))).toMatchObject({ title: 'Yeni' })
  expect(board().cards).toMatchObject([{ title: 'Yeni' }])

  dropCard(cache, old)
  expect(cache.getQueryData(boardKeys.card('1'))).toBeUndefined()
  expect(board().cards).toEqual([])
})

test('a late answer takes nothing off the screen that somebody else has added since', async () => {
  const comment = { id: '20', authorId: '8', content: 'Bende', createdAt: '2027-01-01T00:00:00Z' }
  const now = cardDetail({ commentList: [comment], assigneeIds: ['8', '9'] })
  cache.setQueryData(boardKeys.card('1'), now)
  await writeCard(cache, cardDetail({ assigneeIds: ['9'] }))
  expect(cache.getQueryData(boardKeys.card('1'))).toEqual(now)
  expect(cache.getQueryState(boardKeys.card('1'))?.isInvalidated).toBe(true)
})

test('cards with the same place are ordered by identifier as text, as on the server', () => {
  expect([boardCard({ id: '9' }), boardCard({ id: '10' })].sort(compareCardPosition).map(({ id }) => id)).toEqual([
    '10',
    '9',
  ])
})

const NOW = Date.parse('2027-01-05T12:00:00Z')
test.each([
  ['ticked, but without a date', { dueAt: null, dueDone: true }, 'none'],
  ['ticked after its time', { dueAt: '2027-01-01T12:00:00Z', dueDone: true }, 'done'],
  ['a moment ago', { dueAt: '2027-01-05T11:59:59.999Z' }, 'overdue'],
  ['now', { dueAt: '2027-01-05T12:00:00Z' }, 'soon'],
  ['in a little less than a day', { dueAt: '2027-01-06T11:59:59.999Z' }, 'soon'],
  ['in a day', { dueAt: '2027-01-06T12:00:00Z' }, 'later'],
])('a card that is due %s', (_, fields, status) => {
  expect(dueStatus(boardCard(fields), NOW)).toBe(status)
})
