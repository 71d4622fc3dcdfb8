import type { BoardCard, BoardDetail } from '@kelva/contract/boards'
import { expect, test } from 'vitest'
import { groupCards, moveCardLocally, resolveDrop } from './cardMoves'

/** Columns as `a: 1 2 3`, each card with a gap before the next, as the server keeps them. */
function board(columns: Record<string, string>): BoardDetail {
  const lists = Object.keys(columns).map((id) => ({ id, name: id, wipLimit: null }))
  const cards = Object.entries(columns).flatMap(([listId, ids]) =>
    ids.split(' ').flatMap((id, index) => (id ? [{ id, listId, position: 1024 * (index + 1) } as BoardCard] : [])),
  )
  return { lists, cards, labels: [], users: [] } as unknown as BoardDetail
}

const columnsOf = (detail: BoardDetail) =>
  Object.fromEntries([...groupCards(detail)].map(([id, cards]) => [id, cards.map((card) => card.id).join(' ')]))

test.each([
  ['the first over the third takes its place', '1', '3', { a: '2 3 1 4', b: '5', c: '' }],
  ['the third over the first takes its place', '3', '1', { a: '3 1 2 4', b: '5', c: '' }],
  ['on the free area of its own column it goes last', '2', 'col:a', { a: '1 3 4 2', b: '5', c: '' }],
  ['on a card of another column it goes before it', '1', '5', { a: '2 3 4', b: '1 5', c: '' }],
  ['on another column it goes last', '1', 'col:b', { a: '2 3 4', b: '5 1', c: '' }],
  ['an empty column takes it', '4', 'col:c', { a: '1 2 3', b: '5', c: '4' }],
  ['on itself it stays', '2', '2', null],
  ['the last one stays on the free area of its column', '4', 'col:a', null],
  ['on something that has gone it stays', '1', '99', null],
])('%s', (_, cardId, dropId, expected) => {
  const before = board({ a: '1 2 3 4', b: '5', c: '' })
  const move = resolveDrop(before, cardId, dropId)
  expect(move && columnsOf(moveCardLocally(before, cardId, move.listId, move.index))).toEqual(expected)
})

test('a card that others have archived meanwhile moves nothing, and one of a column that is gone is not shown', () => {
  const before = board({ a: '1' })
  expect(moveCardLocally(before, '9', 'a', 0)).toBe(before)
  expect(columnsOf({ ...before, cards: [...before.cards, { id: '7', listId: 'gone' } as BoardCard] })).toEqual({
    a: '1',
  })
})
