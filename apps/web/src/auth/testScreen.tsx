/** Shows a screen as the application does, for tests. */
import { preloadOverlayKit } from '@kelva/ui'
import { act, render } from '@testing-library/react'
import { type ReactNode, StrictMode } from 'react'
import { createMemoryRouter, type InitialEntry, RouterProvider } from 'react-router'
import { ServerData } from '../core/server/ServerData'
import { AppProviders } from '../core/start/AppProviders'
import { ensureNamespaces, i18nReady } from '../core/texts/i18n'

/** The strict mode runs every effect twice, as development does. */
export async function openScreen(screen: ReactNode, at: InitialEntry = '/', path = '*') {
  await i18nReady
  await preloadOverlayKit()
  await ensureNamespaces(['auth', 'social', 'discover', 'onboarding', 'settings', 'community'])
  const router = createMemoryRouter([{ path, element: screen }], { initialEntries: [at] })
  const view = await act(async () =>
    render(
      <StrictMode>
        <AppProviders>
          <ServerData>
            <RouterProvider router={router} />
          </ServerData>
        </AppProviders>
      </StrictMode>,
    ),
  )
  return { ...view, address: () => router.state.location.pathname + router.state.location.search }
}
