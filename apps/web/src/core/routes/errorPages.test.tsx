import { act, render, screen } from '@testing-library/react'
import { createMemoryRouter, Outlet, RouterProvider } from 'react-router'
import { expect, test, vi } from 'vitest'
import { RouteErrorPage } from './errorPages'
import { lazyRoute, routeEntry } from './routes'

function Missing(): never {
  throw new Error('Failed to fetch dynamically imported module')
}

test('if a page of the frame cannot be loaded, the frame stays, and the page comes with the network', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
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
  await act(async () => void render(<RouterProvider router={router} />))
  await screen.findByText('Bağlantı yok')
  screen.getByText('Çerçeve')
  network.mockReturnValue(true)
  window.dispatchEvent(new Event('online'))
  await screen.findByRole('heading', { name: 'Keşfet' })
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
