import { act, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { ensureNamespaces } from '../../core/texts/i18n'
import { openApp } from '../../shell/testApp'
import { boardKeys, useBoard } from './api'
import { moveCardLocally } from './board/cardMoves'
import { boardCard, boardDetail } from './fixtures'
import { type ChangeEagerly, useEagerBoard } from './useEagerBoard'

let changeEagerly: ChangeEagerly

function Columns() {
  const eager = useEagerBoard('7', useBoard('7').data)
  changeEagerly = eager.changeEagerly
  return <output>{eager.detail?.cards.map(({ id, listId }) => `${id}:${listId}`).join(' ')}</output>
}

/** Carries a card over, and gives what answers the request. */
async function move(cardId: string) {
  let accept = () => {}
  let refuse = (_: ApiError) => {}
  const request = () =>
    new Promise<void>((resolve, reject) => {
      accept = resolve
      refuse = reject
    })
  await act(async () => void changeEagerly((detail) => moveCardLocally(detail, cardId, '72', 0), request, 'moveFailed'))
  return {
    accept: () => act(async () => accept()),
    refuse: () => act(async () => refuse(new ApiError(500, 'INTERNAL', 'Olmadı.'))),
  }
}

test('cards stay where they were dropped while the board is read again, and only a refused one goes back', async () => {
  const server = boardDetail({ cards: ['1', '2', '3'].map((id) => boardCard({ id })) })
  const get = vi.spyOn(api, 'get').mockImplementation(async () => structuredClone(server))
  await ensureNamespaces(['boards'])
  await openApp(<Columns />)
  const shown = () => screen.getByRole('status').textContent
  const first = await move('1')
  const second = await move('2')
  expect(shown()).toBe('1:72 2:72 3:71')

  await act(() => queryClient.invalidateQueries({ queryKey: boardKeys.board('7') }))
  expect(get).toHaveBeenCalledTimes(2)
  expect(shown()).toBe('1:72 2:72 3:71')

  await first.refuse()
  expect(shown()).toBe('1:71 2:72 3:71')
  expect(screen.getByText('Kart taşınamadı')).toBeTruthy()

  // Somebody else has taken it back before the answer came.
  server.cards[2]!.listId = '72'
  await second.accept()
  await waitFor(() => expect(shown()).toBe('1:71 2:71 3:72'))
})
