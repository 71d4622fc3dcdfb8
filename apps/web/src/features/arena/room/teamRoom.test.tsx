import type { ArenaSession } from '@kelva/contract/arena'
import type { VoiceState } from '@kelva/contract/records'
import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import * as calls from '../../../core/people/calls'
import { readyOf, userOf } from '../../../core/realtime/fixtures'
import { useGatewayStore } from '../../../core/realtime/store'
import { ApiError, api } from '../../../core/server/api'
import { queryClient } from '../../../core/server/queryClient'
import { ensureNamespaces } from '../../../core/texts/i18n'
import { patchVoiceSession, resetVoiceSession } from '../../../core/voice/session'
import { openApp } from '../../../shell/testApp'
import { arenaKeys } from '../api'
import { keepSession } from './api'
import { TeamRoomPage } from './TeamRoomPage'

const drawn = vi.fn()
vi.mock('../../chat', () => ({
  ChatView: () => {
    drawn('chat')
    return <textarea aria-label="Mesaj" />
  },
}))
vi.mock('../../voice', () => ({
  RoomGrid: () => drawn('voice'),
  CallControls: () => null,
}))

const session: ArenaSession = {
  id: '5',
  name: 'Gece Nöbeti',
  status: 'ACTIVE',
  source: 'QUEUE',
  gameId: '1',
  gameName: 'Son Kale',
  mode: 'RANKED',
  channelId: '9',
  members: ['10', '11'].map((id) => ({ user: userOf(id), guest: false, left: false, roleId: null })),
  partyCode: null,
  startedAt: new Date(Date.now() - 60_000).toISOString(),
  endedAt: null,
  closesAt: null,
  guestsLeft: 2,
}

let answer: () => Promise<unknown>
beforeEach(async () => {
  window.innerWidth = 1440
  queryClient.clear()
  resetVoiceSession()
  await ensureNamespaces(['arena', 'voice'])
  answer = async () => session
  vi.spyOn(api, 'get').mockImplementation((path) =>
    path.startsWith('/arena/sessions/') ? (answer() as never) : new Promise(() => {}),
  )
})

const PAGES = [
  { path: '/arena/team/:sessionId', element: <TeamRoomPage /> },
  { path: '*', element: null },
]

/** The user is signed in, and the team's conversation is there. */
function signIn() {
  const conversation = { id: '9', type: 'GROUP_DM', recipients: [userOf('11')] }
  const ready = readyOf({ user: userOf('10'), privateChannels: [conversation] as never })
  act(() => {
    useGatewayStore.getState().apply('READY', ready)
    useGatewayStore.setState({ voice: { 9: { 11: { userId: '11', joinedAt: '' } as VoiceState } } })
  })
}

async function openRoom(state?: object) {
  signIn()
  const app = await openApp(PAGES, { pathname: '/arena/team/5', state })
  await screen.findByLabelText('Mesaj')
  return app
}

test('the clock of a match renders neither the chat nor the voice again, and a failed read keeps a half-written message', async () => {
  await openRoom()
  await userEvent.type(screen.getByLabelText('Mesaj'), 'Geliyorum, bir')
  expect(drawn).toHaveBeenCalledWith('voice')
  drawn.mockClear()
  const time = screen.getByText(/^Maç süresi/).textContent
  await waitFor(() => expect(screen.getByText(/^Maç süresi/).textContent).not.toBe(time), { timeout: 3000 })
  expect(drawn).not.toHaveBeenCalled()

  answer = async () => {
    throw new ApiError(500, 'INTERNAL', '')
  }
  await act(() => queryClient.invalidateQueries({ queryKey: arenaKeys.session('5') }))
  expect(queryClient.getQueryState(arenaKeys.session('5'))?.status).toBe('error')
  expect(screen.getByLabelText<HTMLTextAreaElement>('Mesaj').value).toBe('Geliyorum, bir')
})

test('a team that is not the user’s is distinguished from one that could not be read', async () => {
  answer = async () => {
    throw new ApiError(0, 'NETWORK', 'Sunucuya ulaşılamıyor.')
  }
  await openApp([{ path: '/arena/team/:sessionId', element: <TeamRoomPage /> }], '/arena/team/5')
  await screen.findByText('Arena yüklenemedi.')
  answer = async () => {
    throw new ApiError(404, 'UNKNOWN_TEAM', '')
  }
  await userEvent.click(screen.getByRole('button', { name: 'Tekrar dene' }))
  await screen.findByText('Takım oturumu bulunamadı')
})

