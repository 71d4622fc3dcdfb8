import type { MyCard } from '@kelva/contract/boards'
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { applySession } from '../../../core/account/session'
import { handleDispatch } from '../../../core/gateway/gateway'
import { ME, readyOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { boardCard, boardDetail, cardDetail } from '../fixtures'
import { MyTasksPage } from './MyTasksPage'

beforeAll(() => ensureNamespaces(['boards', 'community', 'communitySettings', 'chat']))
beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'token', user: ME })
  handleDispatch('READY', readyOf())
})

const task = (fields: Partial<MyCard>): MyCard => ({
  ...boardCard(),
  communityId: '5',
  communityName: 'Kuzey',
  boardName: 'Kış',
  listName: 'Yapılacak',
  ...fields,
})

test('tasks are ordered by date, further pages are added, an open card is in the address, and changes are read', async () => {
  const pages = [
    { cards: [task({ dueAt: '2020-01-01T00:00:00Z' }), task({ id: '2', title: 'Kupa' })], nextCursor: 'n.2' },
    { cards: [task({ id: '3', title: 'Anket' })], nextCursor: null },
  ]
  let reads = 0
  vi.spyOn(api, 'get').mockImplementation(async (path, options) => {
    if (path === '/boards/@me/cards' && !options?.query?.cursor) reads++
    const page = pages[options?.query?.cursor ? 1 : 0]!
    if (path === '/boards/@me/cards') return { users: [], labels: [], ...page } as never
    return (path.includes('/cards/') ? cardDetail() : boardDetail()) as never
  })
  const app = await openApp(<MyTasksPage />, '/tasks?from=home')
  await userEvent.click(await screen.findByRole('button', { name: 'Daha fazla göster' }))
  await screen.findByRole('button', { name: 'Anket' })
  const groups = screen.getAllByRole('region').map((group) => [
    group.getAttribute('aria-label'),
    ...within(group)
      .getAllByRole('button')
      .map((tile) => tile.getAttribute('aria-label')),
  ])
  expect(groups).toEqual([
    ['Gecikenler', 'Afiş'],
    ['Tarihsiz', 'Kupa', 'Anket'],
  ])

  await userEvent.click(screen.getByRole('button', { name: 'Afiş' }))
  expect(app.address()).toBe('/tasks?from=home&board=7&card=1')
  await screen.findByRole('dialog', { name: 'Afiş, “Yapılacak” sütununda' })
  await userEvent.keyboard('{Escape}')
  await waitFor(() => expect(app.address()).toBe('/tasks?from=home'))
  // What was changed in the dialog shows in the list, and so does what others change.
  await waitFor(() => expect(reads).toBe(2))
  act(() => handleDispatch('BOARD_UPDATE', { communityId: '6', boardId: '8' }))
  await waitFor(() => expect(reads).toBe(3))
})

test('a failed read removes nothing from the screen, but switching boards off does', async () => {
  const get = vi.spyOn(api, 'get').mockResolvedValue({ cards: [task({})], users: [], labels: [] })
  await openApp(<MyTasksPage />, '/tasks')
  await screen.findByRole('button', { name: 'Afiş' })
  get.mockRejectedValue(new ApiError(403, 'FORBIDDEN', 'Olmadı.'))
  await act(() => queryClient.invalidateQueries())
  screen.getByRole('button', { name: 'Afiş' })
  get.mockRejectedValue(new ApiError(403, 'FEATURE_DISABLED', 'Kapalı.'))
  await act(() => queryClient.invalidateQueries())
  await screen.findByText('Pano şu an kapalı')
})
