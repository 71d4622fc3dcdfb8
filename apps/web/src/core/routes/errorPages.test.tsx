import { act, render, screen } from '@testing-library/react'
import { createMemoryRouter, Outlet, RouterProvider } from 'react-router'
import { expect, onTestFinished, test, vi } from 'vitest'
import { RouteErrorPage } from './errorPages'
import { lazyRoute, routeEntry } from './routes'

function Missing(): never {
  throw new Error('Failed to fetch dynamically imported module')
}

test.each([
  ['without a network', false, 'Bağlantı yok'],
  ['while the server is away', true, 'KELVA’ya ulaşılamıyor'],
])('a page that cannot be loaded %s leaves the frame, and comes by itself', async (_, isOnline, said) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline)
  const server = vi.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  const load = vi
    .fn()
    .mockRejectedValueOnce(new TypeError('no module'))
    .mockResolvedValue(() => <h1>Keşfet</h1>)
  const frame = (
    <>
      <nav>Çerçeve</nav>
      <Outlet />
    </>
  )
  const routes = [
    { errorElement: <RouteErrorPage />, element: frame, children: [routeEntry('/discover', lazyRoute(load, []))] },
  ]
  const router = createMemoryRouter(routes, { initialEntries: ['/discover'] })
  const pass = (time: number) => act(async () => void (await vi.advanceTimersByTimeAsync(time)))
  await act(async () => void render(<RouterProvider router={router} />))
  await pass(6000)
  screen.getByText(said)
  screen.getByText('Çerçeve')
  expect(load).toHaveBeenCalledOnce()
  network.mockReturnValue(true)
  server.mockResolvedValue(new Response())
  await pass(6000)
  screen.getByRole('heading', { name: 'Keşfet' })
})

test('if the frame itself cannot be loaded, the page reloads when the network is back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  render(
    <RouterProvider
      router={createMemoryRouter([{ path: '/', element: <Missing />, errorElement: <RouteErrorPage /> }])}
    />,
  )
  await screen.findByText('Bağlantı yok')
  expect(reload).not.toHaveBeenCalled()
  window.dispatchEvent(new Event('online'))
  expect(reload).toHaveBeenCalledOnce()
})
