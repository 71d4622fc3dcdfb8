import type { User } from '@kelva/contract/records'
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { applySession, useSessionStore } from '../account/session'
import { i18nReady } from '../texts/i18n'
import { GuestOnly, RequireAuth } from './guards'
import { lazyRoute, preloadRoutes, routeEntry } from './routes'

const pageNamed = (name: string) => lazyRoute(async () => () => <h1>{name}</h1>, [])

const table = [
  {
    element: <GuestOnly />,
    children: [
      routeEntry('/login', pageNamed('Sign in'), false),
      routeEntry('/register', pageNamed('Register'), false),
    ],
  },
  {
    element: <RequireAuth ageBlockPage={pageNamed('Too young')} />,
    children: [
      routeEntry('/home', pageNamed('Home')),
      routeEntry(
        '/note',
        lazyRoute(async () => () => <input />, []),
      ),
      routeEntry('*', pageNamed('Some page')),
    ],
  },
]

const signIn = (more: Partial<User> = {}) =>
  act(async () => applySession({ accessToken: 'token', user: { id: '1', ...more } as User }))

async function open(address: string) {
  const router = createMemoryRouter(table, { initialEntries: [address] })
  await act(async () => render(<RouterProvider router={router} />))
  return { address: () => router.state.location.pathname + router.state.location.search }
}

beforeEach(async () => {
  await i18nReady
  useSessionStore.getState().clear(false)
})

test('a signed-out visitor signs in first and then gets the page they asked for', async () => {
  const { address } = await open('/settings/privacy?tab=2')
  await screen.findByRole('heading', { name: 'Sign in' })
  expect(address()).toBe('/login?next=%2Fsettings%2Fprivacy%3Ftab%3D2')
  await signIn()
  await screen.findByRole('heading', { name: 'Some page' })
  expect(address()).toBe('/settings/privacy?tab=2')
})

test.each([
  ['ran out of time', true, '/login?next=%2Fmessages%2F5'],
  ['signed out', false, '/login'],
])('what the sign-in address says of somebody who %s', async (_, expired, expected) => {
  await signIn()
  const { address } = await open('/messages/5')
  await act(async () => useSessionStore.getState().clear(expired))
  expect(address()).toBe(expected)
})

test('signing out while the page waits for the server leaves the next person no trace of the page either', async () => {
  useSessionStore.setState({ status: 'loading', isWaiting: true })
  const { address } = await open('/messages/5')
  await act(async () => useSessionStore.getState().clear(false))
  expect(address()).toBe('/login')
})

test('a deleted account leaves no trace either, even if its session ends before the page learns why', async () => {
  await signIn()
  const { address } = await open('/messages/5')
  for (const expired of [true, false]) await act(async () => useSessionStore.getState().clear(expired))
  expect(address()).toBe('/login')
})

test.each(['//evil.example', '%2Fhome'])(
  'whoever registers on the way to %s begins with the first steps',
  async (next) => {
    const { address } = await open(`/register?next=${next}`)
    await screen.findByRole('heading', { name: 'Register' })
    await signIn()
    await waitFor(() => expect(address()).toBe('/onboarding'))
  },
)

test('another account gets a screen of its own, also without a sign-out between them', async () => {
  await signIn()
  await open('/note')
  const note = () => screen.findByRole<HTMLInputElement>('textbox')
  fireEvent.change(await note(), { target: { value: 'Sırrım' } })
  await signIn({ displayName: 'Ada' })
  expect((await note()).value).toBe('Sırrım')
  await signIn({ id: '2' })
  expect((await note()).value).toBe('')
})

test('an age-blocked account sees only that, at every address', async () => {
  await signIn({ ageBlock: { deleteAt: '2026-03-01T12:00:00Z' } })
  const { address } = await open('/c/1/2')
  await screen.findByRole('heading', { name: 'Too young' })
  expect(address()).toBe('/c/1/2')
})

test('a page that could not be loaded is loaded again', async () => {
  vi.useFakeTimers()
  const load = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue(() => null)
  const page = lazyRoute(load, [])
  const first = page.preload()
  expect(page.preload()).toBe(first)
  await expect(first).rejects.toMatchObject({ cause: new Error('offline') })
  await vi.runAllTimersAsync()
  await page.preload()
  expect(load).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('signed-out visitors are not sent the code of pages they cannot see', () => {
  const load = vi.fn(async () => () => null)
  const routes = [routeEntry('/home', lazyRoute(load, []))]
  preloadRoutes(routes, '/home', false)
  expect(load).not.toHaveBeenCalled()
  preloadRoutes(routes, '/home', true)
  expect(load).toHaveBeenCalledOnce()
})
