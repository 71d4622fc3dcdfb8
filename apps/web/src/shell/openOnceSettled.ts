import type { createBrowserRouter } from 'react-router'
import { useSessionStore } from '../core/account/session'

export type AppRouter = Pick<ReturnType<typeof createBrowserRouter>, 'state' | 'navigate' | 'subscribe'>

export type PathOpener = (path: string) => void

/**
 * Opens paths that come from outside the page. One that arrives during the start waits until the first page is open;
 * otherwise the redirects of the start would replace it.
 */
export function openOnceSettled(router: AppRouter): PathOpener {
  let waiting: string | null = null
  let stop: (() => void) | null = null

  const isSettled = () =>
    useSessionStore.getState().status !== 'loading' &&
    router.state.location.pathname !== '/' &&
    router.state.navigation.state === 'idle'

  const openWaiting = () => {
    if (waiting === null || !isSettled()) return
    const path = waiting
    waiting = null
    stop?.()
    stop = null
    void router.navigate(path)
  }

  return (path) => {
    waiting = path
    if (isSettled()) return openWaiting()
    if (stop) return
    // A guard may answer the same change with a redirect, which has to begin before this looks at the router.
    const lookSoon = () => void setTimeout(openWaiting)
    const ends = [router.subscribe(lookSoon), useSessionStore.subscribe(lookSoon)]
    stop = () => {
      for (const end of ends) end()
    }
  }
}