test('somebody whom a match has led here joins once, and not again after hanging up or coming back', async () => {
  let arrive = () => {}
  const start = vi.spyOn(calls, 'startCall').mockImplementation(() => new Promise((resolve) => (arrive = resolve)))
  const app = await openRoom({ autoJoin: true })
  act(() => screen.getByRole('button', { name: 'Sesli odaya katıl' }).click())
  expect(start.mock.calls).toEqual([['9']])
  await act(async () => arrive())
  act(() => patchVoiceSession({ status: 'connected', channelId: '9' }))
  act(() => {
    resetVoiceSession()
    keepSession(queryClient, { ...session, partyCode: 'KALE-7' })
  })
  await screen.findByText('KALE-7')
  await app.go('/settings')
  await app.back()
  await screen.findByText('KALE-7')
  expect(start).toHaveBeenCalledTimes(1)
})

test('whoever talks with the team on another device is not cut off there', async () => {
  const start = vi.spyOn(calls, 'startCall').mockResolvedValue()
  signIn()
  useGatewayStore.setState({ voice: { 9: { 10: { userId: '10', joinedAt: '' } as VoiceState } } })
  await openApp(PAGES, { pathname: '/arena/team/5', state: { autoJoin: true } })
  await screen.findByLabelText('Mesaj')
  expect(start).not.toHaveBeenCalled()
})

test('people who go back before the room has loaded do not join when they come again', async () => {
  const start = vi.spyOn(calls, 'startCall').mockResolvedValue()
  answer = () => new Promise(() => {})
  signIn()
  const app = await openApp(PAGES, { pathname: '/arena/team/5', state: { autoJoin: true } })
  await app.go('/settings')
  answer = async () => session
  queryClient.clear()
  await app.back()
  await screen.findByRole('heading', { name: /Gece Nöbeti/ })
  expect(start).not.toHaveBeenCalled()
})

test('on a phone, a party code and a message that came while the board is closed leave a mark', async () => {
  window.innerWidth = 390
  signIn()
  const { go, back } = await openApp(PAGES, '/arena/team/5')
  const board = (name: string) => screen.findByRole('button', { name })
  await board('Takım panosu')
  act(() => keepSession(queryClient, { ...session, partyCode: 'KALE-77' }))
  await userEvent.click(await board('Takım panosu · yenilik var'))
  await userEvent.click(await screen.findByRole('button', { name: 'Takım panosunu kapat' }))
  await go('/elsewhere')
  await back()
  await board('Takım panosu')
  const { privateChannels } = useGatewayStore.getState()
  act(() => useGatewayStore.setState({ privateChannels: { 9: { ...privateChannels[9]!, lastMessageId: '70' } } }))
  await board('Takım panosu · yenilik var')
})

test('people who have left the team are told so', async () => {
  const members = session.members.map((member) => ({ ...member, left: true }))
  answer = async () => ({ ...session, channelId: '8', members })
  act(() => useGatewayStore.getState().apply('READY', readyOf({ user: userOf('10') })))
  await openApp(PAGES, '/arena/team/5')
  await screen.findByText('Bu takımdan ayrıldın')
})

test('if a team’s conversation does not load, there are buttons to retry and to go back', async () => {
  const conversation = { id: '9', type: 'GROUP_DM', recipients: [userOf('11')] }
  let isThere = false
  const get = vi.mocked(api.get).getMockImplementation()!
  vi.mocked(api.get).mockImplementation((path, options) => {
    if (path !== '/channels/9') return get(path, options)
    return (isThere ? Promise.resolve(conversation) : Promise.reject(new ApiError(503, 'UNAVAILABLE', ''))) as never
  })
  act(() => useGatewayStore.getState().apply('READY', readyOf({ user: userOf('10') })))
  vi.useFakeTimers({ shouldAdvanceTime: true })
  try {
    await openApp([{ path: '/arena/team/:sessionId', element: <TeamRoomPage /> }], '/arena/team/5')
    await waitFor(() => expect(api.get).toHaveBeenCalledWith('/channels/9'))
    await act(() => vi.advanceTimersByTimeAsync(10_000))
    screen.getByText('Takımın sohbeti henüz gelmedi')
    screen.getByRole('link', { name: 'Arena’ya dön' })
    isThere = true
    act(() => screen.getByRole('button', { name: 'Tekrar dene' }).click())
    await screen.findByLabelText('Mesaj')
  } finally {
    vi.useRealTimers()
  }
})
