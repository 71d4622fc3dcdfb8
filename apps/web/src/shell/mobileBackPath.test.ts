/*
 * Checks the back target of each kind of address, including ones with a query:
 * `/c/7/boards/9?card=3` leads to `/c/7/boards`, and `/messages/?new=1` counts as the bare area,
 * hence null.
 */
import { expect, test } from 'vitest'
import { mobileBackPath } from './mobileBackPath'

test.each([
  ['/c/7', '/communities'],
  ['/c/7/events', '/c/7'],
  ['/c/7/events/9', '/c/7/events'],
  ['/c/7/boards/9?card=3', '/c/7/boards'],
  ['/c/7/channels/3/settings', '/c/7'],
  ['/c/7/settings/roles', '/c/7'],
  ['/c/7/3', '/c/7?tab=channels'],
  ['/c/7/3/threads/8', '/c/7/3'],
  ['/messages/4/99', '/messages'],
  ['/settings/privacy', '/settings'],
  ['/discover/c/slug', '/discover'],
  ['/arena/team/5', '/arena'],
  ['/messages/?new=1', null],
  ['/home', null],
  ['/friends', null],
  ['/u/ada', null],
])('the back button of %s leads to %s', (page, target) => {
  expect(mobileBackPath(page)).toBe(target)
})
