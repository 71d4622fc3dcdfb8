import { QueryClient, QueryClientProvider } from '@tanstack/react-query'
import { renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { handleDispatch } from '../../core/gateway/gateway'
import { readyOf } from '../../core/realtime/fixtures'
import { boardKeys } from './api'
import { useBoardLiveUpdates, useMyTasksLiveUpdates } from './realtime'

let cache: QueryClient
let asked: string[]

beforeEach(() => {
  vi.useFakeTimers()
  cache = new QueryClient()
  asked = []
  vi.spyOn(cache, 'invalidateQueries').mockImplementation(async ({ queryKey, refetchType } = {}) => {
    if (refetchType !== 'none') asked.push(queryKey!.join(' '))
  })
})
afterEach(() => vi.useRealTimers())

const show = (hook: () => void) =>
  renderHook(hook, {
    wrapper: ({ children }) => <QueryClientProvider client={cache}>{children}</QueryClientProvider>,
  })
const change = (boardId: string, cardId?: string, communityId = '5') =>
  handleDispatch('BOARD_UPDATE', { communityId, boardId, cardId })
const wait = (ms: number) => vi.advanceTimersByTime(ms)

test('a burst of changes causes one read, for each board separately, and none after the screen is closed', () => {
  const { unmount } = show(() => useBoardLiveUpdates('5'))
  change('7', '1')
  wait(200)
  change('7', '2')
  change('8')
  change('9', '3', '6')
  wait(249)
  expect(asked).toEqual([])
  wait(1)
  expect(asked).toEqual([
    'boards 5',
    'board 7',
    'board-archive 7',
    'board-card 2',
    'boards 5',
    'board 8',
    'board-archive 8',
  ])

  asked = []
  change('7')
  unmount()
  wait(1000)
  expect(asked).toEqual([])
})

test('people who edit without a pause are still seen, and a new session asks for what was missed', () => {
  show(() => useBoardLiveUpdates('5'))
  for (let i = 0; i < 20; i++) {
    change('7')
    wait(200)
  }
  expect(asked.filter((key) => key === 'board 7')).toHaveLength(1)
  wait(1000)
  asked = []
  handleDispatch('READY', readyOf())
  expect(asked).toEqual(['boards 5', 'board', 'board-archive', 'board-card'])
})

test('one’s own tasks follow the boards of every community, and its name', () => {
  show(useMyTasksLiveUpdates)
  change('7')
  wait(300)
  change('9', '1', '6')
  wait(499)
  expect(asked).toEqual([])
  wait(1)
  expect(asked).toEqual([boardKeys.mineAll.join(' ')])
  // Each task says where it is.
  handleDispatch('COMMUNITY_UPDATE', { id: '6', name: 'Güney' })
  wait(500)
  expect(asked).toHaveLength(2)
})
