import { expect, test, vi } from 'vitest'
import { hasPage } from './pages'

vi.mock('./routeTable', () => ({
  routeTable: [
    { path: '/c/:communityId/channels', element: null },
    { path: '/c/:communityId/settings/:section?', element: null },
    { path: '/c/:communityId/:channelId/*', element: null },
    { path: '/settings/:section', element: null },
    { path: '*', element: null },
  ],
}))

test('a page that a build lacks is not taken for a channel', () => {
  const there = ['/c/0/channels', '/c/0/0', '/c/0/settings', '/c/0/settings/overview', '/settings/account']
  const missing = ['/c/0/boards', '/c/0/channels/0/settings', '/u/0', '/settings/desktop', '/settings/unknown']
  missing.push('/c/0/settings/unknown')
  expect([...there, ...missing].filter(hasPage)).toEqual(there)
})
