import type { Breakpoint } from '@kelva/ui/breakpoints'
import { expect, test } from 'vitest'
import { asideModeFor, isDetailRoute, isTabRootRoute, MOBILE_TAB_MATCHERS } from './layoutState'

test.each<[Breakpoint, Breakpoint | undefined, string]>([
  ['laptop', 'laptop', 'inline'],
  ['laptop', undefined, 'drawer'],
  ['desktop', undefined, 'overlay'],
  ['mobile', undefined, 'sheet'],
])('a side panel on %s, inline from %s, is %s', (breakpoint, inlineFrom, mode) => {
  expect(asideModeFor(breakpoint, inlineFrom)).toBe(mode)
})

// Path, below a list, root of a tab, active tab.
test.each([
  ['/messages', false, true, 'messages'],
  ['/messages/123', true, false, 'messages'],
  ['/settings/account', true, false, undefined],
  ['/cinema/5', true, false, undefined],
  ['/arena/team/5', true, false, undefined],
  ['/c/5', false, true, 'communities'],
  ['/c/5/channels', false, false, 'communities'],
  ['/c/5/channels/7/settings', true, false, 'communities'],
  ['/c/5/events/9', true, false, 'communities'],
  ['/c/5/settings', true, false, 'communities'],
  ['/c/5/7', true, false, 'communities'],
  ['/home/', false, true, undefined],
  ['/discover/c/foo', false, false, 'home'],
  ['/inbox/saved', false, false, 'notifications'],
  ['/U/Someone', false, true, 'profile'],
  ['/u/other', false, false, undefined],
])('%s', (path, detail, root, tab) => {
  expect(isDetailRoute(path)).toBe(detail)
  expect(isTabRootRoute(path, 'someone')).toBe(root)
  expect(MOBILE_TAB_MATCHERS.find((entry) => entry.matches(path, 'someone'))?.tab).toBe(tab)
})
