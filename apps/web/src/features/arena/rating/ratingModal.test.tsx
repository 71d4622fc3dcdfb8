import type { RatingForm } from '@kelva/contract/arena'
import { act, cleanup, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { userOf } from '../../../core/realtime/fixtures'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { arenaKeys } from '../api'
import { RatingModal } from './RatingModal'

const label = (tr: string) => ({ tr })
const form: RatingForm = {
  open: true,
  deadline: null,
  sessionName: 'Gece Nöbeti',
  gameName: 'Son Kale',
  zelReward: 15,
  squadsOpen: true,
  createSquad: false,
  tags: [{ code: 'calm', label: label('Sakin') }],
  reasons: [{ code: 'rude', label: label('Kaba davrandı') }],
  members: [
    { user: userOf('11', { displayName: 'Murat' }), roleName: null, mine: null },
    { user: userOf('12', { displayName: 'Ece' }), roleName: null, mine: null },
  ],
}

const about = (name: string) => within(screen.getByRole('group', { name: `${name} ile tekrar oynar mısın?` }))

test('a rating survives a reloaded form, a dialog closed by mistake and a lost connection, and is sent once', async () => {
  await ensureNamespaces(['arena'])
  // Each read is a record of its own, as from the server.
  vi.spyOn(api, 'get').mockImplementation(async () => structuredClone(form) as never)
  const onClose = vi.fn()
  const open = () => openApp(<RatingModal sessionId="5" onClose={onClose} />)
  await open()
  const send = () => screen.getByRole<HTMLButtonElement>('button', { name: 'Gönder' })

  await userEvent.click((await screen.findAllByRole('button', { name: 'Oynamam' }))[0]!)
  expect(send().disabled).toBe(true)
  await userEvent.click(screen.getByRole('button', { name: 'Kaba davrandı' }))
  await act(() => {
    queryClient.setQueryData(arenaKeys.form('5'), { ...form, zelReward: 20 })
    return queryClient.invalidateQueries({ queryKey: arenaKeys.form('5') })
  })
  cleanup()
  await open()
  expect(about('Murat').getByRole('button', { name: 'Oynamam' }).getAttribute('aria-pressed')).toBe('true')

  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.'))
  await userEvent.click(send())
  await screen.findByText('Sunucuya ulaşılamıyor.')
  expect(onClose).not.toHaveBeenCalled()

  let arrive = () => {}
  post.mockClear().mockImplementation(() => new Promise((resolve) => (arrive = () => resolve(undefined as never))))
  const button = send()
  act(() => {
    button.click()
    button.click()
  })
  arrive()
  await waitFor(() => expect(onClose).toHaveBeenCalledTimes(1))
  const ratings = [{ userId: '11', rematch: false, tagCodes: [], reasonCodes: ['rude'] }]
  expect(post.mock.calls).toEqual([['/arena/sessions/5/ratings', { ratings, createSquad: false }]])
})
