import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { communityOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { JoinStep } from './JoinStep'

test('an invite whose lookup failed is found at the next try', async () => {
  await ensureNamespaces(['community'])
  const get = vi.spyOn(api, 'get').mockRejectedValueOnce(new ApiError(500, 'INTERNAL', ''))
  await openApp(<JoinStep initialText="AbC123xy" onBack={vi.fn()} onOpen={vi.fn()} />)
  await screen.findByRole('alert')
  get.mockResolvedValue({ community: { id: '9', name: 'Ada' }, memberCount: 3, onlineCount: 1, member: false })
  fireEvent.click(screen.getByRole('button', { name: 'Daveti bul' }))
  await screen.findByText('Ada')
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a join that is answered after the dialog was closed opens nothing', async () => {
  await ensureNamespaces(['community'])
  vi.spyOn(api, 'get').mockResolvedValue({ community: { id: '9', name: 'Ada' }, memberCount: 3, onlineCount: 1 })
  let answer = (_: unknown) => {}
  vi.spyOn(api, 'post').mockImplementation(() => new Promise((resolve) => (answer = resolve as typeof answer)))
  const onOpen = vi.fn()
  await openApp(<JoinStep initialText="AbC123xy" onBack={vi.fn()} onOpen={onOpen} />)
  fireEvent.click(await screen.findByRole('button', { name: 'Topluluğa katıl' }))
  cleanup()
  await act(async () => answer(communityOf('9')))
  expect(useGatewayStore.getState().communities['9']).toBeDefined()
  expect(onOpen).not.toHaveBeenCalled()
})
