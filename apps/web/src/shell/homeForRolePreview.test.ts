/*
 * Builds a community with one open and one hidden channel and a home page that mentions both, then
 * filters that page before and during a role preview. Each list holds entries for both outcomes or
 * for the hidden one alone, so a list that skipped the check would show up in the comparison.
 */
import type { CommunityHome } from '@kelva/contract/communities'
import { expect, test } from 'vitest'
import { startRolePreview } from '../core/communities/rolePreview'
import { channelOf, communityOf, readyOf, roleOf } from '../core/realtime/fixtures'
import { useGatewayStore } from '../core/realtime/store'
import { filterHomeForRolePreview } from './homeForRolePreview'

const VIEW_CHANNEL = '1'
const OPEN = '51'
const HIDDEN = '52'

/**
 * The parent is null, so the filter has to fall back on the thread's parentId.
 */
const thread = (parentId: string, type = 'THREAD_PUBLIC') => ({
  thread: { id: '9', name: '', type, parentId },
  parent: null,
})
/**
 * The id 'deleted' belongs to no channel of the community, and the event has no channel at all:
 * the first must go, the second must stay.
 */
const home = {
  featured: [{ channel: { id: OPEN } }, { channel: { id: HIDDEN } }, { channel: { id: 'deleted' } }],
  announcement: { channel: { id: HIDDEN } },
  voiceRooms: [{ channel: { id: HIDDEN } }],
  upcomingEvent: { id: '7', channelId: null },
  popular: [thread(OPEN), thread(HIDDEN), thread(OPEN, 'THREAD_PRIVATE')],
  media: [{ channelId: OPEN }, { channelId: HIDDEN }],
} as unknown as CommunityHome

test('a previewed home page holds what the roles may see, and only during the preview', () => {
  // Takes away from role '5', in the second channel, the permission that the everyone role grants.
  const hidden = { id: '5', type: 'ROLE' as const, allow: '0', deny: VIEW_CHANNEL }
  const community = communityOf('5', {
    roles: [roleOf('5', { isEveryone: true, permissions: VIEW_CHANNEL })],
    channels: [channelOf('5', OPEN), channelOf('5', HIDDEN, { overwrites: [hidden] })],
  })
  useGatewayStore.getState().apply('READY', readyOf({ communities: [community] }))
  const filtered = () => filterHomeForRolePreview(useGatewayStore.getState(), '5', home)
  // Checks identity: without a preview the very same object comes back, not a copy.
  expect(filtered()).toBe(home)

  // An empty list previews a member with no further roles. The private thread then goes even
  // though its channel is open.
  startRolePreview('5', [])
  expect(filtered()).toEqual({
    featured: [{ channel: { id: OPEN } }],
    announcement: null,
    voiceRooms: [],
    upcomingEvent: home.upcomingEvent,
    popular: [thread(OPEN)],
    media: [{ channelId: OPEN }],
  })
})
