import { render, screen } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, test, vi } from 'vitest'
import { RouteErrorPage } from './errorPages'

function Missing(): never {
  throw new Error('Failed to fetch dynamically imported module')
}

test('a page that could not be loaded without a network comes when the network is back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  render(
    <RouterProvider
      router={createMemoryRouter([{ path: '/', element: <Missing />, errorElement: <RouteErrorPage /> }])}
    />,
  )
  await screen.findByText('Çevrimdışısın')
  expect(reload).not.toHaveBeenCalled()
  window.dispatchEvent(new Event('online'))
  expect(reload).toHaveBeenCalledOnce()
})
