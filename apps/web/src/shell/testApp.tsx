/** For tests: renders something at an address, inside the providers of every screen. */
import { preloadOverlayKit } from '@kelva/ui'
import { act, render } from '@testing-library/react'
import type { ReactNode } from 'react'
import { createMemoryRouter, type InitialEntry, type RouteObject, RouterProvider } from 'react-router'
import { ServerData } from '../core/server/ServerData'
import { AppProviders } from '../core/start/AppProviders'
import { ensureNamespaces, i18nReady, SHELL_NAMESPACES } from '../core/texts/i18n'

export async function openApp(content: ReactNode | RouteObject[], address: InitialEntry = '/home') {
  // Menus and dialogs then open at once, however busy the machine is.
  await preloadOverlayKit()
  await i18nReady
  await ensureNamespaces(SHELL_NAMESPACES)
  const table = Array.isArray(content) ? (content as RouteObject[]) : [{ path: '*', element: content as ReactNode }]
  const router = createMemoryRouter(table, { initialEntries: [address] })
  await act(async () =>
    render(
      <AppProviders>
        <ServerData>
          <RouterProvider router={router} />
        </ServerData>
      </AppProviders>,
    ),
  )
  return {
    address: () => router.state.location.pathname + router.state.location.search,
    go: (to: string) => act(async () => router.navigate(to)),
    back: () => act(async () => router.navigate(-1)),
  }
}
