import type { BoardCard } from '@kelva/contract/boards'
import { WEEK_MS } from '@kelva/contract/durations'
import { expect, test } from 'vitest'
import { type CardFilter, cardMatchesFilter, EMPTY_CARD_FILTER } from './cardFilter'

const NOW = Date.parse('2026-03-10T12:00:00Z')
const due = (ms: number, dueDone = false) => ({ dueAt: new Date(NOW + ms).toISOString(), dueDone })

test.each<[string, Partial<BoardCard>, Partial<CardFilter>, boolean]>([
  ['no date, asked for without', { dueAt: null }, { due: 'none' }, true],
  ['done with a date, asked for without', due(0, true), { due: 'none' }, false],
  ['a minute ago, asked for overdue', due(-60_000), { due: 'overdue' }, true],
  ['a minute ago, asked for this week', due(-60_000), { due: 'week' }, false],
  ['in exactly a week', due(WEEK_MS), { due: 'week' }, true],
  ['a minute after that', due(WEEK_MS + 60_000), { due: 'week' }, false],
  ['done, asked for this week', due(1000, true), { due: 'week' }, false],
  ['capitals of both languages', { title: 'İlk ışık şöleni' }, { q: '  IŞIK ŞÖ' }, true],
  ['only blanks', { title: 'x' }, { q: '   ' }, true],
  ['mine and of somebody else at once', { assigneeIds: ['1'] }, { mine: true, assignee: '2' }, false],
  ['mine and of somebody else, both on it', { assigneeIds: ['1', '2'] }, { mine: true, assignee: '2' }, true],
])('%s', (_, card, filter, matches) => {
  const full = {
    title: '',
    assigneeIds: [],
    labelIds: [],
    dueAt: null,
    dueDone: false,
    ...card,
  } as unknown as BoardCard
  expect(cardMatchesFilter(full, { ...EMPTY_CARD_FILTER, ...filter }, '1', NOW)).toBe(matches)
})
