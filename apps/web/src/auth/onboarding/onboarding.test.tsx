import type { User } from '@kelva/contract/records'
import { act, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../../core/account/session'
import { ApiError, api } from '../../core/server/api'
import { queryClient } from '../../core/server/queryClient'
import { openScreen } from '../testScreen'
import { CommunitiesStepPanel } from './CommunitiesStepPanel'
import { FriendsStepPanel } from './FriendsStepPanel'
import { OnboardingPage } from './OnboardingPage'
import { useMicrophoneLevel } from './useMicrophoneLevel'

const personOf = (id: string, username: string) =>
  ({ id, username, displayName: username.toUpperCase(), avatarUrl: null, avatarArt: null }) as User

const listed = (id: string, category: string) => ({
  id,
  slug: `s${id}`,
  name: `Topluluk ${id}`,
  description: '',
  tags: [],
  category,
  verified: false,
  iconUrl: null,
  iconArt: null,
})

beforeEach(() => {
  queryClient.clear()
  applySession({ accessToken: 'a', user: personOf('1', 'ada') })
})

test('five interests at most are kept for the suggestions and the profile', async () => {
  const patch = vi.spyOn(api, 'patch').mockResolvedValue(personOf('1', 'ada'))
  vi.spyOn(api, 'get').mockResolvedValue([])
  const { address } = await openScreen(<OnboardingPage />, '/onboarding/interests', '/onboarding/*')
  const user = userEvent.setup()
  for (const name of ['Oyun', 'Müzik', 'Film', 'Sanat', 'Spor', 'Kitap', 'Film', 'Anime']) {
    await user.click(screen.getByRole('button', { name }))
  }
  await user.click(screen.getByRole('button', { name: 'Devam et' }))
  await waitFor(() => expect(patch).toHaveBeenCalledTimes(3))
  const interests = ['Oyun', 'Müzik', 'Sanat', 'Spor', 'Anime']
  expect(patch.mock.calls.map(([, body]) => body)).toEqual([
    { onboarding: { step: 'friends', interests } },
    { tags: interests },
    { onboarding: { step: 'friends' } },
  ])
  expect(address()).toBe('/onboarding/friends')
})

test('a late answer moves nobody who has gone back', async () => {
  let answer: (user: User) => void = () => {}
  vi.spyOn(api, 'patch').mockImplementation(
    (path) =>
      new Promise((resolve) => {
        if (path === '/users/@me') answer = resolve as typeof answer
      }),
  )
  const { address } = await openScreen(<OnboardingPage />, '/onboarding/profile', '/onboarding/*')
  await userEvent.click(screen.getByRole('button', { name: 'Devam et' }))
  await userEvent.click(screen.getByRole('button', { name: 'Geri' }))
  await act(async () => answer({ ...personOf('1', 'ada'), bio: 'Merhaba' }))
  expect(address()).toBe('/onboarding/welcome')
  expect(useSessionStore.getState().me?.bio).toBe('Merhaba')
})

test.each([
  [' @Someone ', { type: 'PENDING_OUT', user: personOf('2', 'someone') }, /isteği gönderildi/],
  ['eski', { type: 'FRIEND', user: personOf('3', 'eski') }, /artık arkadaşsınız/],
  ['yok', new ApiError(404, 'UNKNOWN_USER', ''), /@yok kullanıcısına istek gönderilemedi/],
  ['x', null, /Geçerli bir kullanıcı adı/],
  ['ADA', null, /Kendine arkadaşlık isteği/],
])('a friend request to %j', async (typed, answer, text) => {
  vi.spyOn(api, 'get').mockResolvedValue([])
  const post = vi.spyOn(api, 'post').mockImplementation(async () => {
    if (answer instanceof Error) throw answer
    return answer
  })
  await openScreen(<FriendsStepPanel />)
  await userEvent.type(screen.getByLabelText('Kullanıcı adı'), `${typed}{Enter}`)
  expect(await screen.findByText(text)).toBeTruthy()
  if (answer) expect(post.mock.calls[0]?.[1]).toEqual({ username: typed.trim().replace('@', '').toLowerCase() })
  else expect(post).not.toHaveBeenCalled()
})

test('communities follow the interests, each once; the ones already joined say so', async () => {
  const asked: unknown[] = []
  vi.spyOn(api, 'get').mockImplementation(async (path, options) => {
    if (path === '/users/@me/settings') return { onboarding: { interests: ['Oyun', 'Espor', 'Müzik'] } }
    if (path === '/users/@me/communities') return [{ id: '12' }]
    if (path === '/discovery') return { featured: [listed('99', 'other')], trending: [], categories: [] }
    const category = String(options?.query?.category)
    asked.push(category)
    const found = category === 'gaming' ? ['11', '12'] : ['12', '13']
    return { communities: found.map((id) => listed(id, category)), total: 2 }
  })
  await openScreen(<CommunitiesStepPanel />)
  expect(await screen.findByText('Topluluk 13')).toBeTruthy()
  expect(new Set(asked)).toEqual(new Set(['gaming', 'music']))
  expect(screen.getAllByText('Topluluk 12')).toHaveLength(1)
  expect(screen.queryByText('Topluluk 99')).toBeNull()
  await waitFor(() => expect(screen.getAllByRole('button', { name: 'Katıldın' })).toHaveLength(1))
  await userEvent.click(screen.getByRole('button', { name: 'Müzik' }))
  expect(screen.queryByText('Topluluk 11')).toBeNull()
})

test('people who join a second community during the first request join both', async () => {
  const featured = [listed('11', 'gaming'), listed('12', 'gaming')]
  vi.spyOn(api, 'get').mockImplementation(async (path) => {
    if (path === '/users/@me/settings') return { onboarding: { interests: [] } }
    return path === '/discovery' ? { featured, trending: [], categories: [] } : []
  })
  const post = vi.spyOn(api, 'post').mockReturnValue(new Promise(() => {}))
  await openScreen(<CommunitiesStepPanel />)
  const buttons = await screen.findAllByRole('button', { name: 'Katıl' })
  for (const button of buttons) await userEvent.click(button)
  expect(post.mock.calls.map(([path]) => path)).toEqual([
    '/discovery/communities/s11/join',
    '/discovery/communities/s12/join',
  ])
})

test('a microphone that is allowed after the step was left is turned off', async () => {
  const stop = vi.fn()
  let grant: (stream: unknown) => void = () => {}
  const getUserMedia = () =>
    new Promise((resolve) => {
      grant = resolve
    })
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } })
  const { result, unmount } = renderHook(useMicrophoneLevel)
  const started = result.current.start()
  unmount()
  grant({ getTracks: () => [{ stop }] })
  await started
  vi.unstubAllGlobals()
  expect(stop).toHaveBeenCalledOnce()
})
