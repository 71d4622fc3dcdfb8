import type { ArenaSquads, RecentTeammate } from '@kelva/contract/arena'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { openApp } from '../../../shell/testApp'
import { arenaKeys } from '../api'
import { RecentTeammates } from './RecentTeammates'
import { SquadsSection } from './SquadsSection'

const people = ['Can', 'Ece', 'Mert', 'Selin', 'Umay', 'Sarp'].map((displayName, index) =>
  userOf(`${20 + index}`, { displayName }),
)
const invite: ArenaSquads['invites'][number] = {
  ...{ id: '3', sessionName: 'Mavi Fener', gameName: 'Son Kale' },
  expiresAt: new Date(Date.now() + 3 * 3_600_000).toISOString(),
  others: people.slice(0, 2).map((user) => ({ user, accepted: false })),
}
const squad: ArenaSquads['squads'][number] = {
  ...{ id: '4', name: 'Mavi Fener', gameId: '1', gameName: 'Son Kale', channelId: '77', members: people.slice(0, 1) },
}

beforeAll(() => ensureNamespaces(['arena']))
beforeEach(() => {
  queryClient.clear()
  useGatewayStore.getState().apply('READY', readyOf({}))
})

test('an invitation to a group can be answered again after a failure, and stays answered', async () => {
  let server: ArenaSquads = { squads: [], invites: [invite] }
  const get = vi.spyOn(api, 'get').mockImplementation(async () => server)
  const post = vi.spyOn(api, 'post').mockRejectedValueOnce(new ApiError(500, 'INTERNAL', 'Olmadı.'))
  await openApp(<SquadsSection />)
  await screen.findByText(/^Son Kale · 0 kişi katıldı · 3 saat sonra kapanır$/)
  await userEvent.click(screen.getByRole('button', { name: 'Katıl' }))
  await screen.findByText('Olmadı.')
  await waitFor(() => expect(screen.getByRole('button', { name: 'Katıl' }).hasAttribute('disabled')).toBe(false))

  // A read that left before the answer tells of the invitation still, and arrives last.
  let arrive = (_: ArenaSquads) => {}
  get.mockImplementationOnce(() => new Promise((resolve) => (arrive = resolve as typeof arrive)))
  act(() => void queryClient.invalidateQueries({ queryKey: arenaKeys.squads }))
  const before = server
  post.mockImplementation(async () => {
    server = { squads: [squad], invites: [] }
    return server
  })
  await userEvent.click(screen.getByRole('button', { name: 'Katıl' }))
  const party = await screen.findByRole('button', { name: 'Parti kur' })
  await act(async () => {
    arrive(before)
    // Screens get new data a moment later.
    await new Promise((resolve) => setTimeout(resolve, 20))
  })
  expect([screen.queryByText(/grup daveti/), party.hasAttribute('disabled')]).toEqual([null, true])
})

test('the latest five teammates can be invited, each once', async () => {
  const teammates = people.map(
    (user): RecentTeammate => ({
      ...{ user, gameId: '1', gameName: 'Son Kale', matches: 2 },
      playedAt: new Date(Date.now() - 2 * 3_600_000).toISOString(),
    }),
  )
  vi.spyOn(api, 'get').mockResolvedValue({ teammates })
  const post = vi.spyOn(api, 'post').mockResolvedValue(undefined)
  await openApp(<RecentTeammates />)
  expect(await screen.findAllByText('2 saat önce · 2 maç birlikte')).toHaveLength(5)
  await userEvent.dblClick(screen.getByRole('button', { name: 'Tekrar davet et: Ece' }))
  await screen.findByText('Ece partine davet edildi.')
  expect(screen.getByRole('button', { name: 'Davet edildi' }).hasAttribute('disabled')).toBe(true)
  expect(post.mock.calls).toEqual([['/arena/parties/invite', { gameId: '1', userId: '21' }]])
})
